#pragma once
// The offer of a new player's first days: three packages, each taken once, each of which pays out on three days. The
// days count from the first start of the game since the offer began, not from the purchase: a late purchase pays the
// past days at once. Times are those of the game's fixed zone.
#include "base/DateTime.h"
#include "base/Task.h"
#include "game/save/GameDataBase.h"

ENUM(OpeningGiftStatus, NotPurchased = 0, Purchased = 1, Expired = 2, Completed = 3)

namespace Config {
struct OpeningPackageTemplate;
struct RewardBean;
}  // namespace Config

class OpeningGiftData : public GameDataBase {
 public:
  OrderedMap<int, DateTime> PurchasedPackages;              // when it was taken, by package
  OrderedMap<int, OrderedMap<int, bool>> DailyClaimStatus;  // by package and day 1 to 3
  DateTime PlayerFirstInitTime;                             // midnight of the first day
  OrderedMap<std::string, bool> DailyUIPopupRecord;         // days (yyyy-MM-dd) on which the offer opened by itself

  // ---- The offer
  void InitFirstInitTime();
  static DateTime GetPackageStartTime();  // of the offer; its packages can be bought three days earlier
  static DateTime GetPackageStartTime(const Config::OpeningPackageTemplate& package);
  static int GetPackageDurationDays();
  static int GetPackageDurationDays(const Config::OpeningPackageTemplate& package);
  static DateTime GetPackageEndTime();
  bool IsSystemActive() const;  // for good once it has begun: what was bought can always be claimed
  int64_t GetRemainingPurchaseTimeSeconds() const;
  std::string GetRemainingPurchaseTimeString() const;

  // ---- Packages
  static const Config::OpeningPackageTemplate* GetPackageTemplate(int packageId);  // null when there is none
  static const std::vector<Config::OpeningPackageTemplate>& GetAllPackageTemplates();
  static bool IsPackageActive(int packageId);
  bool IsPackagePurchased(int packageId) const { return PurchasedPackages.Contains(packageId); }
  OpeningGiftStatus GetPackageStatus(int packageId) const;
  bool CanPurchasePackage(int packageId) const;
  bool PurchasePackage(int packageId);
  void OnPurchaseSuccess(int packageId);

  // ---- Days
  bool IsDayClaimed(int packageId, int day) const { return DailyClaimStatus.Get(packageId).Get(day); }
  bool IsAllDaysClaimed(int packageId) const;
  std::vector<int> GetClaimableDays(int packageId) const;
  bool HasClaimableRewards() const;
  bool HasClaimableRewards(int packageId) const;
  static std::vector<Config::RewardBean> GetDayRewards(int packageId, int day);
  bool ClaimDayReward(int packageId, int day);             // marks it, the caller grants it; false when it is not due
  Task<bool> ClaimDayRewardAsync(int packageId, int day);  // also grants and shows it
  Task<int> ClaimAllAvailableRewards(int packageId);       // how many days

  // ---- For opening the window by itself, once a day: so far nothing does
  void CheckPopOpeningGiftUI();
  bool HasPopupUIToday() const;  // also while there is no offer
  void MarkUIPopupToday();
  void ResetUIPopupRecord();

  // ---- For developers
  void ResetAllData();
  void DebugPurchaseAllPackages();
  std::string GetPackageStats(int packageId) const;

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

// The same object for windows, whatever profile is loaded: OpeningGiftManager->HasClaimableRewards().
inline constexpr struct CurrentOpeningGiftData {
  OpeningGiftData* operator->() const;
} OpeningGiftManager;

OpeningGiftData& OpeningGifts();  // of the current profile
