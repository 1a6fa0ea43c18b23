#pragma once
// The player's purchases and their delivery. A purchase and all that it brings enter the profile within one frame, so a
// save holds both or neither.
#include "base/Task.h"
#include "game/common/ItemReward.h"
#include "game/save/GameDataBase.h"

class PurchaseData : public GameDataBase {
 public:
  std::vector<std::string> PurchasedProductList;           // one entry for each delivery
  float CumulativeRechargeAmount = 0;                      // sum of their prices
  bool HasCalculatedLegacyRecharge = false;                // the sum was made once from the list of an old save
  OrderedSet<std::string> DeliveredTrades;                 // numbers of paid trades and of gifts
  OrderedMap<std::string, std::string> PaidProducts;       // by trade; carried over when another save replaces this one
  OrderedMap<std::string, std::vector<ItemReward>> Gifts;  // by number; carried over as well

  void InitIapSystem();  // at every start; also adds what saves of older versions lack
  static void RegisterAllProductIdBusiness();

  // Gives `count` units of the product; false when the player cannot have it now. A trade number is delivered once,
  // also across restarts: a store that takes money confirms a trade when the save file holds it
  // (GameSaveStore::UntilSaved), and repeats unconfirmed ones.
  static Task<bool> HandleReissueByProductId(std::string productId, int count = 1, bool showRewardPanel = true,
                                             std::string tradeNo = "");

  // Grants a gift of the server, once per number. Returns what was granted.
  std::vector<ItemReward> TakeGift(const std::string& number, const std::vector<ItemReward>& gift);

  static bool CanBeDelivered(const std::string& productId);  // asked before the player pays

  bool IsPurchased(const std::string& productId) const { return GetPurchasedCount(productId) > 0; }
  int GetPurchasedCount(const std::string& productId) const;
  void AddToCumulativeRecharge(const std::string& productId);  // its price; does not save
  bool IsRemoveAds() const { return IsPurchased("s.remove_ads"); }
  static float GetProductPriceValue(const std::string& productId);  // in yuan; 0 for an unknown product
  static std::string GetProductPrice(const std::string& productId);

  using RecordBase = GameDataBase;
  static constexpr SavedAs Saved[] = {{"DeliveredTrades", "DeliveredTrades", SavedAs::UnlessEmpty},
                                      {"PaidProducts", "PaidProducts", SavedAs::UnlessEmpty},
                                      {"Gifts", "Gifts", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()

 private:
  void AddPurchasedProduct(const std::string& productId, bool isSale);
  void CheckAndCalculateLegacyRecharge();
  void CheckAllPackageChapterPurchased() const;
};

PurchaseData& Purchases();  // of the current profile
