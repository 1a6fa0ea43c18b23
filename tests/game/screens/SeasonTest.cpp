#include "ScreenFixture.h"
#include "base/Format.h"
#include "base/Random.h"
#include "game/common/CloudBackend.h"
#include "game/config/Activity.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"

namespace {
constexpr int Token = 1000003, Marble = 1000031, Moon = 1000032;
const std::string Game = "UIActivityDetailPanel/tips/btnGrp/", Wheel = "UIEndlessLuckyWheel/",
                  Goods = "UIActivityExchangePanel/itemGrp/Scroll View/Viewport/m_itemContent/",
                  Gifts = "UIActivityGiftPanel/giftPackGrp/Scroll View/Viewport/m_itemContent/",
                  Lists = "UIActivityTaskPanel/PanelGrp/m_goGrp/";

// The evening games, and the windows of Sleepwalk's season.
struct SeasonTest : ScreenFixture {
  SeasonTest() { StartUp(); }
  ~SeasonTest() override { Cloud = {}; }
  template <class... A>
  static void Open(const char* window, A... arguments) {
    Windows::Show(window, arguments...);
    Seconds(0.6);
  }
  static bool Shows(const std::string& path) { return At(path).IsActiveInTree(); }
  static std::string Text(const std::string& path) { return At(path).Get<Label>()->Text(); }
  static int Have(int item) { return Wallet().GetRes(item); }
  static void Give(int item, int count) { Profile().bagData.GetRewards(std::vector<ItemReward>{{item, count}}); }
  static void ClickTwice(const std::string& path) {
    Button& button = *At(path).Get<Button>();
    button.Click();
    button.Click();
  }
  static inline bool isOnline = true;
  static void GiveCloud() {
    Cloud.IsEnabled = [] { return true; };
    Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> { co_return std::nullopt; };
    Cloud.IsHealthy = []() -> Task<bool> {
      co_await DelayReal(0.2);
      co_return isOnline;
    };
  }
};
}  // namespace

TEST_F(SeasonTest, AnInvitationStartsOneOfTheGamesStages) {
  constexpr ResType Invitation = ResType::ActivityTicket_NoEscape;
  std::vector<StageInfo> entered;
  IMainMapLogicEvent::GotoActivityBattle.Add(&GameData::Instance(),
                                             [&](const StageInfo& stage) { entered.push_back(stage); });
  Open("UIActivityDetailPanel", StageType::Activity_NoEscape);
  EXPECT_FALSE(Shows(Game + "m_btnSweep"));
  ClickTwice(Game + "m_btnChallenge");
  ASSERT_EQ(entered.size(), 1);
  EXPECT_TRUE(Tables::TbActivityStageDetail.Get(StageType::Activity_NoEscape, entered[0].StageNo));
  EXPECT_EQ(entered[0].ChapterNo, 99);
  EXPECT_EQ(Wallet().GetRes(Invitation), 0);
}

TEST_F(SeasonTest, ASweepAfterAWinCostsBothTicketsOnce) {
  Stages().ActivityWin(StageType::Activity_JumpJoy);
  Open("UIActivityDetailPanel", StageType::Activity_JumpJoy);
  const Config::RewardBean& reward = Tables::TbActivityBaseInfo.Get(StageType::Activity_JumpJoy).RewardList.at(0);
  const int before = Have(reward.ItemId), brooms = Wallet().GetRes(ResType::SweepTicket);
  ClickTwice(Game + "m_btnSweep");
  EXPECT_EQ(Have(reward.ItemId), before + reward.Count);
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), brooms - 1);
  EXPECT_EQ(Wallet().GetRes(ResType::ActivityTicket_JumpJoy), 0);
}

TEST_F(SeasonTest, TheWheelIsPaidOnceAndStopsAtTheDrawnReward) {
  Util::InitRandom(1);  // draws a resource: rare equipment shows no number
  GiveCloud();
  Give(Marble, 250);
  Open("UIEndlessLuckyWheel");
  isOnline = false;
  Tap(Wheel + "functionGrp/m_itemLuckyDrawOnce/m_btnDraw");
  Seconds(1);
  EXPECT_EQ(Have(Marble), 250);
  Windows::Close("UIConfirmDialog");

  isOnline = true;
  ClickTwice(Wheel + "functionGrp/m_itemLuckyDrawOnce/m_btnDraw");
  Seconds(1);
  EXPECT_EQ(Have(Marble), 150);
  EXPECT_EQ(Count(TaskConditionType::WheelTimes), 1);
  EXPECT_FALSE(At(Wheel + "m_goCloseGrp/m_btnClose").Get<Button>()->interactable);
  for (int frame = 0; frame < 180; frame++) {  // an impatient player taps on until the reward is shown
    Pointer::Tap(At(Wheel + "functionGrp/m_itemLuckyDrawOnce/m_btnDraw"));
    RunFrames();
  }
  EXPECT_EQ(Have(Marble), 150);
  EXPECT_TRUE(At(Wheel + "m_goCloseGrp/m_btnClose").Get<Button>()->interactable);

  const std::string won =
      Text("UICollectRewards/bg/ItemScrollView/Viewport/m_itemContent/1/m_btnTireBg/m_goNotEmpty/m_tmpResNumber");
  const float turned = At(Wheel + "turntableGrp/m_goWheel").Rotation().Euler().z;
  const long slot = std::lround((360 - turned) / 30) % 12;
  const std::string number = FormatText(Wheel + "turntableGrp/m_goWheel/m_itemWheelItem{0}/m_tmpResNumber", slot + 1);
  EXPECT_EQ(Text(number), won);
  EXPECT_NEAR(std::abs(At(number).WorldRotation().w), 1, 1e-3f);  // upright, wherever the wheel stops

  const Vec2 finger = RectTransform::Of(At(Wheel + "functionGrp/m_itemLuckyDrawOnce/m_btnDraw")).ScreenRect().Center();
  for (int tap = 1; tap <= 2; tap++) {  // the first surplus one closes the reward
    Pointer::Down(0, finger);
    Pointer::Up(0, finger);
    Seconds(0.5);
  }
  EXPECT_FALSE(IsOpen("UICollectRewards"));
  EXPECT_EQ(Have(Marble), 150);

  Give(Marble, 100);
  Tap(Wheel + "functionGrp/m_itemLuckyDrawOnce/m_btnDraw");
  Seconds(1);
  Windows::Close("UIEndlessLuckyWheel");  // as at the end of the season
  Seconds(1);
  EXPECT_TRUE(IsOpen("UICollectRewards"));
}

// In the last days of a season its stamps can be won no more, but what was earned is given.
TEST_F(SeasonTest, FinishedTasksGiveTheirStampsOnceAndUntilTheEnd) {
  Activities().SetActivityTaskMaxProgress("endless", TaskConditionType::EndlessStageClear, 12);
  SetTime(2026, 8, 23);
  ASSERT_EQ(Activities().GetCurrentActivityStateFast("endless"), ActivityState::ClaimOnly);
  Open("UIActivityTaskPanel", "endless");
  Tap("UIActivityTaskPanel/PanelGrp/m_groupTaskToggle/m_itemTaskTypeSeason/m_toggleTaskType");
  EXPECT_FALSE(Shows(Lists + "m_goDaily"));
  ClickTwice(Lists + "m_goSeason/Viewport/m_itemContentSeason/1/m_btnGet");
  EXPECT_EQ(Have(Moon), 20 + 30);  // for floors 5 and 10
}

TEST_F(SeasonTest, GoodsCanBeExchangedUntilTheirLimit) {
  Give(Moon, 1000);
  Activities().SetExchangeCount("endless", 4, 4);
  Open("UIActivityExchangePanel", "endless");
  EXPECT_TRUE(Shows(Goods + "1/m_goLock"));  // needs more progress
  EXPECT_FALSE(Shows(Goods + "5/m_goLock"));
  Tap(Goods + "5/m_btnBgUp");
  Seconds(0.5);
  Tap("UIConfirmDialogExchange/center/m_btnOk");
  EXPECT_EQ(Have(Moon), 940);
  EXPECT_TRUE(Shows(Goods + "5/m_goLock"));
  EXPECT_EQ(Text(Goods + "5/m_btnBgUp/m_goLimit/m_tmpLimitNumber"), "5/5");
}

TEST_F(SeasonTest, AGiftCountsAndTheWindowGoesWithItsSeason) {
  Wallet().AddRes(ResType::AdTicket, 1);
  Open("UIActivityGiftPanel", "endless");
  const int before = Have(Marble);
  ClickTwice(Gifts + "1/m_itemRewardVideo");
  EXPECT_EQ(Have(Marble), before + 50);
  EXPECT_EQ(Text(Gifts + "1/m_goLimit/m_tmpLimitCount"), "1/5");
  SetTime(2026, 8, 25);  // the next season began when this one ended
  Seconds(2);
  EXPECT_TRUE(Activities().IsActivityEnable("endless"));
  EXPECT_FALSE(IsOpen("UIActivityGiftPanel"));
}

// A season that ends while its window is open must not mix its stamps with those of the next one.
TEST_F(SeasonTest, LeftoverStampsBecomeTokensAlsoUnderAnOpenWindow) {
  constexpr int Stamp = 1000033;
  Give(Stamp, 100);
  const int tokens = Have(Token);
  Open("UIEndlessTowerPanel");
  SetTime(2026, 8, 25);
  Seconds(2);
  EXPECT_EQ(Have(Stamp), 0);
  EXPECT_EQ(Have(Token), tokens + 30);
}
