#include <gmock/gmock.h>

#include "game/battle/buffs/BuffBase.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/weapons/MeleeWeapon.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using enum AttributeType;

struct BuffTest : BattleFixture {
  Pooled<IContractController> contracts;
  EntityTargetable& hero = Show("Hero", {20, 0, 0});
  EntityTargetable& enemy = Show("Enemy");

  BuffTest() {
    content.Write("Buff_Thunder.tree",
                  "- Buff_Thunder\n  BuffThunder canTrigger=true triggerInterval=1 isContinuousTrigger=true "
                  "triggerDuration=0.5\n");
    content.Write("Buff_Fire.tree", "- Buff_Fire\n  BuffFire canTrigger=true triggerInterval=1 maxStack=2\n");
    content.Write("Buff_Water.tree", "- Buff_Water\n  BuffWater\n");
    content.Write("Buff_Wind.tree", "- Buff_Wind\n  BuffWind\n");
    content.Write("Buff_Knife.tree", "- Buff_Knife\n  BuffKnife\n");
    content.Write("Buff_Ice.tree", "- Buff_Ice\n  BuffIce duration=1\n");
    content.Write("Buff_Breeze.tree", "- Buff_Breeze\n  BuffBreeze\n");
    for (const char* contract : {"ColdWind", "WaterBreak", "Biting"})
      content.Write(
          std::string(contract) + ".tree",
          std::string("- ") + contract + (contract[0] == 'C' ? "\n  ContractColdWind\n" : "\n  ContractBase\n"));
    Content::Open(content.path);
    Set(enemy, hp, 1000);
    Set(hero, atk, 10);
  }
  // Contracts without conditions are in force at once.
  void Take(ContractType type) {
    if (!contracts) contracts = CreateContractController();
    tables.Set(Tables::TbCardDataDetailContract,
               std::vector<Config::CardDataDetail_Contract>{{.Id = 1, .ContractType = type}});
    ContractController::Instance->AddContract(1);
    RunFrames(1);
  }
  void Add(const std::string& name, const std::any& data = {}) {
    enemy.BuffLogic->AddBuff(name, &hero, data);
    RunFrames(1);
  }
  int LostBy(double seconds) {
    const int before = enemy.hp;
    RunSeconds(seconds);
    return before - enemy.hp;
  }
};
}  // namespace

TEST_F(BuffTest, HitsLeaveOneElementOfTheirAttackerUnlessItIsResisted) {
  struct Case {
    float rate, resistance, all;
    bool isLeft;
  };
  Set(enemy, thunderResistance, 0);
  hero.affixHolderInfo->AddElements({ElementType::Fire, ElementType::Thunder, ElementType::Ice});
  for (const Case& c : {Case{0, 0, 0, false}, Case{1, 0, 0, true}, Case{1, 0.6f, 1, false}, Case{5, 0.8f, 0, true}}) {
    Set(hero, fireRate, c.rate);
    Set(hero, thunderRate, c.rate);
    Set(enemy, fireResistance, c.resistance);
    Set(enemy, thunderResistance, c.resistance);
    Set(enemy, elementResistance, c.all);
    Hit(enemy, {.Damage = 1, .Attacker = &hero});
    RunFrames(1);
    EXPECT_EQ(enemy.BuffLogic->HaveBuff("Fire") + enemy.BuffLogic->HaveBuff("Thunder"), c.isLeft) << c.rate;
    enemy.BuffLogic->RemoveAllBuff();
  }
}

TEST_F(BuffTest, AHitWithOwnElementsIgnoresThoseOfItsAttacker) {
  hero.affixHolderInfo->AddElements({ElementType::Fire, ElementType::Thunder});
  for (const char* element : {"Thunder", "Fire"}) {
    auto hit = DamageInfo::Create(nullptr, &enemy);
    hit->Attacker = &hero;
    hit->AddElementType(std::vector<Config::ElementBean>{{*EnumFrom<ElementType>(element), 1}});
    enemy.TakeDamage(std::move(hit));
    RunFrames(1);
    EXPECT_TRUE(enemy.BuffLogic->HaveBuff(element));
    EXPECT_EQ(enemy.BuffLogic->HaveBuff("Fire") + enemy.BuffLogic->HaveBuff("Thunder"), 1);
    enemy.BuffLogic->RemoveAllBuff();
  }
}

TEST_F(BuffTest, ARenewedBuffStacksAndLastsLonger) {
  std::vector<int> stacks;
  auto listening = OnBuffAddEvent.Add([&](BuffBase* buff) { stacks.push_back(buff->CurrentStack); });
  enemy.BuffLogic->AddBuff("Fire", &hero);
  enemy.BuffLogic->AddBuff("Fire", &hero);  // it is on its way already
  EXPECT_FALSE(enemy.BuffLogic->HaveBuff("Fire"));
  EXPECT_EQ(LostBy(2.5), 15);  // half of 10, at once and then every second
  Add("Fire");
  Add("Fire");
  EXPECT_THAT(stacks, testing::ElementsAre(1, 2, 2));
  RunSeconds(2.8);
  EXPECT_TRUE(enemy.BuffLogic->HaveBuff("Fire"));
  RunSeconds(0.3);
  EXPECT_FALSE(enemy.BuffLogic->HaveBuff("Fire"));
}

TEST_F(BuffTest, AttributesComeBackWhenTheirBuffEnds) {
  Set(enemy, impactResistance, 100);
  const float speed = enemy.GetAttribute(moveSpeed);
  Add("Water");
  Add("Wind");
  Add("Ice");
  EXPECT_EQ(enemy.GetAttribute(moveSpeed), speed / 2);
  EXPECT_NEAR(enemy.GetAttribute(impactResistance), -40, 0.01);
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, ControlType::Freeze);
  RunSeconds(1.1);
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, ControlType::Normal);
  enemy.BuffLogic->RemoveAllBuff();
  EXPECT_EQ(enemy.GetAttribute(moveSpeed), speed);
  EXPECT_EQ(enemy.GetAttribute(impactResistance), 100);
}

TEST_F(BuffTest, ThunderHoldsItsTargetAtIntervals) {
  Add("Thunder");
  std::string held;
  for (int i = 0; i < 8; i++) {
    RunSeconds(0.25);
    held += enemy.stateInfo->CurrentControlType == ControlType::Electrify ? '#' : '.';
  }
  EXPECT_EQ(held, "#....##.");
}

TEST_F(BuffTest, BladesHurtMovingActors) {
  Set(enemy, hp, 1000);
  enemy.maxHp = 800;
  Add("Knife");
  EXPECT_EQ(LostBy(1), 0);
  enemy.GetNode().SetWorldPosition({2.5f, 0, 0});
  EXPECT_EQ(LostBy(FrameSeconds), 8);  // one time a frame at most
  EXPECT_EQ(LostBy(1), 8);             // half a metre is left
  enemy.GetNode().SetWorldPosition({3, 0, 0});
  enemy.maxHp = 5000;
  EXPECT_EQ(LostBy(FrameSeconds), 9);  // no more than 90 % of the caster's attack
  Take(ContractType::Biting);
  enemy.GetNode().SetWorldPosition({4, 0, 0});
  EXPECT_EQ(LostBy(FrameSeconds), 18);  // twice as much at 2 metres a second
}

TEST_F(BuffTest, ColdWindFreezesTheWetAtTheFifthHit) {
  Take(ContractType::ColdWind);
  Add("Water");
  auto hit = [&](int times) {
    for (int i = 0; i < times; i++) Hit(enemy, {.Damage = 1, .Attacker = &hero});
    RunFrames(1);
    return enemy.BuffLogic->HaveBuff("Ice");
  };
  EXPECT_FALSE(hit(4));
  EXPECT_TRUE(hit(1));
  hit(20);  // these do not count
  RunSeconds(1.1);
  Add("Water");
  EXPECT_FALSE(hit(5));  // left alone for two seconds
  RunSeconds(2);
  Add("Water");
  EXPECT_FALSE(hit(4));
  EXPECT_TRUE(hit(1));
}

TEST_F(BuffTest, WaterBreakShattersTheFrozenWeak) {
  Take(ContractType::WaterBreak);
  enemy.maxHp = 100;
  enemy.hp = 31;
  Add("Ice");
  RunFrames(2);
  EXPECT_EQ(enemy.hp, 31);
  enemy.hp = 30;
  RunFrames(2);
  EXPECT_FALSE(enemy.Available());
}

TEST_F(BuffTest, BreezeEndsAfterItsNumberOfAttacks) {
  Set(enemy, coolDown, 10);
  Add("Breeze", BreezeData{.maxStack = 3, .onceAddStack = 2});
  EXPECT_NEAR(enemy.GetAttribute(coolDown), 3, 0.001);
  BattleEntityMeleeWeaponBase ofAnother;
  for (int i = 0; i < 3; i++) OnWeaponStartAttack.Send(&ofAnother);
  OnWeaponStartAttack.Send(enemy.AttachedWeapon.Get());
  EXPECT_TRUE(enemy.BuffLogic->HaveBuff("Breeze"));
  OnWeaponStartAttack.Send(enemy.AttachedWeapon.Get());
  EXPECT_FALSE(enemy.BuffLogic->HaveBuff("Breeze"));
  EXPECT_EQ(enemy.GetAttribute(coolDown), 10);
}

// The next actor in the same object must not inherit anything.
TEST_F(BuffTest, BuffsGoWithTheirActor) {
  Add("Ice");
  enemy.BuffLogic->AddBuff("Fire", &hero);
  GameEntities().HideEntity(&enemy);
  RunFrames(2);
  EntityTargetable& next = Show("Enemy");
  EXPECT_EQ(&next, &enemy);
  EXPECT_EQ(next.stateInfo->CurrentControlType, ControlType::Normal);
  RunSeconds(1);
  EXPECT_FALSE(next.BuffLogic->HaveBuff("Ice") || next.BuffLogic->HaveBuff("Fire"));
  EXPECT_EQ(next.hp, 50);
}

TEST_F(BuffTest, ABuffThatFailedToLoadCanBeAddedLater) {
  Add("Poison");
  content.Write("Buff_Poison.tree", "- Buff_Poison\n  BuffFire\n");
  Content::Open(content.path);
  Add("Poison");
  EXPECT_TRUE(enemy.BuffLogic->HaveBuff("Poison"));
}
