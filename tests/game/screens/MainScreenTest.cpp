#include "ScreenFixture.h"
#include "game/common/IMainMapControl.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/StageInfo.h"
#include "game/common/Text.h"
#include "game/config/Gacha.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/config/Task.h"
#include "game/player/StageData.h"
#include "ui/Toggle.h"

namespace {
using enum StageType;

struct Hub : IMainMapControl {
  void OnEnter(ProcedureMachine&) override {}
  void OnLeave(bool) override {}
  void Clear() override { IsPlayAni = IsChooseLevelShow = false; }
};

struct MainScreenTest : ScreenFixture {
  Pooled<Hub> hub = RecyclePool::Take<Hub>();

  MainScreenTest() {
    IMainMapControl::Instance = hub.get();
    StartUp();
    Tutorial().TestFinishAll();
  }
  static StageData& Stages() { return Profile().stageData; }
  static GameUnlockData& Features() { return Profile().unlockData; }
  // The stage is won, and the island has shown it.
  static void Win(int chapter, int stage) {
    Stages().SetStageState(chapter, stage, Normal, StageState::Finished, false);
    Features().CheckUnlockByStage();
  }
  static std::string System(const std::string& name) { return "UIMainBase/Bottom/m_goBtnGroup/m_item" + name + "/"; }
  static std::string Difficulty(const std::string& name) {
    return "UIMainBase/topMiddle/m_groupDifficult/m_itemStageType" + name + "/m_toggleStageType";
  }
};

TEST_F(MainScreenTest, AShortMessageStaysUntilItIsRead) {
  for (const auto& [text, seconds] : {std::pair{"Not quite enough yet.", 1.3},
                                      {"Your progress cannot be saved. Is there free space left?", 2.8},
                                      {"进度存不进去，磁盘还有空位吗？", 2.2}}) {
    ShowQuickTipText(text);
    Seconds(0.25);
    EXPECT_EQ(At("UIQuickTips/Animation").Get<CanvasGroup>()->alpha, 1) << "long texts appear as fast: " << text;
    Seconds(seconds - 0.35);
    EXPECT_TRUE(IsOpen("UIQuickTips")) << text;
    Seconds(0.2);
    EXPECT_FALSE(IsOpen("UIQuickTips")) << text;
  }
}

TEST_F(MainScreenTest, ALockedButtonTellsItsConditionAndAnOpenOneShowsItsWindow) {
  Win(1, 1);
  Show("UIMainBase");
  Tap(System("PetSystem") + "m_btnFeature");
  EXPECT_EQ(Toast(), Features().GetLockString("petSystem"));
  EXPECT_NE(Toast(), "");

  EXPECT_TRUE(At(System("EquipSystem") + "m_goNew").IsActive());
  hub->IsChooseLevelShow = true;
  RunFrames(1);
  EXPECT_FALSE(At(System("EquipSystem") + "m_btnFeature").IsActiveInTree());
  hub->IsChooseLevelShow = false;
  RunFrames(1);
  Tap(System("EquipSystem") + "m_btnFeature");
  EXPECT_TRUE(IsOpen("UIEquipPackPanel"));
  EXPECT_FALSE(At(System("EquipSystem") + "m_goNew").IsActive());
  EXPECT_FALSE(Features().IsNewFeature("equipSystem"));
}

TEST_F(MainScreenTest, AButtonThatFailsLeavesTheOthers) {
  Win(1, 3);
  Tables::TbGachaPoolType.Unload();
  Tables::TbGachaPoolType.UseAddedRows();  // none
  Show("UIMainBase");
  Tap(System("TalentSystem") + "m_btnFeature");
  EXPECT_TRUE(IsOpen("UIUpgradeSystemPanel"));
  Tables::TbGachaPoolType.Unload();
}

TEST_F(MainScreenTest, SmallButtonsAreVisibleOnceTheirFeatureIsUnlocked) {
  const std::string task = "UIMainBase/topLeft/m_itemTask", secret = "UIMainBase/topLeft/m_itemSecret";
  Win(2, 1);
  Show("UIMainBase");
  EXPECT_FALSE(At(task).IsActive());
  EXPECT_FALSE(At(secret).IsActive());
  EXPECT_FALSE(At("UIMainBase/topRight/m_itemSideBar").IsActive());
  Windows::CloseAll();

  Win(2, 2);
  Features().SetFeatureOld("secretSystem");
  for (int energy : {159, 160}) {
    Wallet().ClearRes(ResType::Energy);
    Wallet().AddRes(ResType::Energy, energy);
    Show("UIMainBase");
    EXPECT_TRUE(At(task).IsActive());
    EXPECT_TRUE(At(secret).IsActive());
    EXPECT_EQ(At(secret + "/m_itemRedTask").IsActive(), energy == 160);
    Windows::CloseAll();
  }
}

TEST_F(MainScreenTest, TheIslandShowsTheDifficultyThatIsChosen) {
  Win(1, 3);
  Show("UIMainBase");
  EXPECT_TRUE(At(Difficulty("Normal")).Get<Toggle>()->IsOn());
  Pointer::Tap(At(Difficulty("Hard")));
  RunFrames(3);
  EXPECT_EQ(Stages().CurStageType, Normal);

  // Before a gate that asks for more stars, the way to get them is shown.
  OnChapterLockByStar.Send();
  Seconds(0.2);
  EXPECT_TRUE(IsOpen("UIGuideWindow"));
  Tap(Difficulty("Middle"));
  EXPECT_EQ(Stages().CurStageType, Middle);
  EXPECT_FALSE(At(Difficulty("Normal")).Get<Toggle>()->IsOn());
  EXPECT_FALSE(IsOpen("UIGuideWindow"));
}

TEST_F(MainScreenTest, TheShortcutRewardIsGivenOnce) {
  const Config::RewardBean& reward = Tables::TbGameConfig.Data().AddShortcutReward;
  int before = Wallet().GetRes(reward.ItemId);
  for (int visit = 0; visit < 2; visit++) {
    Show("UITiktokShortcut");
    Button& get = *At("UITiktokShortcut/m_btnGet").Get<Button>();
    EXPECT_EQ(get.GetNode().IsActive(), visit == 0);
    get.Click();
    get.Click();
    RunFrames(3);
    EXPECT_EQ(Wallet().GetRes(reward.ItemId), before + reward.Count);
    EXPECT_TRUE(At("UITiktokShortcut/m_btnGot").IsActive());
    Windows::CloseAll();
  }
}

// ---- The choice of a stage

struct StageChoiceTest : MainScreenTest {
  const std::string Tasks = "UILevelChoose/root/tips/bgroot/BGGroup/m_goNormal/m_itemStageTask";
  const std::string Battle = "UILevelChoose/root/btnGoBattleGrp/m_btnGoBattle";
  std::vector<StageInfo> battles;
  Subscription goes = IMainMapLogicEvent::GotoBattle.Add([this](StageInfo stage) { battles.push_back(stage); });

  template <class T>
  static void Choose(const T& stage) {
    Windows::Show("UILevelChoose", stage);
    Seconds(0.5);
  }
  // Which of the three faces of the row's chest is shown.
  std::string ChestOf(size_t row) {
    for (const char* face : {"m_btnChestLocked", "m_btnChestReady", "m_goChestOpened"})
      if (At(Tasks).Children()[row]->Find(std::string("Chest/") + face)->IsActive()) return face;
    return "";
  }
};

TEST_F(StageChoiceTest, AStageStartsTheGuideBattleUntilThatIsWon) {
  Choose(StageInfo{1, 1, Normal});
  hub->IsPlayAni = true;
  Tap(Battle);
  EXPECT_TRUE(battles.empty());
  hub->IsPlayAni = false;
  Tap(Battle);
  Win(1, 1);
  Tap(Battle);
  EXPECT_EQ(battles, (std::vector{StageInfo{1, 0, Normal}, {1, 1, Normal}}));
}

TEST_F(StageChoiceTest, AChestGivesOnce) {
  Win(1, 1);
  std::vector<GameTaskStatus>& tasks = Stages().GetStageStatus({1, 1, Normal})->StageTask;
  tasks[0].isFinished = tasks[0].isCollected = tasks[1].isFinished = true;
  Profile().tutorialData.TestFinishAll();
  Choose(StageInfo{1, 1, Normal});
  EXPECT_EQ(ChestOf(0) + ChestOf(1) + ChestOf(2), "m_goChestOpenedm_btnChestReadym_btnChestLocked");

  auto& chest = *At(Tasks).Children()[1]->Find("Chest/m_btnChestReady")->Get<Button>();
  const Config::RewardBean reward = Tables::TbStageTask.Get(tasks[1].taskId).Rewards.at(0);
  auto owned = [&] { return Wallet().GetRes(reward.ItemId); };
  int before = owned();
  chest.Click();
  chest.Click();
  EXPECT_EQ(owned(), before + reward.Count);
  EXPECT_EQ(ChestOf(1), "m_goChestOpened");
  Seconds(0.2);
  EXPECT_TRUE(IsOpen("UICollectRewards"));
}

TEST_F(StageChoiceTest, ATapOpensOnlyItsChest) {
  Win(1, 1);
  for (GameTaskStatus& task : Stages().GetStageStatus({1, 1, Normal})->StageTask) task.isFinished = true;
  Profile().tutorialData.TestFinishAll();
  Choose(StageInfo{1, 1, Normal});
  At(Tasks).Children()[2]->Find("Chest/m_btnChestReady")->Get<Button>()->Click();
  EXPECT_EQ(ChestOf(0) + ChestOf(1) + ChestOf(2), "m_btnChestReadym_btnChestReadym_goChestOpened");
}

TEST_F(StageChoiceTest, ItFollowsTheDifficultyAsFarAsTheStageIsOpen) {
  for (int stage : {1, 2, 3}) Win(1, stage);
  Stages().SetStageState(1, 1, Middle, StageState::Unlocked, false);
  Choose(StageInfo{1, 1, Normal});
  EXPECT_TRUE(hub->IsChooseLevelShow);
  Stages().ChangeStageType(Middle);
  ASSERT_TRUE(IsOpen("UILevelChoose"));
  EXPECT_EQ(At(Battle + "/root/m_imgBattleBg").Get<Image>()->color, Util::ColorUtil::GetColorByStageType(Middle));
  Tap(Battle);
  EXPECT_EQ(battles, (std::vector{StageInfo{1, 1, Middle}}));
  Stages().ChangeStageType(Hard);
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  EXPECT_FALSE(hub->IsChooseLevelShow);
}

TEST_F(StageChoiceTest, ABonusStageHasNoGoalsAndNoDifficulty) {
  Stages().SetStageState(1, 0, Bonus, StageState::Unlocked, false);
  Choose(StageInfo{1, 0, Bonus});
  EXPECT_FALSE(At(Tasks).IsActiveInTree());
  EXPECT_FALSE(At(Battle).IsActive());
  Stages().ChangeStageType(Middle);
  Tap("UILevelChoose/root/btnGoBattleBonusGrp/m_btnGoBattleBonus");
  EXPECT_EQ(battles, (std::vector{StageInfo{1, 0, Bonus}}));
}

TEST_F(StageChoiceTest, WithoutAStageItCloses) {
  Errors errors;
  Choose(7);
  Choose(StageInfo{9, 9, Normal});  // no such chapter
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  EXPECT_FALSE(hub->IsChooseLevelShow);
  EXPECT_EQ(errors.lines.size(), 2u);
}
}  // namespace
