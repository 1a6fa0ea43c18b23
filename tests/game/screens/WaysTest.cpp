#include "ScreenFixture.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/CloudBackend.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/SecretRealm.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/StageData.h"
#include "game/screens/stages/PaidRun.h"

namespace {
constexpr int Screw = 1000001, Marble = 1000031, Stamp = 1000033;
const std::string Stairs = "UIEndlessTowerPanel/root/", Dreams = "UIEndlessLevelChoosePanel/",
                  Chests = Dreams + "showbg02/m_goTaskBox/m_itemEndlessStageTask",
                  List = Dreams + "m_goLevel/Viewport/m_itemLevelContent/", Bed = "UISecretLevelChoose/",
                  Pages = Bed + "middle/m_goPageScroll/Viewport/m_itemContent/";

// The windows of the stairs, of Sleepwalk, and of what lies under the bed.
struct WaysTest : ScreenFixture {
  WaysTest() {
    StartUp();
    Localization::SetLanguage(Language::English);
  }
  ~WaysTest() override { Cloud = {}; }
  static bool Shows(const std::string& path) { return At(path).IsActiveInTree(); }
  static std::string Text(const std::string& path) { return At(path).Get<Label>()->Text(); }
  static int Have(int item) { return Wallet().GetRes(item); }
};
}  // namespace

TEST_F(WaysTest, ASweepIsPaidOnceAndOnlyWhenItBringsSomething) {
  const RunPrices price{{ResType::SweepTicket}, {ResType::TowerTicket}};
  const int screws = Have(Screw);
  int counted = 0;
  static bool isOnline;
  auto play = [] { return BattleControl::Loot{.resources = {{Screw, 5}}}; };
  auto broken = []() -> BattleControl::Loot { throw KeyNotFound("no such run"); };
  auto count = [&] { counted++; };
  Cloud.IsEnabled = [] { return true; };
  Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> { co_return std::nullopt; };
  Cloud.IsHealthy = []() -> Task<bool> {
    co_await DelayReal(0.2);
    co_return isOnline;
  };

  isOnline = false;
  Sweep(price, play, count);
  Seconds(1);
  isOnline = true;
  Sweep(price, broken, count);
  Seconds(1);
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 2);
  EXPECT_EQ(counted, 0);

  Sweep(price, play, count);
  Sweep(price, play, count);  // a second tap
  Seconds(1);
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 1);
  EXPECT_EQ(Wallet().GetRes(ResType::TowerTicket), 1);
  EXPECT_EQ(Have(Screw), screws + 5);
  EXPECT_EQ(counted, 1);
  EXPECT_FALSE(IsOpen("UIWaiting"));

  Sweep(price, play, count);
  Wallet().UseRes(ResType::TowerTicket, 1);  // spent elsewhere while the cloud is asked
  Seconds(1);
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 1);
  EXPECT_EQ(counted, 1);
}

TEST_F(WaysTest, BattlesWithoutASceneAreRecognised) {
  EXPECT_FALSE(HasScene("Stage_Nowhere"));
  EXPECT_FALSE(HasGround(StageRow({7, 9, StageType::Bonus})));
  EXPECT_TRUE(HasGround(StageRow({7, 0, StageType::Bonus})));
}

TEST_F(WaysTest, AllStarsUnlockEveryFeaturedItemOfAChapter) {
  for (int chapter = 1; chapter <= 7; chapter++)
    EXPECT_EQ(Tables::TbSecretStageStar.Get(chapter, 27)->UpItems, Tables::TbSecretStageInfo.Get(chapter).UpItems);
}

TEST_F(WaysTest, TheStairsRewardReachedStepsOnce) {
  Show("UIEndlessTowerPanel");
  EXPECT_FALSE(Shows(Stairs + "bg/mask/m_goTowerGrp/m_itemEndlessTowerItem1"));
  EXPECT_FALSE(Shows(Stairs + "bg/btnSweep/m_btnSweep"));
  Windows::Close("UIEndlessTowerPanel");

  Stages().FinishTowerLevel(10, 600, false);
  const int stamps = Have(Stamp);
  for (int i = 0; i < 2; i++) {
    Show("UIEndlessTowerPanel");
    EXPECT_EQ(Have(Stamp), stamps + 6 + 7);  // of steps 5 and 10
    Windows::Close("UIEndlessTowerPanel");
  }
  Windows::Close("UICollectRewards");
  Show("UIEndlessTowerPanel");
  Tap(Stairs + "bg/btnSweep/m_btnSweep");
  EXPECT_EQ(Wallet().GetRes(ResType::TowerTicket), 1);
  EXPECT_EQ(Count(TaskConditionType::TowerStageClean), 1);
}

TEST_F(WaysTest, NoRunStartsWhileRanksAreCounted) {
  struct {
    int64_t left;  // seconds
    const char* text;
  } cases[] = {{30, "1 min"}, {2 * 3600 + 5 * 60 + 30, "2 h 5 min"}, {-1, "Any moment now"}};
  for (auto& [left, text] : cases) {
    for (const char* mode : {"tower", "endless"})
      Leaderboards().CurrentLeaderboards[mode] = {.mode = mode,
                                                  .seasonId = 1,
                                                  .state = LeaderboardSeasonState::Settling,
                                                  .serverState = "settling",
                                                  .settlementEndUtc = ActivityData::GetServerNowUtcSec() + left};
    Show("UIEndlessTowerPanel");
    EXPECT_EQ(Text(Stairs + "btnGoBattleGrp/m_btnToBeOpened/bg/m_tmpTimeLeft"), text);
    EXPECT_FALSE(Shows(Stairs + "btnGoBattleGrp/m_btnGoBattle"));
    Windows::Close("UIEndlessTowerPanel");
    Show("UIEndlessLevelChoosePanel");
    EXPECT_EQ(Text(Dreams + "baseGrp/m_btnToBeOpened/bg/m_tmpNextOpenTime"), text);
    EXPECT_FALSE(Shows(Dreams + "baseGrp/m_btnStartLevel"));
    Windows::Close("UIEndlessLevelChoosePanel");
  }
}

// Also in the last days of a season, when its resources drop no more.
TEST_F(WaysTest, ChestsOfADreamOpenOnceAndGiveTheirMarbles) {
  SetTime(2026, 8, 23);
  Stages().FinishEndlessStage(1, true, 210, 1, 0, false);  // as fast as the second chest asks for
  Show("UIEndlessLevelChoosePanel");
  EXPECT_EQ(Text(Dreams + "showbg02/figure/m_tmpStageAffixTitle"), "Dream 2");
  EXPECT_FALSE(Shows(List + "2/m_btnStageLock"));
  EXPECT_TRUE(Shows(List + "3/m_btnStageLock"));
  Tap(List + "1/bgGrp/m_btnChoose");
  Show("UITipPanelRoot");
  Tap(Chests + "1/m_goLock/m_btnLocked");
  EXPECT_TRUE(
      Shows("UITipPanelRoot/UIWidgetRewardsTip/TipsRoot/m_rectBg/root/ItemScrollView/Viewport/m_itemContent/1"));
  const int marbles = Have(Marble);
  for (const char* chest : {"2", "3"}) {
    Button& get = *At(Chests + chest + "/m_goGet/m_btnGet").Get<Button>();
    get.Click();
    get.Click();
  }
  EXPECT_EQ(Have(Marble), marbles + 30 + 20);
  EXPECT_TRUE(Shows(List + "1/m_goRedDot"));  // the first clear is still waiting
  At(List + "1/m_goBoxGrp/m_goGet/m_btnGet").Get<Button>()->Click();
  EXPECT_FALSE(Shows(List + "1/m_goRedDot"));

  EXPECT_TRUE(Shows("UITipPanelRoot/UIWidgetRewardsTip"));  // no touch since then
  Windows::Close("UIEndlessLevelChoosePanel");
  RunFrames(2);
  EXPECT_FALSE(Shows("UITipPanelRoot/UIWidgetRewardsTip"));
}

TEST_F(WaysTest, UnderTheBedOnlyReachedChaptersAndDifficultiesAreOpen) {
  Show("UISecretLevelChoose");
  EXPECT_FALSE(Shows(Bed + "middle/m_btnLeftArrow"));
  EXPECT_FALSE(Shows(Bed + "btnGrp/btnEnterGrp/difficultyChoose/m_btnDifficultyMinus"));
  EXPECT_EQ(Text(Pages + "1/m_imgBg/m_goNormal/m_textDropProb"), "0 %");
  Tap(Pages + "1/m_itemUpEquipContent/kind1/m_btnTireBg");
  EXPECT_EQ(Toast(), "A few more stars first.");
  Tap(Bed + "middle/m_btnRightArrow");
  EXPECT_EQ(Toast(), "First finish chapter 2.");
  Windows::Close("UISecretLevelChoose");

  for (int chapter = 1; chapter <= 2; chapter++)
    for (int stage = 1; stage <= 3; stage++)
      Stages().SetStageState(chapter, stage, StageType::Normal, StageState::Finished, false);
  Stages().CurrentSecretChapter = 2;
  Stages().UpdateSecretStageFinishCount(1, 1);
  Show("UISecretLevelChoose");
  EXPECT_FALSE(Shows(Bed + "btnSweep/m_btnSweep"));
  Tap(Bed + "middle/m_btnLeftArrow");
  Seconds(0.5);
  const int energy = EnergyData::GetCurrentEnergy();
  Tap(Bed + "btnSweep/m_btnSweep");
  EXPECT_EQ(EnergyData::GetCurrentEnergy(), energy - Tables::TbGameConfig->EnterSecretEnergy);
  EXPECT_EQ(Count(TaskConditionType::AllStageClear), 1);
  EXPECT_EQ(Count(TaskConditionType::MeleeAllStageClear) + Count(TaskConditionType::RangeAllStageClear), 1);
}

TEST_F(WaysTest, UnderTheBedNamesTheRanksThatAreFoundThere) {
  for (const int difficulty : {1, 3, 5, 8}) {
    std::set<int> ranks;
    for (int i = 0; i < 100; i++)
      for (const int id : SecretRealmSweepDropLogic::SweepDrop(1, difficulty, 0).equipment)
        ranks.insert(Tables::TbItemBaseInfo.Get(id).Rank);

    Profile().unlockData.unlockedPhaseIDs.push_back("secret" + std::to_string(difficulty));
    Show("UISecretLevelChoose");
    const char* text = ranks.size() == 1 ? "Finds of rank {0}" : "Finds of rank {0} to {1}";
    EXPECT_EQ(Text(Bed + "btnGrp/m_textRank"), FormatText(text, *ranks.begin(), *ranks.rbegin()));
    Windows::Close("UISecretLevelChoose");
  }
}
