#include <gmock/gmock.h>

#include "game/config/TaskConditionType.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct BattleControlTest : StageFixture {};
int Heard(Event<>& event, Subscription& subscription, int& count) {
  subscription = event.Add([&count] { count++; });
  return count;
}
}  // namespace

TEST_F(BattleControlTest, AWaveLastsUntilItsLastEnemyIsGone) {
  Enter();
  Subscription hears;
  int waveEnds = 0;
  Heard(BattleWaveEnd, hears, waveEnds);
  StartWave();
  EXPECT_EQ(control->EnemyDicts().size(), 3u);  // the fourth comes a second later
  control->TestKillAllEnemy();
  Play(0.5);
  EXPECT_EQ(control->BattleStatusType, BattleStatusType::InBattle);
  Play(1);
  ASSERT_EQ(control->EnemyDicts().size(), 1u);
  EXPECT_NEAR(control->EnemyDicts().begin()->second->FootPos().x, 10, 0.1);
  control->TestKillAllEnemy();
  Play(0.1);
  EXPECT_EQ(control->BattleStatusType, BattleStatusType::Prepare);
  EXPECT_EQ(waveEnds, 1);
  EXPECT_EQ(Run().CurrentWave, 2);

  EXPECT_FALSE(IsOpen("UIBattleLevelStart"));
  Play(3.1);
  EXPECT_TRUE(IsOpen("UIBattleLevelStart"));
  StartWave();
  EXPECT_FALSE(IsOpen("UIBattleLevelStart"));
  control->TestKillAllEnemy();
  Play(0.1);
  EXPECT_TRUE(Run().IsBattleFinish && Run().IsGameWin);
  EXPECT_EQ(waveEnds, 1);
}

TEST_F(BattleControlTest, EnemiesThatCannotSpawnDoNotHoldUpTheWave) {
  details[0].WaveData = {{.SpawnTime = 0, .BornPoint = "Landing", .Enemys = {{"Nobody", 3}, {"Foe", 0}}},
                         {.SpawnTime = 0, .BornPoint = "Nowhere", .Enemys = {{"Foe", 3}}},
                         {.SpawnTime = 0, .BornPoint = "Landing"}};
  Enter();
  StartWave();
  Play(0.2);
  EXPECT_EQ(Run().CurrentWave, 2);
}

TEST_F(BattleControlTest, EnemiesShareTheExperienceOfTheirWaveByWeight) {
  Enter();  // three of weight 1, one of weight 2, for 50 together
  EXPECT_FLOAT_EQ(control->GetExpByEnemyId("Foe"), 10);
  EXPECT_FLOAT_EQ(control->GetExpByEnemyId("Brute"), 20);
}

TEST_F(BattleControlTest, EachWaveCountsItsFallenEnemies) {
  Enter();
  StartWave();
  control->HandleEnemyDeath("Foe", {}, false);
  EXPECT_EQ(Run().TotalWaveEnemies, 4);
  EXPECT_FLOAT_EQ(Run().WaveKillProgress, 0.25f);
  control->EndWave();
  EXPECT_EQ(Run().WaveEnemiesKilled, 0);
}

TEST_F(BattleControlTest, AWinAfterALossIsIgnored) {
  Enter();
  control->BattleLose();
  control->BattleWin();
  Play(0.6);
  EXPECT_FLOAT_EQ(Time.speed, 0.5f);
  Play(2);
  EXPECT_FLOAT_EQ(Time.speed, 1);
  EXPECT_TRUE(Run().IsBattleFinish);
  EXPECT_FALSE(Run().IsGameWin);
}

TEST_F(BattleControlTest, ALostBattleHasNoMoreWaves) {
  Enter();
  StartWave();
  control->BattleLose();
  Play(1.1);
  control->TestKillAllEnemy();  // towers fight on
  Play(0.3);
  EXPECT_EQ(Run().CurrentWave, 1);
}

TEST_F(BattleControlTest, ABattleThatIsLeftLeavesNothingBehind) {
  Enter();
  StartWave();
  control->BattleWin();
  Play(0.5);  // in the middle of its slow second
  control->OnLeave(false);
  control = nullptr;
  RunFrames(2);
  EXPECT_FLOAT_EQ(Time.speed, 1);
  EXPECT_TRUE(World::FindAll<EntityTargetable>().empty());
  EXPECT_FALSE(BattleControl::Instance);
  EXPECT_EQ(Run().CurrentWave, 1);
  EXPECT_EQ(Run().Gold, 0);
}

TEST_F(BattleControlTest, AStageThatCannotBePlayedLeadsBackToTheIsland) {
  content.Write("Desert.tree", "- sand\n");
  Content::Open(content.path);
  for (const auto& [info, scene] : {std::pair{Stage, "Desert"}, {StageInfo{9, 9, StageType::Normal}, "Field"}}) {
    Subscription hears;
    int returns = 0;
    Heard(IBattleLogicEvent::BackToMainMap, hears, returns);
    Enter(info, scene);
    EXPECT_GT(returns, 0);
    EXPECT_FALSE(Run().IsBattleFinish);
    control->OnLeave(false);
    control = nullptr;
  }
}

TEST_F(BattleControlTest, ATowerThatFellInTheLastWaveCountsAsBuilt) {
  Enter();
  Build("Tower_1", "Bow_1");
  EntityTargetable* tower = Slot("Tower_1").buildingBase.Get();
  Slot("Tower_1").BuildingBreak(false);
  GameEntities().HideEntity(tower);
  control->BattleWin();
  EXPECT_TRUE(Progress().IsRequirementTaskCompleted(TaskConditionType::RequireOnlyTowerBow));
}

TEST_F(BattleControlTest, AWinRecordsTheGoalsThatItsBuildingsMeet) {
  Enter();
  Build("Tower_1", "Bow_1", 3);
  GameProgressData& progress = Progress();
  control->BattleWin();
  Play(3);
  EXPECT_TRUE(progress.IsRequirementTaskCompleted(TaskConditionType::RequireOnlyTowerBow));
  EXPECT_FALSE(progress.IsRequirementTaskCompleted(TaskConditionType::RequireOnlyTowerBolt));
  EXPECT_TRUE(progress.IsRequirementTaskCompleted(TaskConditionType::RequireOneTowerLv3));
  EXPECT_TRUE(progress.IsRequirementTaskCompleted(TaskConditionType::RequireAllMineLv3));  // there is none
  EXPECT_EQ(progress.GetData(TaskConditionType::AllStageClear), 1);
}
