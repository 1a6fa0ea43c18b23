#include "game/common/GameEvents.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Wave.h"
#include "tests/game/player/SaveFixture.h"

using enum StageType;
using StageState::Locked, StageState::Unlocking, StageState::Unlocked, StageState::Finishing, StageState::Finished;
using enum TaskConditionType;

namespace {
// Chapters of two stages; each stage in three difficulties, with ten waves and three tasks.
struct StageDataTest : SaveFixture {
  StageDataTest() {
    tables.Set(Tables::TbWaveInfo, std::vector<Config::WaveInfo>{{"ten", std::vector<Config::WaveBean>(10)}});
    tables.Set(Tables::TbStageTask, std::vector<Config::StageTask>{{.TaskId = 1, .ConditionType = FirstClear},
                                                                   {.TaskId = 2, .ConditionType = NoDeath},
                                                                   {.TaskId = 3, .ConditionType = RequireMeleeWeapon}});
    std::vector<Config::StageData> rows;
    std::vector<Config::ChapterInfo> chapters;
    for (int chapter = 1; chapter <= 3; chapter++) {
      chapters.push_back({.Chapter = chapter, .StageNumber = 2});
      rows.push_back({.Chapter = chapter, .Id = 0, .StageType = Bonus});
      for (int stage : {1, 2})
        for (StageType type : {Normal, Middle, Hard})
          rows.push_back(
              {.Chapter = chapter, .Id = stage, .StageType = type, .WaveInfo = "ten", .StageTask = {1, 2, 3}});
    }
    tables.Set(Tables::TbStageData, rows);
    tables.Set(Tables::TbChapterInfo, chapters);
  }
  static StageData& Stages() { return Profile().stageData; }
  static int Counted(TaskConditionType condition) { return Profile().progressData.GetData(condition); }
  static std::string Stars(const StageInfo& stage) {
    std::string stars;
    for (const GameTaskStatus& task : Stages().GetStageStatus(stage)->StageTask) stars += task.isFinished ? '*' : '-';
    return stars;
  }
};
}  // namespace

TEST_F(StageDataTest, AWinUnlocksTheNextStageAndDifficultyOnce) {
  EXPECT_EQ(Stages().GetStageState(1, 1, Normal), Unlocked);
  EXPECT_EQ(Stages().GetStageState(1, 2, Normal), Locked);
  for (int wins : {1, 2}) {
    Stages().StageWin(1, 1, Normal);
    EXPECT_EQ(Stages().GetStageState(1, 1, Normal), Finishing);
    EXPECT_EQ(Stages().GetStageState(1, 2, Normal), Unlocking);
    EXPECT_EQ(Stages().GetStageState(1, 1, Middle), Unlocked);
    EXPECT_EQ(Stages().GetStageState(1, 1, Hard), Locked);
    EXPECT_EQ(Stages().GetUnlockingStageType(1, 1), Middle);
    EXPECT_EQ(Stages().GetFinishCount(1, 1, Normal), wins);
    EXPECT_EQ(Stages().GetMaxFinishWave(1, 1, Normal), 10);
    EXPECT_EQ(Counted(StageClean), wins);
  }
  EXPECT_EQ(Counted(ChapterClear), 0);
  EXPECT_FALSE(Stages().IsStageUnlock(2, 1));
  Stages().StageWin(1, 1, Middle);
  EXPECT_EQ(Stages().GetStageState(1, 1, Middle), Finished);
  EXPECT_EQ(Stages().GetStageState(1, 1, Hard), Unlocked);
  EXPECT_EQ(Stages().LastFinishNormalStageInfo, (StageInfo{1, 1, Normal}));
}

TEST_F(StageDataTest, TheLastStageOfAChapterOpensTheNextChapterAndTheSecretRealm) {
  for (int chapter : {2, 3}) {
    Stages().SetStageState(chapter, 2, Normal, Unlocked, false);
    Stages().StageWin(chapter, 2, Normal);
    EXPECT_EQ(Stages().CurrentSecretChapter, chapter);
    EXPECT_EQ(Stages().GetStageState(chapter, 0, Bonus), Unlocked);
  }
  EXPECT_EQ(Counted(ChapterClear), 2);
  EXPECT_EQ(Stages().GetStageState(3, 1, Normal), Unlocking);
}

TEST_F(StageDataTest, AStageAddedBehindAWonOneOpens) {
  for (int chapter : {1, 2, 3}) Stages().SetStageState(chapter, 1, Normal, Finished, false);
  Stages().SetStageState(2, 2, Normal, Unlocking, false);  // the island is about to show it
  Stages().MatchTables();
  for (auto [chapter, state] : {std::pair(1, Unlocked), {2, Unlocking}, {3, Unlocked}})
    EXPECT_EQ(Stages().GetStageState(chapter, 2, Normal), state) << chapter;
  EXPECT_EQ(Stages().GetStageState(1, 2, Middle), Locked);
}

TEST_F(StageDataTest, AChapterAddedBehindTheLastOneWaitsForItsGate) {
  for (int stage : {1, 2}) Stages().SetStageState(2, stage, Normal, Finished, false);
  Stages().MatchTables();
  EXPECT_EQ(Stages().GetStageState(3, 1, Normal), Unlocking);
}

TEST_F(StageDataTest, AWonChapterStaysWonWhenAStageIsAdded) {
  for (int stage : {1, 2}) {
    Stages().SetStageState(1, stage, Normal, Unlocked, false);
    Stages().StageWin(1, stage, Normal);
    Stages().SetStageState(1, stage, Normal, Finished, false);
  }
  Stages().SetStageState(1, 2, Normal, Unlocked, false);  // as if it were new
  EXPECT_TRUE(Stages().IsChapterFinishing(1));
  EXPECT_TRUE(Stages().IsChapterFinished(1));
  Stages().StageWin(1, 2, Normal);
  EXPECT_EQ(Counted(ChapterClear), 1);
}

TEST_F(StageDataTest, ALossKeepsTheBestWave) {
  for (auto [wave, best] : {std::pair(4, 4), {2, 4}, {6, 6}}) {
    Stages().StageFail(1, 1, wave, Normal);
    EXPECT_EQ(Stages().GetMaxFinishWave(1, 1, Normal), best);
  }
  EXPECT_EQ(Stages().GetStageState(1, 1, Normal), Unlocked);
}

TEST_F(StageDataTest, StarsAreEarnedOneByOneAndStay) {
  auto win = [](auto&& battle) {
    GameProgressData& progress = Profile().progressData;
    progress.BeginTempCollect();
    battle(progress);
    Stages().StageWin(1, 1, Normal);
    progress.EndTempCollect();
    return Stars({1, 1, Normal});
  };
  EXPECT_EQ(win([](auto& progress) { progress.RecordNoActionTaken(NoDeath); }), "*--");
  EXPECT_EQ(win([](auto&) {}), "**-");
  EXPECT_EQ(win([](auto& progress) {
              progress.RecordNoActionTaken(NoDeath);
              progress.RecordRequirementCompleted(RequireMeleeWeapon);
            }),
            "***");
  EXPECT_EQ(Stages().GetStageTaskFinishCount(1, Normal), 3);
  EXPECT_EQ(Stages().GetStageTaskFinishCount(1, Middle), 0);
  EXPECT_EQ(Stages().GetStageTaskFinishCount(2), 0);
  GameTaskStatus& task = Stages().GetStageStatus({1, 1, Normal})->StageTask[0];
  EXPECT_TRUE(Stages().CollectStageTask(task));
  EXPECT_FALSE(Stages().CollectStageTask(task));
}

TEST_F(StageDataTest, StarsOfTheFirstSevenChaptersAreAnAchievement) {
  auto give = [](const StageInfo& stage, int stars) {
    Stages().stageStatusDict[stage.GetHashCode()].StageTask.assign(stars, {.isFinished = true});
  };
  auto isCounted = [] {
    Stages().StageWin(1, 1, Normal);  // two stars of its own
    return std::pair(Counted(NormalStarCollect), Counted(AllStarCollect));
  };
  give({7, 9, Normal}, 60);
  give({8, 1, Normal}, 300);
  EXPECT_EQ(isCounted(), std::pair(0, 0));
  give({7, 9, Normal}, 61);
  EXPECT_EQ(isCounted(), std::pair(1, 0));
  give({7, 9, Hard}, 188 - 63);
  EXPECT_EQ(isCounted(), std::pair(1, 0));
  give({7, 9, Hard}, 189 - 63);
  EXPECT_EQ(isCounted(), std::pair(1, 1));
}

TEST_F(StageDataTest, StepsBetweenStages) {
  struct {
    StageInfo from, to;
    int steps;
  } cases[] = {{{2, 1, Normal}, {2, 2, Normal}, 1},
               {{2, 2, Normal}, {2, 1, Normal}, 1},
               {{1, 1, Normal}, {3, 2, Normal}, 5},
               {{3, 2, Normal}, {1, 1, Normal}, 5},
               {{}, {2, 1, Normal}, 3}};  // before the first win
  for (auto& [from, to, steps] : cases) EXPECT_EQ(StageData::GetNormalStageCount(from, to), steps);
}

TEST_F(StageDataTest, TheGateAppearsOnceItsChapterIsWon) {
  EXPECT_FALSE(Stages().CheckIsReadyToShowDoor(1));
  for (int stage : {1, 2}) Stages().SetStageState(1, stage, Normal, Finishing, false);
  EXPECT_TRUE(Stages().CheckIsReadyToShowDoor(1));
  EXPECT_FALSE(Stages().IsChapterFinished(1));
  EXPECT_FALSE(Stages().CheckIsReadyToUnlockNextChapter(1));  // not shown yet
  Stages().ChangeChapterStatus(1, ChapterStatus::ShowEnd);
  Stages().ChangeChapterStatus(8, ChapterStatus::ShowEnd);
  EXPECT_FALSE(Stages().CheckIsReadyToUnlockNextChapter(8));  // there is no gate
  Stages().CheckIsReadyToUnlockNextChapter();
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::ReadyToUnlock);
  EXPECT_EQ(Stages().GetChapterStatus(2), ChapterStatus::Default);
}

TEST_F(StageDataTest, AChangeOfDifficultySendsOneEvent) {
  int told = 0;
  Subscription listener = OnStageTypeChange.Add([&] { told++; });
  for (StageType type : {Normal, Middle, Middle}) Stages().ChangeStageType(type);
  EXPECT_EQ(told, 1);
}

TEST_F(StageDataTest, ResultsOfTheOtherModesAreCountedApart) {
  Stages().UpdateSecretStageLoseCount(2, 3);
  EXPECT_FALSE(Stages().IsFinishSecretStage(2, 3));
  Stages().UpdateSecretStageFinishCount(2, 3);
  EXPECT_TRUE(Stages().IsFinishSecretStage(2, 3));
  EXPECT_FALSE(Stages().IsFinishSecretStage(3, 2));
  Stages().ActivityFail(Activity_JumpJoy);
  EXPECT_FALSE(Stages().IsFinishActivity(Activity_JumpJoy));
  Stages().ActivityWin(Activity_JumpJoy);
  EXPECT_TRUE(Stages().IsFinishActivity(Activity_JumpJoy));
}

TEST_F(StageDataTest, StarsOutliveStagesAndTasksThatTheTablesLost) {
  GameSaveStore::SetJsonRoot(R"({"stage": {
    "CurrentStageInfo": {"ChapterNo": 9, "StageNo": 1, "StageType": 1},
    "stageStatusDict": {"901001": {"f": 2, "s": 5, "st": [{"id": 1, "f": true}]},
                        "101001": {"f": 3, "s": 5, "st": [{"id": 1, "f": true}, {"id": 70, "f": true, "c": true}]}}}})");
  EXPECT_EQ(Stages().GetCurrentStageState(), Finished);
  EXPECT_EQ(Stages().CurrentStageInfo, (StageInfo{1, 1, Normal}));
  EXPECT_EQ(Stages().GetTotalStageStarCount(), 3);
  std::vector<int> ids;
  for (const GameTaskStatus& task : Stages().GetStageStatus({1, 1, Normal})->StageTask) ids.push_back(task.taskId);
  EXPECT_THAT(ids, testing::ElementsAre(1, 2, 3));
  Stages().StageWin(1, 1, Normal);
  EXPECT_EQ(Stars({1, 1, Normal}), "**-");
  EXPECT_EQ(Stages().GetFinishCount(9, 1, Normal), 2);
}
