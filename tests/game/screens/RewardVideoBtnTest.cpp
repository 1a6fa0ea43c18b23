#include "ScreenFixture.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "game/config/ResType.h"
#include "game/screens/common/RewardVideoBtn.h"
#include "ui/Canvas.h"

namespace {
const std::string Prompt = "UIShowAdPanel/m_btnClose/";

struct RewardVideoBtnTest : ScreenFixture {
  int rewards = 0;
  RewardVideoBtnTest() { StartUp(), SetTickets(0); }

  static void SetTickets(int count) {
    Wallet().ClearRes(ResType::AdTicket);
    Wallet().AddRes(ResType::AdTicket, count);
  }
  RewardVideoBtn& Make(const char* key, float y = 0) {
    Node* node = Content::Spawn("RewardVideoButton", &Canvas::LayerNode(CanvasLayer::UI));
    RectTransform::Of(*node).SetAt({0, y});
    auto* button = node->Get<RewardVideoBtn>();
    button->InitByRewardKey(key);
    button->OnSuccess.Add(button, [this] { rewards++; });
    return *button;
  }
  void Click(RewardVideoBtn& button) {
    Tap(button.GetNode());
    Seconds(0.6);
  }
  static int UsesOf(const char* key) { return Profile().rewardVideoData.GetStatus(key).useCount; }
};

TEST_F(RewardVideoBtnTest, ATicketReplacesTheVideo) {
  SetTickets(1);
  RewardVideoBtn& button = Make("cardRefresh");
  EXPECT_TRUE(button.adTicketGo->IsActive());
  Click(button);
  EXPECT_EQ(rewards, 1);
  EXPECT_EQ(UsesOf("cardRefresh"), 1);
  EXPECT_EQ(Wallet().GetRes(ResType::AdTicket), 0);
  EXPECT_TRUE(button.rewardVideoGo->IsActive());
  Click(button);
  EXPECT_EQ(rewards, 1);
  EXPECT_TRUE(IsOpen("UIShowAdPanel"));
}

TEST_F(RewardVideoBtnTest, OtherButtonsAreBlockedOnceThePromptIsRequested) {
  RewardVideoBtn &button = Make("cardRefresh"), &other = Make("draw_wish", 300);
  EXPECT_TRUE(Pointer::CanTap(other.GetNode()));
  EXPECT_EQ(Pointer::Tap(button.GetNode()), "");
  EXPECT_FALSE(Pointer::CanTap(other.GetNode()));  // in the same frame
}

TEST_F(RewardVideoBtnTest, OnlyAVideoWatchedToTheEndIsRewarded) {
  RewardVideoBtn& button = Make("cardRefresh");
  Click(button);
  Tap(Prompt + "WatchAdvertisements");  // the box is no part of the backdrop that closes
  ASSERT_TRUE(IsOpen("UIShowAdPanel"));
  Tap(Prompt + "WatchAdvertisements/m_btnWatchVideo");
  Seconds(1);
  Tap("UIAdvertisement/area/m_btnClose");
  EXPECT_EQ(Toast(), Localization::GetString("rewardVideo.fail"));
  EXPECT_EQ(rewards, 0);
  EXPECT_TRUE(IsOpen("UIShowAdPanel"));

  Tap(Prompt + "WatchAdvertisements/m_btnWatchVideo");
  EXPECT_TRUE(Time.paused);
  Seconds(6);
  EXPECT_FALSE(Time.paused);
  EXPECT_EQ(rewards, 1);
  EXPECT_EQ(UsesOf("cardRefresh"), 1);
  EXPECT_FALSE(IsOpen("UIShowAdPanel"));
}

TEST_F(RewardVideoBtnTest, AWatchedVideoIsRewardedThoughItsButtonIsGone) {
  RewardVideoBtn& button = Make("draw_wish");
  int kept = 0;
  button.OnSuccess.Add(&Wallet(), [&] { kept++; });
  Click(button);
  Tap(Prompt + "WatchAdvertisements/m_btnWatchVideo");
  button.GetNode().Destroy();
  Seconds(6);
  EXPECT_EQ(kept, 1);
  EXPECT_EQ(rewards, 0);  // its owner was the button
  EXPECT_EQ(UsesOf("draw_wish"), 1);
}

TEST_F(RewardVideoBtnTest, BuyingTheAdRemovalReplacesVideos) {
  SetTickets(0);
  RewardVideoBtn& button = Make("cardRefresh");
  Time.paused = true;
  Click(button);
  Tap(Prompt + "m_itemRemoveAds/buy/m_btnPurchase");
  Tap("UIConfirmDialog/center/m_btnOk");
  Seconds(1);
  EXPECT_FALSE(IsOpen("UIShowAdPanel"));
  EXPECT_EQ(rewards, 0);
  Windows::CloseAll();
  SetTickets(3);
  EXPECT_TRUE(button.adRemoveGo->IsActive());
  Click(button);
  EXPECT_EQ(rewards, 1);
  EXPECT_EQ(Wallet().GetRes(ResType::AdTicket), 3);
}

TEST_F(RewardVideoBtnTest, TheDaysVideosEndAtMidnight) {
  SetTime(2026, 8, 1, 22, 54);
  SetTickets(5);
  RewardVideoBtn& button = Make("draw_wish");  // two a day
  Click(button);
  EXPECT_FALSE(button.IsCoolDown());
  Click(button);
  ASSERT_TRUE(button.IsCoolDown());
  EXPECT_TRUE(button.coolDownGo->IsActive());
  EXPECT_EQ(button.coolDownText->Text().substr(0, 5), "01:05");
  Click(button);
  EXPECT_EQ(Toast(), Localization::GetString("RewardTip.CoolDown"));
  EXPECT_EQ(rewards, 2);
  SetTime(2026, 8, 2, 0, 0);
  Seconds(1.1);
  EXPECT_FALSE(button.IsCoolDown());
  Click(button);  // before the profile checks the date, which it does every few seconds
  Seconds(61);
  EXPECT_EQ(UsesOf("draw_wish"), 1);
}

TEST_F(RewardVideoBtnTest, QuickRefusedAndUnboundTapsGiveNothing) {
  SetTickets(5);
  RewardVideoBtn &first = Make("cardRefresh"), &second = Make("hatch_egg", 200);
  Tap(first.GetNode());
  Tap(second.GetNode());  // too soon after the other one
  EXPECT_EQ(rewards, 1);
  Seconds(0.6);
  first.BeforeClick.push_back({&first, [] { return false; }});
  Click(first);
  EXPECT_EQ(rewards, 1);

  Errors errors;
  RewardVideoBtn& unknown = Make("nothing", -200);
  EXPECT_THAT(errors.lines, testing::ElementsAre("RewardKey nothing 配置错误.不存在"));
  Click(unknown);
  SetTickets(1);  // refreshes all
  EXPECT_EQ(rewards, 1);
}
}  // namespace
