#include "ScreenFixture.h"
#include "framework/Localization.h"
#include "game/config/Gacha.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/player/ActivityData.h"
#include "game/player/BattlePassData.h"
#include "game/screens/store/UIConfirmDialogExchange.h"
#include "game/screens/store/UISmallVipPanel.h"
#include "ui/ScrollView.h"

namespace {
const std::string Shelves = "UIShopSystemPanel/item/m_goShopScroll/Viewport/m_itemPoolContent/";
const std::string Deals = Shelves + "UIWidgetDailyDealGroup/m_goAllContent/";

struct ShopTest : ScreenFixture {
  ShopTest() { StartUp(); }
  static int Tokens() { return Wallet().GetRes(ResType::GotchaCoin); }
};

TEST_F(ShopTest, RemovingAdsRaisesDailyDealsByHalf) {
  Show("UIShopSystemPanel");
  At("UIShopSystemPanel/item/m_goShopScroll").Get<ScrollView>()->SetNormalizedPosition({0, 0});
  const std::string tag = Deals + "m_itemMultiDailyDealItem/m_goGiftTag";
  EXPECT_FALSE(At(tag).IsActive());
  Finish(PurchaseData::HandleReissueByProductId("s.remove_ads", 1, false));
  EXPECT_TRUE(At(tag).IsActive());
  const int before = Tokens();
  Tap(Deals + "m_itemMultiDailyDealItem/m_goRewardBtn");
  EXPECT_EQ(Tokens(), before + 15);
  Windows::Close("UICollectRewards");
  Seconds(1);
  Tap(Deals + "m_itemMultiDailyDealItem/m_btnRewardBtn");  // once a day
  EXPECT_EQ(Tokens(), before + 15);
}

TEST_F(ShopTest, TheMonthlyCardThatThePlayerLacksIsOffered) {
  const std::string cards = "UISmallVipPanel/m_goVipContent/";
  for (const auto& [product, place] :
       {std::pair{"card_cocoa", "m_itemNormalMonthly"}, {"card_library", "m_itemSuperMonthly"}}) {
    EXPECT_TRUE(CheckShowVip());
    Seconds(0.5);
    EXPECT_TRUE(At(cards + place).IsActive());
    Finish(PurchaseData::HandleReissueByProductId(product));
    Seconds(0.5);
  }
  EXPECT_FALSE(CheckShowVip());
  Seconds(0.5);
  EXPECT_FALSE(IsOpen("UISmallVipPanel"));
}

TEST_F(ShopTest, APassWhoseLevelsCostNothingStaysAtItsStart) {
  const int season = BattlePass().CurrentSeason;
  const_cast<Config::BattlePassInfo&>(Tables::TbBattlePassInfo.Get(season)).ExpPerLevel = 0;
  Show("UIBattlePassPanel");
  EXPECT_EQ(At("UIBattlePassPanel/show/m_goLevelExp/m_goCurLevel/m_textCurLevel").Get<Label>()->Text(), "0");
}

TEST_F(ShopTest, GiftsOfTheDayAreTakenOnceAndComeAgainAtMidnight) {
  Finish(PurchaseData::HandleReissueByProductId("card_cocoa", 1, false));
  Finish(PurchaseData::HandleReissueByProductId("opening_1", 1, false));
  Show("UIOpeningGiftPackPanel");
  const Node& second = At("UIOpeningGiftPackPanel/itemGrp/m_itemOpeningGiftItem2/m_goGet");
  EXPECT_FALSE(second.IsActive());
  Show("UIVipSystemPanel");
  const std::string cards = "UIVipSystemPanel/item/m_goShopScroll/Viewport/m_goPoolContent/";
  Node& get = At(cards + "m_itemDailyGift/bg/m_btnGet");
  const Node& got =
      At(cards + "m_itemMonthlyNormal/newlyAdded/m_goDailyItem/m_itemDailyItem1/m_btnTireBg/m_goNotEmpty/m_goGot");
  Tap(get);
  EXPECT_FALSE(get.IsActive());
  EXPECT_TRUE(got.IsActive());
  Calendar::Skip({TimeSpan::PerDay});
  Seconds(63);  // the date is checked every minute
  EXPECT_TRUE(get.IsActive());
  EXPECT_FALSE(got.IsActive());
  EXPECT_TRUE(second.IsActive());
}

TEST_F(ShopTest, TheWelcomeOfferEndsOnlyForPackagesNotBought) {
  Finish(PurchaseData::HandleReissueByProductId("opening_1", 1, false));
  Calendar::Skip({11 * TimeSpan::PerDay});
  Show("UIOpeningGiftPackPanel");
  const Label& left = *At("UIOpeningGiftPackPanel/m_tmpTimeLeft").Get<Label>();
  EXPECT_EQ(left.Text(), "");
  Tap("UIOpeningGiftPackPanel/m_goType/m_itemPackageType2/m_btnClick");
  EXPECT_EQ(left.Text(), Localization::GetString("已结束"));
}

TEST_F(ShopTest, TheWelcomeOfferOpensByItselfOnceADay) {
  for (const bool isNewDay : {true, false, true}) {
    if (isNewDay) Calendar::Skip({TimeSpan::PerDay});
    OpeningGifts().CheckPopOpeningGiftUI();
    Seconds(0.5);
    EXPECT_EQ(IsOpen("UIOpeningGiftPackPanel"), isNewDay);
    Windows::Close("UIOpeningGiftPackPanel");
    Seconds(0.5);
  }
}

TEST_F(ShopTest, TwoTapsExchangeOnce) {
  const int before = Tokens();
  Wallet().AddRes(ResType::Diamond, 100);
  UIConfirmDialogExchange::ShowConfirmDialogExchange(1);  // 20 for 60
  Seconds(0.5);
  auto* ok = At("UIConfirmDialogExchange/center/m_btnOk").Get<Button>();
  ok->Click();
  ok->Click();
  EXPECT_EQ(Wallet().GetRes(ResType::Diamond), 80);
  EXPECT_EQ(Tokens(), before + 60);
}

TEST_F(ShopTest, AnActivityCountsItsExchanges) {
  constexpr int Tokens30 = 5, Stamps40 = 40;
  const int before = Tokens(), stamp = Tables::TbActivityResExchange.Get("endless", Tokens30)->ExchangeFrom.ItemId;
  int answers = 0;
  for (const int stamps : {Stamps40 - 1, Stamps40}) {  // the first time it is too little
    Wallet().ClearRes(ResData::GetResType(stamp));
    Wallet().AddRes(ResData::GetResType(stamp), stamps);
    UIConfirmDialogExchange::ShowConfirmDialogActivityExchange("endless", Tokens30, "", "", [&] { answers++; });
    Seconds(0.5);
    Tap("UIConfirmDialogExchange/center/m_btnOk");
    Seconds(0.5);
    Windows::Close("UICollectRewards");
  }
  EXPECT_EQ(answers, 2);
  EXPECT_EQ(Tokens(), before + 30);
  EXPECT_EQ(Profile().activityData.GetExchangeCount("endless", Tokens30), 1);
  EXPECT_EQ(Profile().activityData.GetExchangeConsume("endless"), Stamps40);
}

TEST_F(ShopTest, WithoutASeasonThePassOpensAndSaysSo) {
  Profile().battlePassData.CurrentSeason = -1;
  Show("UIBattlePassPanel");
  EXPECT_EQ(At("UIBattlePassPanel/show/m_tmpRefreshTip").Get<Label>()->Text(),
            Localization::GetString("UIBattlePassPanel:None"));
}

// Its label compares it with tokens for the same money. The sword is worth the wishes that such a weapon takes, the
// look as much as one wish.
TEST_F(ShopTest, TheStarterBundleIsWorthWhatItsLabelSays) {
  const Config::GachaPoolBase& well = Tables::TbGachaPoolBase.Get("wish_1");
  double weapons = 0;  // of a hundred wishes
  for (size_t i = 0; i < well.DrawPool_Ref.size(); i++)
    if (const Config::GachaPoolDetail& pool = *well.DrawPool_Ref[i]; pool.Tire >= Tire::Rare)
      for (const auto& item : pool.ItemWeightList)
        if (item.ItemId_Ref->ItemBaseType_Ref->EquipType == EquipType::Weapon)
          weapons += well.PoolWeight[i] / static_cast<double>(pool.ItemWeightList.size());
  const Config::PackageStarter& bundle = Tables::TbPackageStarter.Get(1);
  const Config::ResPurchase& tokens = Tables::TbResPurchase.Get(1);
  const double worth = well.TenDrawPrice * 10 / weapons + bundle.RewardList[1].Count + well.SingleDrawPrice;
  EXPECT_GE(worth / (tokens.BaseItem.Count + tokens.ExtraItem.Count), std::stod(bundle.SuperValue.substr(2)));  // "×2"
}
}  // namespace
