#include <unistd.h>

#include <atomic>

#include "ScreenFixture.h"
#include "game/common/CloudBackend.h"
#include "game/config/Gacha.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/player/RewardVideoData.h"
#include "game/player/StageData.h"
#include "game/screens/store/UIGachaSystemPanel.h"

namespace {
const std::string Pool = "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/1/m_goDrawBtnGrp/",
                  FreeDraw = Pool + "m_itemSingleDrawFree/m_btnDraw", PaidDraw = Pool + "m_itemSingleDraw/m_btnDraw";

struct WishesTest : ScreenFixture {
  WishesTest() { StartUp(); }
  ~WishesTest() override { Cloud = {}; }
  static void CutNetwork() {
    Cloud.IsEnabled = [] { return true; };
    Cloud.IsHealthy = []() -> Task<bool> { co_return false; };
    Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> { co_return std::nullopt; };
  }
  static void CloseResult() {
    Windows::Close("UIGachaResultPanel");
    Seconds(2);
  }
};
}  // namespace

// The lesson ends only when the wish was made.
TEST_F(WishesTest, WithoutTheNetworkTheFreeWishAndItsLessonWait) {
  Stages().SetStageState(1, 2, StageType::Normal, StageState::Finished, true);
  Tutorial().TestFinishAll();
  std::erase(Tutorial().finishTutorialList, "gacha");
  Tutorial().StartTutorialCheck();
  Tutorial().FinishSmallStep("gacha", "openGachaUI");
  Show("UIGachaSystemPanel");
  CutNetwork();
  Tap(FreeDraw);
  Seconds(0.5);
  EXPECT_TRUE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Gacha().TotalDrawCount, 0);
  EXPECT_TRUE(Tutorial().IsRunningTutorial("gacha", "clickFreeDraw"));

  Windows::Close("UIConfirmDialog");
  Cloud = {};
  Seconds(0.5);
  Tap(FreeDraw);
  Seconds(0.5);
  EXPECT_EQ(Gacha().TotalDrawCount, 1);
  EXPECT_FALSE(Tutorial().IsMainTutorialRunning("gacha"));
}

TEST_F(WishesTest, QuickTapsPayForOneWish) {
  Gacha().GetGachaPoolTypeData("start").UseFreeDraw();
  Wallet().ClearRes(ResType::GotchaCoin);
  Wallet().AddRes(ResType::GotchaCoin, 250);
  Show("UIGachaSystemPanel");
  Tap(PaidDraw);
  for (int frame = 0; frame < 60; frame++) {
    Pointer::Tap(At(PaidDraw));
    RunFrames();
  }
  CloseResult();
  EXPECT_EQ(Gacha().TotalDrawCount, 1);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), 150);
}

// They could be lost until then. A full disk must not keep the player waiting.
TEST_F(WishesTest, FindsAreShownOnceTheFileIsWrittenOrCannotBe) {
  Show("UIGachaSystemPanel");
  Save();
  std::atomic<bool> isShown = false, wasShown = false;  // the write may run on another thread
  File::beforeStep = [&](File::WriteStep) {
    usleep(50000);
    wasShown = wasShown || isShown;
    return false;
  };
  Tap(FreeDraw);
  for (int frame = 0; frame < 30; frame++) {
    RunFrames();
    isShown = IsOpen("UIGachaResultPanel");
  }
  Worker::Finish();
  EXPECT_TRUE(isShown);
  EXPECT_FALSE(wasShown);
}

TEST_F(WishesTest, ASurplusTapOnAWishSalvagesNothing) {
  Gacha().GetGachaPoolTypeData("start").UseFreeDraw();
  Wallet().AddRes(ResType::GotchaCoin, 10000);
  for (const char* button : {"m_itemSingleDraw/m_btnDraw", "m_itemMultiDraw/m_btnDraw"}) {
    Show("UIGachaSystemPanel");
    const Vec2 at = RectTransform::Of(At(Pool + button)).ScreenRect().Center();
    for (int tap = 1; tap <= 2; tap++) {  // the second one falls on the finds
      Pointer::Down(0, at);
      Pointer::Up(0, at);
      Seconds(2);
    }
    EXPECT_TRUE(IsOpen("UIGachaResultPanel")) << button;
    EXPECT_FALSE(Gacha().IsAutoRecycle) << button;
    CloseResult();
  }
}

TEST_F(WishesTest, APoolPromisesOnlyWhatItsLastWishesCanKeep) {
  GachaPoolData& pool = Gacha().GetGachaPoolData("pool_gacha_start");
  for (const auto& [left, isPromised] : {std::pair{8, true}, {7, false}}) {  // the eighth wish is sure to be Legendary
    pool.drawCount = pool.GetGachaBaseInfo().MaxDrawLimit - left;
    Show("UIGachaSystemPanel");
    const std::string promise =
        "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/1/m_imgGuaranteeRule0";
    EXPECT_EQ(At(promise).IsActive(), isPromised) << left;
    Windows::Close("UIGachaSystemPanel");
    Seconds(0.5);
  }
}

// The ticket, or the video, is already spent, so the network is not checked.
TEST_F(WishesTest, AWishThatIsPaidForIsMadeWithoutTheNetwork) {
  Stages().SetStageState(1, 3, StageType::Normal, StageState::Finished, true);
  Gacha().GetGachaPoolTypeData("wish").UseFreeDraw();
  const int tickets = Wallet().GetRes(ResType::AdTicket);
  Show("UIGachaSystemPanel");
  CutNetwork();
  const std::string buttons = "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/3/m_goDrawBtnGrp/";
  At(buttons + "m_itemSingleDrawVideo/m_btnDraw").Get<Button>()->Click();
  Seconds(0.5);
  EXPECT_EQ(Wallet().GetRes(ResType::AdTicket), tickets - 1);
  EXPECT_EQ(Gacha().TotalDrawCount, 1);
}

TEST_F(WishesTest, AfterTheDaysVideosTheDrawForCoinsIsOffered) {
  Stages().SetStageState(1, 3, StageType::Normal, StageState::Finished, true);
  Gacha().GetGachaPoolTypeData("wish").UseFreeDraw();
  for (int i = 0; i < 2; i++) RewardVideos().UseRewardVideo("draw_wish");  // as old versions did, without a draw
  Show("UIGachaSystemPanel");
  const std::string buttons = "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/3/m_goDrawBtnGrp/";
  EXPECT_TRUE(At(buttons + "m_itemSingleDraw").IsActive());
}

TEST_F(WishesTest, PoolsOfOneTypeShareTheirFreeWish) {
  Stages().SetStageState(1, 3, StageType::Normal, StageState::Finished, true);
  Show("UIGachaSystemPanel");
  const std::string pools = "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/",
                    free = "/m_goDrawBtnGrp/m_itemSingleDrawFree";
  ASSERT_TRUE(At(pools + "3" + free).IsActive());
  At(pools + "2" + free + "/m_btnDraw").Get<Button>()->Click();
  Seconds(0.5);
  CloseResult();
  EXPECT_FALSE(At(pools + "2" + free).IsActive());
  EXPECT_FALSE(At(pools + "3" + free).IsActive());
}

TEST_F(WishesTest, PoolsThatAreFilledAgainShowEverythingOnce) {
  Show("UIGachaSystemPanel");
  auto& wishes = *Windows::Find<UIGachaSystemPanel>();
  Node& pools = At("UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent");
  const size_t count = pools.Children().size();
  wishes.LoadGachaExchange();
  for (Widget* widget : wishes.Widgets())
    if (auto* pool = dynamic_cast<UIWidgetGachaDraw*>(widget)) pool->InitGachaDrawPool(pool->PoolData().poolKey);
  Seconds(0.5);
  EXPECT_EQ(pools.Children().size(), count);
  for (const auto& pool : pools.Children())
    EXPECT_EQ(pool->Find("m_itemGachaPoolShow")->Children().size(), 1u) << pool->name;
}

TEST_F(WishesTest, APieceForFoilIsPaid) {
  const std::string pool = Gacha().GetEnableExchangePool().front();
  const Config::GachaExchangeBase& row = Tables::TbGachaExchangeBase.Get(pool);
  Wallet().AddRes(ResType::Mithril, row.ExchangePrice - Wallet().GetRes(ResType::Mithril));
  Windows::Show("UIExchangePanel", pool, row.ExchangeItem.front());
  Seconds(0.5);
  Tap("UIExchangePanel/center/m_btnOk");
  Seconds(0.5);
  EXPECT_EQ(Gacha().GetExchangeCount(pool, row.ExchangeItem.front()), 1);
  EXPECT_EQ(Wallet().GetRes(ResType::Mithril), 0);
}

// At the end of the row, the offer's "Exchange" appears where the finger has tapped a piece.
TEST_F(WishesTest, ADoubleTapOnAPieceSpendsNoFoil) {
  Stages().SetStageState(1, 3, StageType::Normal, StageState::Finished, true);
  Wallet().AddRes(ResType::Mithril, 1000);
  Show("UIGachaSystemPanel");
  At("UIGachaSystemPanel/item/m_goShopScroll").Get<ScrollView>()->SetNormalizedPosition({1, 0});
  Seconds(1);
  const std::string pieces = "UIGachaSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/5/m_itemExchangeRoot/";
  const Vec2 at = RectTransform::Of(At(pieces + "3/m_goFront/m_btnTireBg")).ScreenRect().Center();
  const int foil = Wallet().GetRes(ResType::Mithril);
  for (int tap = 1; tap <= 3; tap++) {
    Pointer::Down(0, at);
    Pointer::Up(0, at);
    Seconds(0.5);
    EXPECT_EQ(Wallet().GetRes(ResType::Mithril) < foil, tap == 3) << tap;
    if (tap == 2) Seconds(0.5);
  }
}

TEST_F(WishesTest, APoolWithAnEmptyPartStillShowsItsChances) {
  const Config::GachaPoolBase& pool = Tables::TbGachaPoolBase.Get("pool_gacha_start");
  const_cast<Config::GachaPoolDetail*>(pool.DrawPool_Ref[0])->ItemWeightList.clear();
  Windows::Show("UIGachaPoolShowPanel", pool.PoolKey);
  Seconds(0.5);
  EXPECT_EQ(At("UIGachaPoolShowPanel/Scroll View/Viewport/m_itemDrawPoolContent").Children().size(), 4);
}
