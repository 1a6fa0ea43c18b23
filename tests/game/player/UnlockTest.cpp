// Unlocked features, and the tutorial.
#include "game/common/GameEvents.h"
#include "game/config/Growth.h"
#include "game/config/Stage.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"

using enum StageType;
using Lock = FeatureLockType;
using Phase = FeatureLockPhaseType;
using testing::ElementsAre;

namespace {
const char* const Stage11 = R"({"chapterNo": 1, "stageType": 1, "stageNo": 1})";

struct UnlockTest : SaveFixture {
  UnlockTest() {
    tables.Set(Tables::TbStageData, std::vector<Config::StageData>{{.Chapter = 1, .Id = 1, .StageType = Normal}});
  }
  void GiveLocks(const std::vector<Config::UnlockConfig>& rows) { tables.Set(Tables::TbUnlockConfig, rows); }
  void GiveSteps(const std::vector<Config::GameTutorial>& rows) { tables.Set(Tables::TbGameTutorial, rows); }
  static GameUnlockData& Unlocks() { return Profile().unlockData; }
  static GameTutorialData& Tutorial() { return Profile().tutorialData; }
  static void WinStage11() { Profile().stageData.StageWin(1, 1, Normal); }
};
}  // namespace

TEST_F(UnlockTest, AFeatureIsSeenThenUsed) {
  GiveLocks({{"petSeen", "pet", Phase::Visibility, {Lock::EnterStage, Stage11}},
             {"petUsed", "pet", Phase::Usability, {Lock::StageUnlock, Stage11}, true},
             {"wrong", "broken", Phase::Usability, {Lock::StageUnlock, "chapter 1"}},
             {"card", "card", Phase::Usability, {Lock::VipFeature, R"({"VipFeatureKey": "fast"})"}}});
  EXPECT_EQ(Unlocks().GetFeatureState("noRow"), FeatureState::Available);
  EXPECT_EQ(Unlocks().GetFeatureState("broken"), FeatureState::VisibleLocked);
  EXPECT_EQ(Unlocks().GetFeatureState("pet"), FeatureState::Hidden);
  Unlocks().CheckUnlockByEnterStage({1, 1, Middle});
  EXPECT_EQ(Unlocks().GetFeatureState("pet"), FeatureState::Hidden);
  Unlocks().CheckUnlockByEnterStage({1, 1, Normal});
  EXPECT_EQ(Unlocks().GetFeatureState("pet"), FeatureState::VisibleLocked);
  WinStage11();
  EXPECT_EQ(Unlocks().GetFeatureState("pet"), FeatureState::Available);

  EXPECT_TRUE(Unlocks().IsNewFeature("pet"));
  Unlocks().SetFeatureOld("pet");
  EXPECT_FALSE(Unlocks().IsNewFeature("pet"));
  EXPECT_THAT(*Unlocks().GetAndClearFeaturesForPopup(), ElementsAre("pet"));
  EXPECT_FALSE(Unlocks().GetAndClearFeaturesForPopup());
  Unlocks()._featuresToShowUnlockPopup = {"thatTheTablesLost", "broken"};  // that one opens quietly
  EXPECT_FALSE(Unlocks().GetAndClearFeaturesForPopup());

  EXPECT_FALSE(Unlocks().IsUseUnlock("card"));
  Profile().playerFeatureData.ActiveFeatures["fast"] = "monthly";
  EXPECT_TRUE(Unlocks().IsUseUnlock("card"));
  Profile().playerFeatureData.ActiveFeatures.clear();
  EXPECT_FALSE(Unlocks().IsUseUnlock("card")) << "it ends with the card";
}

TEST_F(UnlockTest, CountsTheStagesUntilAFeatureOpens) {
  const std::vector<Config::StageData> stages{{.Chapter = 1, .Id = 1, .StageType = Normal},
                                              {.Chapter = 1, .Id = 2, .StageType = Normal}};
  tables.Set(Tables::TbStageData, stages);
  GiveLocks(
      {{"seen", "pet", Phase::Visibility, {Lock::StageUnlock, Stage11}},
       {"used", "pet", Phase::Usability, {Lock::StageUnlock, R"({"chapterNo": 1, "stageType": 1, "stageNo": 2})"}}});
  EXPECT_EQ(Unlocks().GetLeftStageCountForUnlock("pet"), std::pair(0, 0)) << "hidden";
  WinStage11();
  EXPECT_EQ(Unlocks().GetLeftStageCountForUnlock("pet"), std::pair(1, 2));
}

TEST_F(UnlockTest, AFeatureWithoutALockIsNewAfterItsFirstCheck) {
  GiveLocks({{"open", "shop", Phase::Usability, {Lock::DefaultUnlock, ""}, true}});
  EXPECT_FALSE(Unlocks().IsNewFeature("shop"));
  for (int i = 0; i < 2; i++) EXPECT_TRUE(Unlocks().IsUseUnlock("shop"));
  EXPECT_THAT(Unlocks().newFeatureList, ElementsAre("shop"));
  EXPECT_THAT(Unlocks().unlockedPhaseIDs, ElementsAre("open"));
}

TEST_F(UnlockTest, AGateOpensAtTheStartWhenAnUpdateAsksForFewerStars) {
  GiveLocks({{"gate", "gate", Phase::Usability, {Lock::StarUnlock, R"({"star": 0})"}}});
  EXPECT_TRUE(Unlocks().IsUseUnlock("gate"));
}

TEST_F(UnlockTest, WhatAnOlderGameHasOpenedStaysOpenWithWhatTasksNeed) {
  GiveLocks({{"taskSystem", "taskSystem", Phase::Usability, {Lock::StageUnlock, Stage11}},
             {"remakeSystem", "remakeSystem", Phase::Usability, {Lock::StageUnlock, Stage11}}});
  for (const bool hasTasks : {false, true}) {
    if (hasTasks) Unlocks().unlockedPhaseIDs = {"taskSystem"};
    Unlocks().SaveData();
    Save();
    Quit();
    Start();
    EXPECT_EQ(Unlocks().IsUseUnlock("taskSystem"), hasTasks);
    EXPECT_EQ(Unlocks().IsUseUnlock("remakeSystem"), hasTasks);
  }
}

TEST_F(UnlockTest, TutorialStepsFollowOneAnother) {
  GiveSteps({{.BigStep = "afterWin", .StartStageCondition = Stage11, .SmallStep = {"a"}},
             {.BigStep = "hint", .GuideType = GuideType::Condition, .SmallStep = {"a"}},
             {.BigStep = "empty"},
             {.BigStep = "first", .SmallStep = {"a", "b"}, .HintText = {"#", "text"}, .HintPos = {{1, 1}, {2, 3}}}});
  int told = 0;
  Subscription listener = OnTutorialStateChange.Add([&] { told++; });
  EXPECT_FALSE(Tutorial().FinishSmallStep("first", "b"));
  EXPECT_FALSE(Tutorial().FinishSmallStep("afterWin", "a"));
  EXPECT_TRUE(Tutorial().FinishSmallStep("first", "a"));
  EXPECT_TRUE(Tutorial().IsRunningTutorial("first", "b"));
  WinStage11();
  EXPECT_FALSE(Tutorial().IsMainTutorialRunning("afterWin"));
  EXPECT_TRUE(Tutorial().FinishSmallStep("first", "b"));
  EXPECT_EQ(told, 2);
  RunFrames(4);
  EXPECT_TRUE(Tutorial().IsRunningTutorial("afterWin", "a"));
  EXPECT_EQ(GameTutorialData::GetTutorialTipText("first", "a"), std::pair(std::string(), Vec2()));
  EXPECT_EQ(GameTutorialData::GetTutorialTipText("first", "b"), std::pair(std::string("text"), Vec2{2, 3}));
}

TEST_F(UnlockTest, AnUnsavedTutorialStepIsRepeated) {
  GiveSteps({{.BigStep = "one", .SmallStep = {"a"}}, {.BigStep = "two", .SmallStep = {"a", "b"}}});
  auto playDays = [] { return Profile().baseData.playDayCount; };
  auto play = [](int days) {
    Profile().baseData.playDayCount = days;
    Profile().baseData.SaveData();
    RunFrames(300);
  };
  play(7);
  Kill();
  Start();
  EXPECT_EQ(playDays(), 7) << "a waiting step does not block saving";
  Tutorial().FinishSmallStep("one", "a");
  Tutorial().StartTutorialCheck();  // the hub asks too, before the first step is saved
  EXPECT_TRUE(Tutorial().IsRunningTutorial("two", "a"));
  for (int i = 0; i < 10; i++) {
    RunFrames();
    Worker::Finish();
  }
  Tutorial().FinishSmallStep("two", "a");
  play(50);
  Kill();

  Start();
  EXPECT_TRUE(Tutorial().IsRunningTutorial("two", "a"));
  EXPECT_EQ(playDays(), 7);
  Tutorial().FinishSmallStep("two", "a");
  Tutorial().StartTutorialCheck();
  play(51);
  Kill();
  Start();
  EXPECT_EQ(playDays(), 51) << "a finished step does not block saving either";
}

// The real tables, played as far as they go: every stage won in every difficulty, and no "No..." task failed.
TEST_F(UnlockTest, WinningEveryStageUnlocksAllThatNeedsStagesOrStars) {
  ConfigSystem::Open(TableFolder);
  StageData& stages = Profile().stageData;
  std::vector<std::string> left;
  for (StageType type : {Normal, Middle, Hard})
    for (StageInfo stage{1, 1, Normal}; stage != StageInfo(); stage = StageData::GetNextNormalStageInfo(stage)) {
      auto [chapter, number, normal] = stage;
      // What the hub does with a new stage point and a gate.
      if (stages.GetStageState(stage) == StageState::Unlocking)
        stages.SetStageState(chapter, number, normal, StageState::Unlocked, true);
      if (stages.CheckIsReadyToShowDoor(chapter) && stages.GetChapterStatus(chapter) == ChapterStatus::Default)
        stages.ChangeChapterStatus(chapter, ChapterStatus::ShowEnd);
      EXPECT_EQ(stages.GetStageState(chapter, number, type), StageState::Unlocked) << stage.ToString();
      Profile().progressData.BeginTempCollect();
      stages.StageWin(chapter, number, type);
      Profile().progressData.EndTempCollect();
    }
  for (const Config::UnlockConfig& row : Tables::TbUnlockConfig.DataList())
    if (!Unlocks().IsUseUnlock(row.FeatureKey)) left.push_back(row.PhaseID);
  EXPECT_THAT(left, ElementsAre("chapter_8", "talentGrid_2", "talentGrid_3", "talentGrid_4", "talentGrid_5",
                                "talentGrid_6", "talentGrid_7", "nest_4", "nest_5"));
}
