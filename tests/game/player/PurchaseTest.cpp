// Products and their delivery, and the packages of the first days.
#include "base/File.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/ShopFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
struct PurchaseTest : ShopFixture {
  PurchaseTest() { StartUp(); }
  static PurchaseData& Purchases() { return Profile().purchaseData; }
  static int Tokens() { return Wallet().GetRes(ResType::GotchaCoin); }
  static bool Deliver(const std::string& productId, const std::string& tradeNo = "") {
    return Finish(PurchaseData::HandleReissueByProductId(productId, 1, false, tradeNo));
  }
};
using OpeningGiftTest = ShopFixture;
}  // namespace

TEST_F(PurchaseTest, EveryProductCanBeDelivered) {
  Errors errors;
  std::vector<std::string> all;
  float sum = 0;
  for (const Config::IapProduct& product : Tables::TbIapProduct.DataList()) {
    EXPECT_TRUE(Deliver(product.ProductId)) << product.ProductId;
    all.push_back(product.ProductId);
    sum += product.Price;
  }
  for (const Config::PackageChapter& package : Tables::TbPackageChapter.DataList())
    for (const Config::RewardBean& piece : package.RewardEquipList)
      EXPECT_TRUE(Profile().bagData.equipDataList.FindIf([&](const EquipData& equip) {
        return equip.refItemId == piece.ItemId;
      })) << package.ProductId;
  EXPECT_EQ(Purchases().PurchasedProductList, all);
  EXPECT_FLOAT_EQ(Purchases().CumulativeRechargeAmount, sum);
  EXPECT_TRUE(Purchases().IsRemoveAds());
  EXPECT_EQ(Count(TaskConditionType::AllPackageChapter), 1);
  EXPECT_TRUE(Profile().activityData.HasVipFeature("tower", "double_TowerFallingRate"));
  EXPECT_TRUE(Profile().monthlyCardData.IsCardActive(102));
  EXPECT_TRUE(Profile().battlePassData.GetCurrenBattlePassDetailData()->isUnlockVip2);
  EXPECT_TRUE(OpeningGiftManager->IsPackagePurchased(3));
  EXPECT_TRUE(errors.lines.empty()) << errors.lines[0];
  EXPECT_THAT(PurchaseData::GetProductPrice("starter"), HasSubstr("6元"));
}

// A trade that the store delivers again, as it does until the game confirms it. The program ends at each step of the
// write in between.
TEST_F(PurchaseTest, ATradeIsDeliveredOnceWhereverTheProgramStops) {
  using enum File::WriteStep;
  for (File::WriteStep last : {Create, Fill, Flush, Rename, SyncFolder}) {
    Save();
    int before = Tokens(), count = Purchases().GetPurchasedCount("tokens_1");
    std::string tradeNo = "trade" + std::to_string(static_cast<int>(last));
    File::beforeStep = [=](File::WriteStep step) {
      if (step == last) throw std::runtime_error("killed");
      return true;
    };
    PurchaseData::HandleReissueByProductId("tokens_1", 1, false, tradeNo);
    RunFrames();
    Kill();
    File::beforeStep = nullptr;
    File::RemoveTemporary(files.path);
    Start();
    for (int again = 0; again < 2; again++) {
      EXPECT_TRUE(Deliver("tokens_1", tradeNo));
      EXPECT_EQ(Tokens(), before + 396);
      EXPECT_EQ(Purchases().GetPurchasedCount("tokens_1"), count + 1);
    }
  }
}

TEST_F(PurchaseTest, UndeliverableProductsAreNotRecordedAsSold) {
  Errors errors;
  EXPECT_FALSE(Deliver("castle"));
  EXPECT_FALSE(Deliver(""));
  EXPECT_THAT(errors.lines, ElementsAre("补单失败：未找到productId=castle的业务归属", HasSubstr("productId=")));
  SetTime(2036, 6, 1);
  Quit();
  Start();
  StartUp();
  for (const char* ofSeason : {"pass_1", "pass_2", "stairs_double"}) EXPECT_FALSE(Deliver(ofSeason, "trade"));
  EXPECT_THAT(Purchases().PurchasedProductList, IsEmpty());
  EXPECT_THAT(Purchases().DeliveredTrades, IsEmpty());
}

TEST_F(PurchaseTest, APassThatIsPaidForAfterItsSeasonOpensTheNextOne) {
  StartUp();
  Calendar::Skip({(Profile().battlePassData.GetSeasonLeftTime() + 60) * TimeSpan::PerSecond});
  EXPECT_FALSE(PurchaseData::CanBeDelivered("pass_1"));
  EXPECT_FALSE(Deliver("pass_1", "trade"));
  Quit();
  Start();
  StartUp();
  EXPECT_TRUE(Deliver("pass_1", "trade"));
  EXPECT_TRUE(Profile().battlePassData.IsTrackOpen(2));
}

TEST_F(PurchaseTest, DoubleStampsThatArePaidForTooLateCountInTheNextSeason) {
  ActivityData& activities = Profile().activityData;
  Calendar::Skip({(activities.GetCurrentActivityInfo("tower")->ProduceEnd - ActivityData::GetServerNowUtcSec()) *
                  TimeSpan::PerSecond});
  EXPECT_FALSE(PurchaseData::CanBeDelivered("stairs_double"));
  EXPECT_FALSE(Deliver("stairs_double", "trade"));
  Calendar::Skip({2 * TimeSpan::PerDay});
  RunFrames(100);
  EXPECT_TRUE(Deliver("stairs_double", "trade"));
  EXPECT_TRUE(activities.HasVipFeature("tower", "double_TowerFallingRate"));
}

// Two devices may each sell what a season has once, before one game replaces the other.
TEST_F(PurchaseTest, WhatIsPaidForTwiceInOneSeasonCountsInTheNextOneToo) {
  const std::string products[] = {"pass_1", "pass_2", "stairs_double"};
  const auto isOwned = [](const std::string& product) {
    return product == "stairs_double" ? Profile().activityData.HasVipFeature("tower", "double_TowerFallingRate")
                                      : Profile().battlePassData.IsTrackOpen(product == "pass_1" ? 2 : 3);
  };
  Errors errors;
  for (const std::string& product : products)
    for (const char* trade : {"first ", "second "}) Deliver(product, trade + product);
  Calendar::Skip({(Profile().battlePassData.GetSeasonLeftTime() + 60) * TimeSpan::PerSecond});
  Quit();
  Start();
  StartUp();
  for (const std::string& product : products) {
    EXPECT_FALSE(isOwned(product)) << product;
    EXPECT_TRUE(Deliver(product, "second " + product)) << product;
    EXPECT_TRUE(isOwned(product)) << product;
  }
  EXPECT_THAT(errors.lines, IsEmpty());
}

TEST_F(PurchaseTest, AWelcomeGiftThatIsPaidForTwiceBringsItsDaysTwice) {
  Deliver("opening_2", "first");
  Deliver("opening_2", "second");
  SetTime(2036, 6, 1);  // late enough for every day
  Finish(OpeningGiftManager->ClaimAllAvailableRewards(2));
  const Config::OpeningPackageTemplate& package = Tables::TbOpeningPackageTemplate.Get(2);
  for (const auto* day : {&package.Day1, &package.Day2, &package.Day3})
    for (const Config::RewardBean& reward : *day)
      EXPECT_GE(Wallet().GetRes(reward.ItemId), 2 * reward.Count) << reward.ItemId;
}

TEST_F(PurchaseTest, OldSavesGetTheirRechargeSumOnce) {
  Restart("purchase", R"({"PurchasedProductList": ["starter", "tokens_2", "tokens_2", "gone"],
                          "CumulativeRechargeAmount": 5})");
  EXPECT_EQ(Purchases().CumulativeRechargeAmount, 66);
  Restart("purchase", R"({"PurchasedProductList": ["starter"], "CumulativeRechargeAmount": 5,
                          "HasCalculatedLegacyRecharge": true})");
  EXPECT_EQ(Purchases().CumulativeRechargeAmount, 5);
}

// ---- The first days

TEST_F(OpeningGiftTest, TheOfferBeginsWithTheFirstStart) {
  struct {
    DateTime start;
    DateTime firstDay;
    bool isActive;
    OpeningGiftStatus status;
    const char* left;
  } cases[] = {
      {DateTime(2025, 9, 24, 23), {}, false, OpeningGiftStatus::NotPurchased, "已结束"},
      {DateTime(2025, 9, 25, 1), DateTime(2025, 9, 26), false, OpeningGiftStatus::NotPurchased, "已结束"},
      {DateTime(2025, 9, 26, 0, 30), DateTime(2025, 9, 26), true, OpeningGiftStatus::NotPurchased, "9天23小时"},
      {DateTime(2025, 10, 3, 11, 30), DateTime(2025, 10, 3), true, OpeningGiftStatus::Expired, "9天12小时"},
  };
  for (auto& [start, firstDay, isActive, status, left] : cases) {
    Calendar::Set(start.AddHours(-8), {8 * TimeSpan::PerHour});
    OpeningGiftData& gifts = Profile().openingGiftData;
    EXPECT_EQ(gifts.PlayerFirstInitTime, firstDay) << start.ToText();
    EXPECT_EQ(gifts.IsSystemActive(), isActive) << start.ToText();
    EXPECT_EQ(gifts.GetPackageStatus(1), status) << start.ToText();
    EXPECT_EQ(gifts.CanPurchasePackage(1), isActive && status == OpeningGiftStatus::NotPurchased) << start.ToText();
    EXPECT_EQ(gifts.GetRemainingPurchaseTimeString(), left);
    Quit();
    File::Delete(Path("GameSave.dat"));
    Start();
  }
}

TEST_F(OpeningGiftTest, AFirstStartWithTheClockAheadDoesNotDelayTheGifts) {
  SetTime(2026, 9, 26);
  Profile();
  Quit();
  Start();
  SetTime(2025, 10, 1);
  StartUp();
  OpeningGiftManager->OnPurchaseSuccess(2);
  EXPECT_THAT(OpeningGiftManager->GetClaimableDays(2), ElementsAre(1));
}

TEST_F(OpeningGiftTest, LeftTimeAsPlayersReadIt) {
  SetTime(2025, 9, 26);
  Profile();
  std::pair<DateTime, const char*> cases[] = {{DateTime(2025, 10, 4, 22, 30), "1天1小时"},
                                              {DateTime(2025, 10, 5, 21, 30), "2小时"},
                                              {DateTime(2025, 10, 5, 23, 29, 30), "30分钟"},
                                              {DateTime(2025, 10, 6), "已结束"}};
  for (auto& [now, left] : cases) {
    Calendar::Set(now.AddHours(-8), {8 * TimeSpan::PerHour});
    EXPECT_EQ(OpeningGiftManager->GetRemainingPurchaseTimeString(), left);
  }
}

TEST_F(OpeningGiftTest, EachDayPaysOnce) {
  SetTime(2025, 9, 26, 10);
  StartUp();
  OpeningGiftData& gifts = Profile().openingGiftData;
  EXPECT_FALSE(Finish(gifts.ClaimDayRewardAsync(1, 1)));  // not bought yet
  EXPECT_TRUE(gifts.PurchasePackage(1));
  EXPECT_FALSE(gifts.PurchasePackage(1));
  EXPECT_THAT(gifts.GetClaimableDays(1), ElementsAre(1));
  EXPECT_FALSE(Finish(gifts.ClaimDayRewardAsync(1, 2)));

  int before = Wallet().GetRes(ResType::GotchaCoin);
  EXPECT_TRUE(Finish(gifts.ClaimDayRewardAsync(1, 1)));
  EXPECT_FALSE(Finish(gifts.ClaimDayRewardAsync(1, 1)));
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), before + 60);
  EXPECT_FALSE(gifts.HasClaimableRewards());

  SetTime(2025, 9, 28);
  gifts.OnPurchaseSuccess(2);  // late: all days at once
  EXPECT_EQ(gifts.GetPackageStats(2), "礼包2: 状态=Purchased, 可领取=1,2,3, 已领取=");
  EXPECT_EQ(Finish(gifts.ClaimAllAvailableRewards(1)), 2);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), before + 180);
  EXPECT_EQ(gifts.GetPackageStatus(1), OpeningGiftStatus::Completed);
}
