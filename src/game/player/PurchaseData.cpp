#include "game/player/PurchaseData.h"

#include <functional>

#include "base/Format.h"
#include "base/Json.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/Pass.h"
#include "game/config/Shop.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/BattlePassData.h"
#include "game/player/GameProgressData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/OpeningGiftData.h"
#include "game/player/StageData.h"

namespace {
constexpr int ChapterPackages = 7;  // that count for the achievement, from id 1 on

// What one unit of a product brings.
struct Delivery {
  std::vector<Config::RewardBean> rewards;
  std::function<void()> unlock;  // besides the rewards; may be none
  bool isOpen = true;            // false while there is nothing that it could unlock
};

Delivery CardDelivery(const Config::MonthlyCardTemplate& card) {
  Delivery delivery{.unlock = [&card] {
    MonthlyCards().ActivateOrExtendCard(card.Id);
    OnMonthlyCardPurchased.Send();
  }};
  if (card.ActiveReward) delivery.rewards = {*card.ActiveReward};
  return delivery;
}
Delivery ActivityDelivery(const Config::PackageActivity& gift) {
  ActivityData& activities = Activities();
  auto unlock = [&] {
    activities.AddGiftCount(gift.Mode, gift.Id, 1);
    for (const std::string& feature : gift.VipFeature) activities.AddVipFeatureKey(gift.Mode, feature);
  };
  const bool isOwned = std::ranges::any_of(
      gift.VipFeature, [&](const std::string& feature) { return activities.HasVipFeature(gift.Mode, feature); });
  // A payment in the last days, when nothing drops any more, is delivered in the next season, and so is a second one.
  return {gift.FeatureRewards, unlock, activities.IsActivityEnable(gift.Mode) && !isOwned};
}
Delivery PassDelivery(int passType, void (BattlePassData::*unlock)()) {
  BattlePassData& pass = BattlePass();
  // A season that ended while the game ran is closed at the next start, and the purchase would be lost.
  const bool isRunning = pass.GetCurrenBattlePassDetailData() && pass.GetSeasonLeftTime() > 0;
  return {{}, [&pass, unlock] { (pass.*unlock)(); }, isRunning && !pass.IsTrackOpen(passType)};
}
Delivery WelcomeDelivery(const Config::OpeningPackageTemplate& package) {
  Delivery delivery{.unlock = [&package] { OpeningGiftManager->OnPurchaseSuccess(package.Id); }};
  // Its days are claimed once. A second one, sold by another device, brings them all at once.
  if (OpeningGiftManager->IsPackagePurchased(package.Id))
    for (const auto* day : {&package.Day1, &package.Day2, &package.Day3})
      delivery.rewards.insert(delivery.rewards.end(), day->begin(), day->end());
  return delivery;
}

using Business = std::function<Delivery()>;             // what one unit would bring now
OrderedMap<std::string, Business> ProductIdToBusiness;  // of all products

std::optional<Delivery> TryGetBusinessByProductId(const std::string& productId) {
  Purchases();  // registers them when the profile is not loaded yet
  const Business business = ProductIdToBusiness.Get(productId);
  return business ? std::optional(business()) : std::nullopt;
}
}  // namespace

// Each product belongs to one row of one of these tables; the last one wins.
void PurchaseData::RegisterAllProductIdBusiness() {
  ProductIdToBusiness.clear();
  auto add = [](const std::optional<std::string>& productId, Business business) {
    if (productId && !productId->empty()) ProductIdToBusiness[*productId] = std::move(business);
  };
  auto addAll = [&](auto& table, auto deliveryOf) {
    for (const auto& row : table.DataList()) add(row.ProductId, [&row, deliveryOf] { return deliveryOf(row); });
  };
  using namespace Config;
  addAll(Tables::TbPackageBreakthough, [](const PackageBreakthough& row) { return Delivery{row.RewardResList}; });
  addAll(Tables::TbPackageStarter, [](const PackageStarter& row) { return Delivery{row.RewardList}; });
  addAll(Tables::TbPackageChapter, [](const PackageChapter& row) {
    Delivery delivery{row.RewardResList};
    delivery.rewards.insert(delivery.rewards.end(), row.RewardEquipList.begin(), row.RewardEquipList.end());
    return delivery;
  });
  addAll(Tables::TbMonthlyCardTemplate, CardDelivery);
  addAll(Tables::TbResPurchase, [](const ResPurchase& row) { return Delivery{{row.BaseItem, row.ExtraItem}}; });
  addAll(Tables::TbOtherPurchase, [](const OtherPurchase& row) { return Delivery{row.RewardResList}; });
  addAll(Tables::TbPackageActivity, ActivityDelivery);
  for (const BattlePassInfo& season : Tables::TbBattlePassInfo.DataList()) {
    add(season.ProductIdVip2, [] { return PassDelivery(3, &BattlePassData::UnlockPassVip2); });
    add(season.ProductIdVip1, [] { return PassDelivery(2, &BattlePassData::UnlockPassVip1); });
  }
  addAll(Tables::TbPackageReformRes, [](const PackageReformRes& row) { return Delivery{row.RewardResList}; });
  addAll(Tables::TbOpeningPackageTemplate, WelcomeDelivery);
}

bool PurchaseData::CanBeDelivered(const std::string& productId) {
  const std::optional<Delivery> delivery = TryGetBusinessByProductId(productId);
  return delivery && delivery->isOpen;
}

Task<bool> PurchaseData::HandleReissueByProductId(std::string productId, int count, bool showRewardPanel,
                                                  std::string tradeNo) {
  PurchaseData& purchases = Purchases();
  if (purchases.DeliveredTrades.Contains(tradeNo)) co_return true;
  std::optional<Delivery> delivery = TryGetBusinessByProductId(productId);
  if (!delivery) Log::Error("补单失败：未找到productId={}的业务归属", productId);
  if (delivery && !delivery->isOpen)  // no error: the store repeats the trade at every visit to the island until then
    Log::Info("{} is delivered in the next season: this one is over, or already has it", productId);
  if (!delivery || !delivery->isOpen) co_return false;

  const bool isSale = !purchases.PaidProducts.Contains(tradeNo);  // false when it came along from another save
  if (!tradeNo.empty()) {
    purchases.DeliveredTrades.Add(tradeNo);
    purchases.PaidProducts[tradeNo] = productId;
  }
  purchases.AddPurchasedProduct(productId, isSale);
  std::vector<ItemReward> granted;
  for (int i = 0; i < count; i++) {
    if (delivery->unlock) delivery->unlock();
    std::vector<ItemReward> rewards = Bag().GetRewards(delivery->rewards);
    granted.insert(granted.end(), rewards.begin(), rewards.end());
  }
  OnIapPurchased.Send();  // after everything was granted: open offers and bags refresh now
  if (showRewardPanel && !granted.empty()) ShowRewardPanel(granted, "");

  co_await DelayReal(0.01);  // in real time: the battle behind the shop may be paused
  Cloud.ForceSaveToCloud();
  co_return true;
}

std::vector<ItemReward> PurchaseData::TakeGift(const std::string& number, const std::vector<ItemReward>& gift) {
  if (DeliveredTrades.Contains(number)) return {};
  if (!number.empty()) {
    DeliveredTrades.Add(number);
    Gifts[number] = gift;
  }
  SaveData();
  return Bag().GetRewards(gift);
}

void PurchaseData::AddPurchasedProduct(const std::string& productId, bool isSale) {
  PurchasedProductList.push_back(productId);
  AddToCumulativeRecharge(productId);
  if (isSale)
    LogEvent("Purchased", {{"productId", productId},
                           {"priceFen", GetProductPriceValue(productId)},
                           {"stage", ToJson(Stages().LastFinishNormalStageInfo)}});
  SaveData();
  CheckAllPackageChapterPurchased();
}

void PurchaseData::InitIapSystem() {
  RegisterAllProductIdBusiness();
  CheckAndCalculateLegacyRecharge();
  CheckAllPackageChapterPurchased();
}
void PurchaseData::CheckAndCalculateLegacyRecharge() {
  if (std::exchange(HasCalculatedLegacyRecharge, true)) return;
  CumulativeRechargeAmount = 0;
  for (const std::string& productId : PurchasedProductList) AddToCumulativeRecharge(productId);
  SaveData();
}
void PurchaseData::AddToCumulativeRecharge(const std::string& productId) {
  CumulativeRechargeAmount += GetProductPriceValue(productId);
}
void PurchaseData::CheckAllPackageChapterPurchased() const {
  for (int id = 1; id <= ChapterPackages; id++) {
    const Config::PackageChapter* package = Tables::TbPackageChapter.GetOrDefault(id);
    if (!package || !IsPurchased(package->ProductId)) return;
  }
  Progress().SetMaxData(TaskConditionType::AllPackageChapter, 1);
}

int PurchaseData::GetPurchasedCount(const std::string& productId) const {
  return static_cast<int>(std::ranges::count(PurchasedProductList, productId));
}
float PurchaseData::GetProductPriceValue(const std::string& productId) {
  const Config::IapProduct* product = Tables::TbIapProduct.GetOrDefault(productId);
  return product ? product->Price : 0;
}
std::string PurchaseData::GetProductPrice(const std::string& productId) {
  float price = GetProductPriceValue(productId);
  return price > 0 ? FormatText(Localization::GetString("{0}元"), price) : Localization::GetString("0元");
}
