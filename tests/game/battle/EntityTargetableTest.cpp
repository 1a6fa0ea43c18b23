#include <gmock/gmock.h>

#include "game/battle/entity/BattleEntityBuildingInfo.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
// Takes the first possible target. A higher rule outranks a lower one.
struct FirstComes : IActorAggro {
  Aggro current = Aggro::None;
  void SetAggro(Aggro aggro) override { current = aggro; }
  bool CheckNewAggro(Aggro aggro) override { return aggro > current; }
  EntityTargetable* GetAggroTarget(EntityTargetable&, std::vector<Ref<EntityTargetable>>& candidates) override {
    std::erase_if(candidates, [](auto& c) { return !c || !c->CanBeTarget; });
    if (candidates.empty()) return nullptr;
    current = Aggro::Random;
    return candidates.front().Get();
  }
  void Clear() override { current = Aggro::None; }
};

struct ActorTest : BattleFixture {
  decltype(CreateAggroLogic)::Function givenAggro = CreateAggroLogic.Get();
  ActorTest() {
    CreateAggroLogic.Set([](EntityTargetable&) -> Pooled<IActorAggro> { return RecyclePool::Take<FirstComes>(); });
  }
  ~ActorTest() override { CreateAggroLogic.Set(givenAggro); }
};
}  // namespace

TEST_F(ActorTest, AReusedActorTakesTheRowOfItsNewName) {
  Config::ActorBaseInfo small = Row("Mine_1", CampType::Defender), large = Row("Mine_2", CampType::Defender);
  small.Hp = 0;
  large.SubTypeTag = {SubEntityTypeTag::Tower, SubEntityTypeTag::AntiAir};
  GiveRows({small, large});
  EntityTargetable& first = Show("Tower", {}, BattleEntityBuildingInfo::Create(nullptr, "Mine_1"));
  EXPECT_EQ(first.ActorName, "Mine_1");
  EXPECT_EQ(first.hp, 1);
  EXPECT_EQ(first.maxHp, 1);
  EntityModule::HideEntity(first);
  RunFrames(1);
  EntityTargetable& second = Show("Tower", {}, BattleEntityBuildingInfo::Create(nullptr, "Mine_2"));
  EXPECT_EQ(&second, &first);  // the same object serves again
  EXPECT_EQ(second.ActorName, "Mine_2");
  EXPECT_TRUE(second.logicTag.HasSubTag(SubEntityTypeTag::Tower | SubEntityTypeTag::AntiAir));
  EXPECT_THROW(Show("Enemy"), std::runtime_error);  // has no row: it does not come
}

TEST_F(ActorTest, AChangeOfMaximumHealthKeepsTheDamageTaken) {
  EntityTargetable& actor = Show("Enemy");
  std::vector<AttributeType> heard;
  Subscription listening = actor.OnPropertyChanged.Add([&](AttributeType type) { heard.push_back(type); });
  actor.hp = 30;
  for (auto [attribute, hp, maxHp] : {std::tuple{80, 60, 80}, {40, 20, 40}, {0, -19, 1}}) {
    Set(actor, AttributeType::hp, static_cast<float>(attribute));
    EXPECT_EQ(actor.hp, hp);
    EXPECT_EQ(actor.maxHp, maxHp);
  }
  Set(actor, AttributeType::baseDefense, 1);
  EXPECT_THAT(heard,
              testing::ElementsAre(AttributeType::hp, AttributeType::hp, AttributeType::hp, AttributeType::defense));
}

TEST_F(ActorTest, HealsUpToItsMaximum) {
  EntityTargetable& actor = Show("Enemy");
  Set(actor, AttributeType::healingDmgRatio, 0.5f);
  actor.HpAdd(10);
  EXPECT_EQ(actor.hp, 50);
  actor.hp = 20;
  actor.HpAdd(3);
  EXPECT_EQ(actor.hp, 25);  // 4.5, rounded up
  actor.HpAddRatio(0.1f);
  EXPECT_EQ(actor.hp, 33);  // 7.5
  actor.HpAddRatio(0);
  actor.HpAdd(-5);
  EXPECT_EQ(actor.hp, 33);
  actor.HpAddRatio(2);
  EXPECT_EQ(actor.hp, 50);
  actor.hp = 0;
  actor.HpAdd(5);
  EXPECT_EQ(actor.hp, 0);
}

TEST_F(ActorTest, RegainsHealthOnceASecondOfTheWave) {
  EntityTargetable& actor = Show("Enemy");
  Set(actor, AttributeType::hpPerSec, 0.1f);
  actor.hp = 10;
  RunSeconds(2.5);
  EXPECT_EQ(actor.hp, 20);
  battle.BattleStatusType = BattleStatusType::Prepare;
  RunSeconds(2);
  EXPECT_EQ(actor.hp, 20);
}

TEST_F(ActorTest, KeepsItsTargetWhileItIsInSight) {
  EntityTargetable& enemy = Show("Enemy");
  EntityTargetable& hero = Show("Hero", {3, 0, 0});
  RunSeconds(0.9);
  EXPECT_EQ(enemy.currentTarget, &hero);
  EXPECT_EQ(hero.currentTarget, &enemy);
  EntityTargetable& tower = Show("Tower", {2, 0, 0});
  RunSeconds(0.9);
  EXPECT_EQ(enemy.currentTarget, &hero);
  hero.GetNode().SetWorldPosition({30, 0, 0});
  RunSeconds(0.9);
  EXPECT_EQ(enemy.currentTarget, &tower);
  EXPECT_EQ(enemy.lastTarget, &hero);
  EntityModule::HideEntity(tower);
  RunSeconds(0.9);
  EXPECT_EQ(enemy.currentTarget, nullptr);
}

TEST_F(ActorTest, ForgetsTheCampButNoOtherBuildingWhenItSeesNoTarget) {
  struct Building : EntityTargetable {
    bool IsStatic() const override { return true; }
  };
  for (DefenderType type : {DefenderType::Tower, DefenderType::Base}) {
    EntityTargetable& enemy = Show("Enemy");
    auto& building = Show<Building>("Thing", {20, 0, 0}, BattleEntityBuildingInfo::Create(nullptr, "Tower"));
    building.defenderType = type;
    enemy.currentTarget = &building;
    RunSeconds(0.9);
    EXPECT_EQ(enemy.currentTarget, type == DefenderType::Base ? nullptr : &building);
    EntityModule::HideEntity(enemy);
  }
}

TEST_F(ActorTest, TurnsToItsAttackerWhenItsRulesSaySo) {
  EntityTargetable& enemy = Show("Enemy");
  EntityTargetable &tower = Show("Tower", {2, 0, 0}), &hero = Show("Hero", {3, 0, 0}), &far = Show("Hero", {30, 0, 0});
  RunSeconds(0.9);
  ASSERT_EQ(enemy.currentTarget, &tower);
  Hit(enemy, {.Attacker = &far});
  EXPECT_EQ(enemy.currentTarget, &tower);
  Hit(enemy, {.Attacker = &hero});
  EXPECT_EQ(enemy.currentTarget, &hero);
  Hit(enemy, {.Attacker = &tower});  // BeAttacked is below WeaponAttacked here
  EXPECT_EQ(enemy.currentTarget, &hero);
}

TEST_F(ActorTest, TheEndOfAWaveClearsTargetsAndPaysIntactBuildings) {
  static int coins;
  coins = 0;
  const auto given = CreateLoot.Get();
  CreateLoot.Set([](const std::string& name, float, Vec3, bool atOnce) { coins += name == "Loot_coin" && atOnce; });
  EntityTargetable &mine = Show("Tower"), &broken = Show("Tower");
  Set(mine, AttributeType::coinPerWave, 3);
  Set(broken, AttributeType::coinPerWave, 3);
  broken.IsDead = true;
  mine.currentTarget = &broken;
  ::BattleWaveEnd.Send();
  EXPECT_EQ(coins, 3);
  EXPECT_EQ(mine.currentTarget, nullptr);
  EXPECT_EQ(mine.lastTarget, &broken);
  CreateLoot.Set(given);
}

TEST_F(ActorTest, ARebuiltBuildingGoesOnWithTheCardsOfItsSlot) {
  auto cards = EntityAffixHolderInfo::Create();
  const auto onSlot = [&] {
    auto info = BattleEntityBuildingInfo::Create(nullptr, "");
    info->affixHolder = cards.get();
    return info;
  };
  EntityTargetable& first = Show("Tower", {}, onSlot());
  EXPECT_EQ(first.affixHolderInfo, nullptr);
  first.stateInfo->AttributeHolder->AddAttribute(AttributeType::atk, AlgorithmType::plus, 7, "card");
  EntityModule::HideEntity(first);
  EXPECT_FALSE(first.stateInfo);
  EntityTargetable& second = Show("Tower", {}, onSlot());
  EXPECT_EQ(second.GetAttribute(AttributeType::atk), 17);
  EXPECT_EQ(cards->stateInfo->entityTargetable, &second);
}

TEST_F(ActorTest, LeavesNothingBehindWhenHidden) {
  EntityTargetable& actor = Show("Enemy", {3, 0, 0});
  Show("Hero", {4, 0, 0});
  RunSeconds(1);
  Ref<EntityHpBar> bar = actor.hpBar;
  ASSERT_TRUE(bar);
  actor.CanBeTarget = false;
  Hit(actor, {.Damage = 1, .Impact = 60});
  EntityModule::HideEntity(actor);
  EXPECT_EQ(actor.GetNode().WorldPosition(), (Vec3{0, 0, 999}));
  EXPECT_FALSE(actor.IsFighting() || actor.IsInImpact || actor.stateInfo || actor.hpBar || bar);
  EXPECT_TRUE(actor.CanBeTarget);
  EXPECT_TRUE(actor.allTargetInRange.empty());

  EntityTargetable& next = Show("Enemy");  // hidden before its bar can come
  EntityModule::HideEntity(next);
  EntityTargetable& again = Show("Enemy");
  RunFrames(3);
  EXPECT_EQ(World::FindAll<EntityHpBar>().size(), 2u);  // the hero's and this one's
  EXPECT_TRUE(again.hpBar);
}
