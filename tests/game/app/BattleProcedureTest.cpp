// A decided battle keeps its result, however the player leaves it.
#include "framework/Procedure.h"
#include "game/app/BattleProcedure.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/CloudBackend.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/screens/ScreenFixture.h"

namespace {
struct BattleProcedureTest : ScreenFixture {
  struct Elsewhere : Procedure {};
  static Task<> ReplaceGame() {
    GameData::Release();
    GameData::Instance();
    co_return;
  }

  static void Enter(const StageInfo& stage) {
    Procedures.Restart<Elsewhere, BattleProcedure>();
    GoOn(stage);
  }
  static void GoOn(const StageInfo& stage) {
    const bool isEndless = stage.StageType == StageType::Endless;
    ASSERT_TRUE(Content::LoadScene(isEndless ? "Stage_Endless" : stage.StageNo == 2 ? "Stage_1_2" : "Stage_1_1"));
    Procedures.SetData(GameConstant::DataChooseStageInfo, stage);
    Procedures.Change<BattleProcedure>();
    Seconds(0.5);
  }
  void Restart() {
    Start();
    StartUp();
  }
  static int Screws() { return Wallet().GetRes(ResType::Screw); }
};

TEST_F(BattleProcedureTest, AWinIsRecordedOnceOnEveryWayOut) {
  struct {
    const char* name;
    std::function<void()> leave;
  } ways[] = {{"the way home",
               [&] {
                 BattleControl::Instance->TakeLoot();  // as its window does
                 Procedures.Change<Elsewhere>();
                 Seconds(0.1);
                 FrameHook::Call(FrameHook::Pause);  // a pause on the island
                 Save();
                 Quit();
               }},
              {"the next battle",
               [&] {
                 BattleControl::Instance->TakeLoot();
                 Procedures.Change<Elsewhere>();
                 GoOn(FirstStage);
                 Save(), Kill();
               }},
              {"the window is closed", [&] { Quit(); }},
              {"the program is killed", [&] { Save(), Kill(); }}};
  StartUp();
  int wins = 0;
  for (auto& [name, leave] : ways) {
    Enter(FirstStage);
    const int before = Screws();
    BattleRunData::Instance().LootResDict[ResData::GetItemId(ResType::Screw)] = 7;
    Progress().AddTempData(TaskConditionType::TotalKill, 5);
    CreateLootRes(ResType::Screw, 2, {0, 0, 20});  // by the last enemy
    BattleControl::Instance->BattleWin();
    Seconds(0.3);
    leave();
    Restart();
    GiveUpUnfinishedBattle();
    EXPECT_EQ(Profile().stageData.GetFinishCount(1, 1, StageType::Normal), ++wins) << name;
    EXPECT_EQ(Count(TaskConditionType::StageClean), wins) << name;
    EXPECT_EQ(Count(TaskConditionType::TotalKill), 5 * wins) << name;
    EXPECT_EQ(Screws(), before + 9) << name;
  }
  EXPECT_GE(Profile().stageData.GetStageState(1, 2, StageType::Normal), StageState::Unlocking);
}

TEST_F(BattleProcedureTest, TheGuideBattleIsOneWinOfTheFirstStage) {
  StartUp();
  Enter(GuideStage);
  EXPECT_TRUE(BattleControl::Instance->IsStageGuide);
  BattleControl::Instance->BattleWin();
  Quit();
  Restart();
  StageData& stages = Profile().stageData;
  EXPECT_EQ(stages.GetTotalStageStarCount(), 3);
  EXPECT_EQ(stages.GetFinishCount(1, 1, StageType::Normal), 1);
  EXPECT_EQ(Count(TaskConditionType::StageClean), 1);
  EXPECT_EQ(stages.CurrentStageInfo, FirstStage);
  EXPECT_EQ(Tutorial().finishTutorialList, std::vector<std::string>{"enterGame"});

  // As saved by older versions: counted twice.
  stages.stageStatusDict[GuideStage.GetHashCode()] = *stages.GetStageStatus(FirstStage);
  EXPECT_EQ(stages.GetTotalStageStarCount(), 6);
  stages.SaveData();
  Quit();
  Restart();
  EXPECT_EQ(Profile().stageData.GetTotalStageStarCount(), 3);
}

// The game is killed in the background, and again in each of the first frames of the next starts.
TEST_F(BattleProcedureTest, ABattleInWhichTheGameIsClosedIsGivenUpOnce) {
  StartUp();
  const int before = Screws();
  Enter(FirstStage);
  BattleRunData::Instance().LootResDict[ResData::GetItemId(ResType::Screw)] = 5;
  CreateLootRes(ResType::Screw, 2, {0, 0, 20});  // not picked up
  RunFrames(3);
  BattleRunData::Instance().CurrentWave = 3;
  Progress().AddTempData(TaskConditionType::TotalKill, 5);
  FrameHook::Call(FrameHook::Pause);  // a phone call
  Save();
  for (int frames = 0; frames < 5; frames++) {
    Kill();
    Restart();
    GiveUpUnfinishedBattle();
    EXPECT_EQ(Screws(), before + 7);
    RunFrames(frames);
  }
  EXPECT_EQ(Count(TaskConditionType::TotalKill), 5);
  EXPECT_EQ(Stages().GetMaxFinishWave(1, 1, StageType::Normal), 2);
  EXPECT_TRUE(GiveUpUnfinishedBattle().resources.empty());
}

TEST_F(BattleProcedureTest, AFinishedWaveIsSavedBeforeTheNextOne) {
  StartUp();
  Enter(FirstStage);
  BattleControl::Instance->EndWave();
  Seconds(0.3);
  Save();
  Kill();
  Restart();
  GiveUpUnfinishedBattle();
  EXPECT_EQ(Stages().GetMaxFinishWave(1, 1, StageType::Normal), 1);
}

TEST_F(BattleProcedureTest, AFloorInWhichTheGameIsClosedReportsHowFarThePlayerCame) {
  static float progress;
  progress = 0;
  const auto usual = LogEvent.Get();
  LogEvent.Set([](const std::string& event, const Json::Object& data) {
    if (event == "EndlessLose") progress = Json(data).Get("progress", 0.f);
  });
  StartUp();
  Enter({3, 1, StageType::Endless});
  BattleRunData::Instance().TotalEnemies = 40;
  BattleRunData::Instance().enemiesTotalKilled = 10;
  Quit();
  Restart();
  GiveUpUnfinishedBattle();
  LogEvent.Set(usual);
  EXPECT_FLOAT_EQ(progress, 0.25f);
}

// Otherwise this device's save would look changed since the upload. After a battle on another device the player would
// then have to choose between the two.
TEST_F(BattleProcedureTest, AnUploadAtAPauseIncludesTheLatestLoot) {
  StartUp();
  Procedures.Restart<Elsewhere, BattleProcedure>();
  const int screw = ResData::GetItemId(ResType::Screw);
  int sent = 0;
  const auto cloud = FrameHook::Add(FrameHook::Pause, [&] { sent = UnfinishedBattle().Battle->Resources.Get(screw); });
  GoOn(FirstStage);
  BattleRunData::Instance().LootResDict[screw] = 7;
  FrameHook::Call(FrameHook::Pause);
  EXPECT_EQ(sent, 7);
}

// The stage was paid for in the save that is given up; in the other one it may not even be open.
TEST_F(BattleProcedureTest, ChoosingTheSaveOfAnotherDeviceLeadsToTheIsland) {
  StartUp();
  Profile().stageData.StageWin(1, 1, StageType::Normal);
  Cloud = {.IsEnabled = [] { return true; },
           .GetServerTime = []() -> Task<std::optional<DateTime>> { co_return Calendar::UtcNow(); },
           .SignedInUser = [] { return std::string("testUser"); }};
  for (const bool isOther : {false, true}) {
    Cloud.ResolveSaveConflict = isOther ? ReplaceGame : +[]() -> Task<> { co_return; };
    Procedures.Restart<Elsewhere, OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
    Procedures.SetData(GameConstant::ProcedureNextSceneName, "Stage_1_2");
    Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
    Procedures.SetData(GameConstant::DataChooseStageInfo, StageInfo{1, 2, StageType::Normal});
    Procedures.Change<OnLoadingProcedure>();
    Seconds(5);
    EXPECT_EQ(dynamic_cast<MainMapProcedure*>(Procedures.Current()) != nullptr, isOther);
    EXPECT_EQ(dynamic_cast<BattleProcedure*>(Procedures.Current()) != nullptr, !isOther);
  }
  Cloud = {};
}

// Kills, spent gold and hero levels count for tasks in every mode, however the battle ends; wins count by mode.
TEST_F(BattleProcedureTest, EveryModeCountsKillsGoldLevelsAndWins) {
  using enum StageType;
  using enum TaskConditionType;
  constexpr StageInfo Modes[] = {{1, 2, Normal},
                                 {1, 2, Middle},
                                 {1, 2, Hard},
                                 {1, 0, Bonus},
                                 {3, 1, StageType::Endless},
                                 {98, 1, StageType::Tower},
                                 {99, 1, Activity_InfiniteBullet},
                                 {99, 1, Activity_CastleDefense},
                                 {99, 1, Activity_NoEscape},
                                 {99, 1, Activity_JumpJoy}};
  enum End { Won, Lost, Closed };
  StartUp();
  Stages().StageWin(1, 1, Normal);
  for (const StageInfo& stage : Modes)
    for (const End end : {Won, Lost, Closed}) {
      const auto before = Progress().dataDict;
      Procedures.Restart<Elsewhere, BattleProcedure>();
      Procedures.SetData(GameConstant::DataChooseDifficulty, 1);
      GoOn(stage);
      BattleControl& battle = *BattleControl::Instance;
      battle.SpawnEnemy("Enemy_Pillowfoot", battle.Hero()->FootPos() + Vec3{3, 0, 0});
      Seconds(0.1);
      battle.TestKillAllEnemy();
      ::Run().Gold = 7;
      ::Run().UseGold(7);
      ::Run().AddHeroExp(::Run().NeedExp);
      if (end == Closed) {
        FrameHook::Call(FrameHook::Pause);
        Save();
        Kill();
        Restart();
        GiveUpUnfinishedBattle();
      } else {
        end == Won ? battle.BattleWin() : battle.BattleLose();
        Procedures.Change<Elsewhere>();
        Seconds(0.1);
      }
      const auto counted = [&](TaskConditionType what) { return Count(what) - before.Get(what); };
      const bool isStage = stage.StageType <= Hard || stage.StageType == StageType::Tower;
      EXPECT_EQ(counted(TotalKill), 1) << stage.ToString() << end;
      EXPECT_EQ(counted(GoldSpend), 7) << stage.ToString() << end;
      EXPECT_EQ(counted(HeroUpgrade), 1) << stage.ToString() << end;
      EXPECT_EQ(counted(AllStageClear), end == Won) << stage.ToString() << end;
      EXPECT_EQ(counted(StageClean), end == Won && isStage) << stage.ToString() << end;
    }
}

TEST_F(BattleProcedureTest, QuittingDuringABattleIsNoWin) {
  StartUp();
  Enter(FirstStage);
  Quit();
  Restart();
  EXPECT_EQ(Profile().stageData.GetStageState(FirstStage), StageState::Unlocked);
  EXPECT_EQ(Count(TaskConditionType::StageClean), 0);
}
}  // namespace
