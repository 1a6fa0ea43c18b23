#include <gmock/gmock.h>

#include "game/battle/contracts/Contracts.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using ElementType::Fire, ElementType::Thunder, ElementType::Water, ElementType::Wind;
using testing::ElementsAre;

struct ContractTest : BattleFixture {
  Pooled<IContractController> owned = CreateContractController();
  ContractController& contracts = *ContractController::Instance;

  ContractTest() {
    content.Write("OverLoad.tree", "- OverLoad\n  ContractOverLoad baseProbability=1\n");
    content.Write("Pulse.tree", "- Pulse\n  ContractPulse pulseHitDownRatio=1\n");
    content.Write("FlowPulse.tree", "- FlowPulse\n  ContractPulse pulseHitDownRatio=1 flowPulseHitDownRatio=0\n");
    content.Write("Wand.tree",
                  "- Wand\n  BattleEntitySkillWeapon weaponRootTrans=root muzzleTrans=root/muzzle\n"
                  "  - root\n    - muzzle\n");
    content.Write("Pea.tree", "- Pea\n  BattleEntityRaycastBullet\n");
    Content::Open(content.path);
    tables.Set(Tables::TbCardDataDetailContract,
               std::vector<Config::CardDataDetail_Contract>{
                   {.Id = 1,
                    .ElementCondition = {{Fire, 2}, {Thunder, 1}},
                    .ContractType = ContractType::OverLoad,
                    .DefaultWeapon = "Wand"},
                   {.Id = 2, .ContractType = ContractType::Pulse, .DefaultWeapon = "Wand"},
                   {.Id = 3, .ElementCondition = {{Wind, 1}}, .ContractType = ContractType::FlowPulse},
                   {.Id = 4, .ElementCondition = {{Water, 1}}, .ContractType = ContractType::OverLoad}});
    tables.Set(Tables::TbWeaponBaseInfo, std::vector<Config::WeaponBaseInfo>{{.WeaponName = "Wand"}});
    tables.Set(Tables::TbRangeActionInfo, std::vector<Config::RangeActionInfo>{{"Wand",
                                                                                {{.BulletName = "Pea",
                                                                                  .DmgRatio = 1,
                                                                                  .AttackRadius = 5,
                                                                                  .ClipNumber = 1,
                                                                                  .MuzzleNumber = 1,
                                                                                  .MuzzleRandomType = LoopType::Restart,
                                                                                  .DefaultUnlock = true,
                                                                                  .Weight = 1}}}});
    tables.Set(Tables::TbBulletInfo,
               std::vector<Config::BulletInfo>{{.BulletName = "Pea", .BulletRadius = 0.5f, .LifeTime = 1}});
  }
  ~ContractTest() override { BattleRunData::ClearData(); }
};
}  // namespace

TEST_F(ContractTest, AContractIsActiveWhileItsElementsArePresent) {
  std::vector<std::string> heard;
  auto types = OnContractTypeActiveEvent.Add([&](ContractType type) {
    heard.push_back(std::string(EnumName(type)) + " " + std::to_string(contracts.GetActiveContractCount()));
  });
  contracts.AddContract(1);
  contracts.AddElements({Fire, Thunder});
  RunFrames(1);
  EXPECT_FALSE(contracts.IsContractActive(ContractType::OverLoad));
  contracts.AddElements({Fire});
  EXPECT_FALSE(contracts.IsContractActive(ContractType::OverLoad));  // all changes of a frame are looked at together
  RunFrames(1);
  EXPECT_TRUE(contracts.IsContractActive(ContractType::OverLoad));
  contracts.RemoveElements({Fire, Water});
  RunFrames(1);
  EXPECT_FALSE(contracts.IsContractActive(ContractType::OverLoad));
  EXPECT_EQ(contracts.GetElementCount(Water), 0);
  contracts.AddElements({Fire});
  RunFrames(1);
  EXPECT_THAT(heard, ElementsAre("OverLoad 1"));  // only the first time
  EXPECT_THAT(contracts.TempActiveContractList, ElementsAre(1, 1));
  EXPECT_THAT(BattleRunData::Instance().choosedContractCardList, ElementsAre(1));
  EXPECT_EQ(contracts.GetActiveContractCountByElement(Fire), 1);
  EXPECT_EQ(contracts.GetActiveContractCountByElement(Water), 0);
  EXPECT_EQ(contracts.GetElementCountByContract(ContractType::OverLoad, Fire), 2);
}

TEST_F(ContractTest, ALaterCardOfATypeReplacesTheEarlier) {
  contracts.AddContract(1);
  contracts.AddContract(4);
  RunFrames(1);
  EXPECT_EQ(contracts.GetContractCount(), 1);
  EXPECT_EQ(World::FindAll<ContractBase>().size(), 1u);
  contracts.AddElements({Water});
  RunFrames(1);
  EXPECT_TRUE(contracts.IsContractActive(ContractType::OverLoad));
  contracts.RemoveElements({Water});
  contracts.AddElements({Fire, Fire, Thunder});
  RunFrames(1);
  EXPECT_FALSE(contracts.IsContractActive(ContractType::OverLoad));
  EXPECT_TRUE(contracts.HasEverBeenActivated(ContractType::OverLoad));
}

TEST_F(ContractTest, OverLoadStrikesOnceInTwoSeconds) {
  EntityTargetable &hero = Show("Hero", {10, 0, 0}), &enemy = Show("Enemy");
  battle.hero = &hero;
  contracts.AddElements({Fire, Fire, Thunder});
  contracts.AddContract(1);
  RunFrames(2);  // the contract, then its weapon
  std::vector<DamageType> hurts;
  auto listening = OnHurtEvent.Add([&](DamageInfo* hit) { hurts.push_back(hit->damageType); });
  Set(enemy, AttributeType::hp, 500);
  Hit(enemy, {.Damage = 1, .Attacker = &hero});
  Hit(enemy, {.Damage = 1, .Attacker = &hero});
  RunSeconds(0.2);
  EXPECT_THAT(hurts, ElementsAre(DamageType::None, DamageType::None, DamageType::OverLoad));
  EXPECT_EQ(enemy.maxHp - enemy.hp, 12);  // the hero's 10 from the contract
  Time.paused = true;
  RunSeconds(2);
  Time.paused = false;
  hurts.clear();
  Hit(enemy, {.Damage = 1, .Attacker = &hero});
  RunSeconds(0.2);
  EXPECT_THAT(hurts, ElementsAre(DamageType::None, DamageType::OverLoad));
}

TEST_F(ContractTest, PulseThrowsDownAndItsStrongerFormTakesOver) {
  EntityTargetable& enemy = Show("Enemy");
  Set(enemy, AttributeType::hp, 500);
  contracts.AddContract(2);
  contracts.AddContract(3);
  RunFrames(1);
  Hit(enemy, {.Damage = 1});
  EXPECT_EQ(enemy.CurrentImpactLevel, 1);
  Hit(enemy, {.Damage = 1, .DamageTags = {DamageTag::Action}});
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, ControlType::Normal);  // a staggering actor is not thrown
  RunSeconds(1);
  Hit(enemy, {.Damage = 1, .DamageTags = {DamageTag::Action}});
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, ControlType::Knockup);
  RunSeconds(3);
  contracts.AddElements({Wind});
  RunFrames(1);
  Hit(enemy, {.Damage = 1, .DamageTags = {DamageTag::Action}});  // FlowPulse's chance is 0 here
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, ControlType::Normal);
}

TEST_F(ContractTest, PulseStrikesAThrownEnemyOnceInTwoSeconds) {
  content.Write("Enemy.tree", "- Enemy : TestActor\n  EntityTargetable enemyType=Fighter flyTime=0.3\n");
  Content::Open(content.path);
  EntityTargetable &hero = Show("Hero", {10, 0, 0}), &enemy = Show("Enemy");
  battle.hero = &hero;
  Set(enemy, AttributeType::hp, 500);
  contracts.AddContract(2);
  RunFrames(2);  // the contract, then its weapon
  int strikes = 0;
  auto listening = OnHurtEvent.Add([&](DamageInfo* hit) { strikes += hit->damageType == DamageType::Pulse; });
  for (const int expected : {1, 1, 2}) {
    Hit(enemy, {.Damage = 1, .DamageTags = {DamageTag::Action}});
    RunSeconds(1.2);
    EXPECT_EQ(strikes, expected);
  }
}
