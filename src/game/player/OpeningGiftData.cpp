#include "game/player/OpeningGiftData.h"

#include <fmt/ranges.h>

#include "base/Contains.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/Shop.h"
#include "game/player/BagData.h"

using Tables::TbOpeningPackageTemplate;

namespace {
constexpr int DurationDays = 10, PackageIds[] = {1, 2, 3}, Days[] = {1, 2, 3};
const DateTime OfferStart(2025, 9, 26), PackageWindowStart(2025, 9, 23);

DateTime Now() { return Util::DateUtils::GetFixedZoneTime(); }
}  // namespace

OpeningGiftData* CurrentOpeningGiftData::operator->() const { return &OpeningGifts(); }

// ---- The offer

void OpeningGiftData::InitFirstInitTime() {
  if (Now().Date().AddDays(1) < OfferStart) return;
  const DateTime today = std::max(Now(), OfferStart).Date();
  if (!PlayerFirstInitTime.IsNever() && PlayerFirstInitTime <= today) return;  // later: the clock had been ahead
  PlayerFirstInitTime = today;
  SaveData();
}
DateTime OpeningGiftData::GetPackageStartTime() { return OfferStart; }
DateTime OpeningGiftData::GetPackageStartTime(const Config::OpeningPackageTemplate&) { return PackageWindowStart; }
int OpeningGiftData::GetPackageDurationDays() { return DurationDays; }
int OpeningGiftData::GetPackageDurationDays(const Config::OpeningPackageTemplate&) { return DurationDays; }
DateTime OpeningGiftData::GetPackageEndTime() { return OfferStart.AddDays(DurationDays); }
bool OpeningGiftData::IsSystemActive() const { return !PlayerFirstInitTime.IsNever() && Now() >= OfferStart; }

int64_t OpeningGiftData::GetRemainingPurchaseTimeSeconds() const {
  if (!IsSystemActive()) return 0;
  TimeSpan left = PlayerFirstInitTime.AddDays(DurationDays) - Now();
  return std::max<int64_t>(0, left.ticks / TimeSpan::PerSecond);
}
std::string OpeningGiftData::GetRemainingPurchaseTimeString() const {
  TimeSpan left = TimeSpan::FromSeconds(static_cast<double>(GetRemainingPurchaseTimeSeconds()));
  if (left.ticks == 0) return Localization::GetString("已结束");
  if (left.Days() > 0) return FormatText(Localization::GetString("{0}天{1}小时"), left.Days(), left.Hours());
  if (left.Hours() > 0) return FormatText(Localization::GetString("{0}小时"), left.Hours());
  return FormatText(Localization::GetString("{0}分钟"), left.Minutes());
}

// ---- Packages

const Config::OpeningPackageTemplate* OpeningGiftData::GetPackageTemplate(int packageId) {
  return TbOpeningPackageTemplate.GetOrDefault(packageId);
}
const std::vector<Config::OpeningPackageTemplate>& OpeningGiftData::GetAllPackageTemplates() {
  return TbOpeningPackageTemplate.DataList();
}
bool OpeningGiftData::IsPackageActive(int packageId) {
  const Config::OpeningPackageTemplate* package = GetPackageTemplate(packageId);
  if (!package) return false;
  const DateTime start = GetPackageStartTime(*package);
  return Now() >= start && Now() <= start.AddDays(GetPackageDurationDays(*package));
}
OpeningGiftStatus OpeningGiftData::GetPackageStatus(int packageId) const {
  using enum OpeningGiftStatus;
  if (!GetPackageTemplate(packageId)) return NotPurchased;
  if (IsPackagePurchased(packageId)) return IsAllDaysClaimed(packageId) ? Completed : Purchased;
  return IsPackageActive(packageId) ? NotPurchased : Expired;
}
bool OpeningGiftData::CanPurchasePackage(int packageId) const {
  return GetPackageStatus(packageId) == OpeningGiftStatus::NotPurchased && GetRemainingPurchaseTimeSeconds() > 0;
}
bool OpeningGiftData::PurchasePackage(int packageId) {
  if (!CanPurchasePackage(packageId)) return false;
  if (!GetPackageTemplate(packageId)) {
    Log::Error("找不到礼包配置 {}", packageId);
    return false;
  }
  OnPurchaseSuccess(packageId);
  return true;
}
void OpeningGiftData::OnPurchaseSuccess(int packageId) {
  if (!IsPackagePurchased(packageId)) {
    PurchasedPackages[packageId] = Now();
    for (int day : Days) DailyClaimStatus[packageId][day];
    SaveData();
  }
  OnOpeningGiftPurchased.Send(packageId);
}

// ---- Days

bool OpeningGiftData::IsAllDaysClaimed(int packageId) const {
  return std::ranges::all_of(Days, [&](int day) { return IsDayClaimed(packageId, day); });
}
std::vector<int> OpeningGiftData::GetClaimableDays(int packageId) const {
  std::vector<int> claimable;
  if (!IsPackagePurchased(packageId) || !GetPackageTemplate(packageId)) return claimable;
  int elapsed = (Now().Date() - PlayerFirstInitTime).Days();
  for (int day : Days)
    if (elapsed >= day - 1 && !IsDayClaimed(packageId, day)) claimable.push_back(day);
  return claimable;
}
bool OpeningGiftData::HasClaimableRewards() const {
  return std::ranges::any_of(PackageIds, [&](int packageId) { return HasClaimableRewards(packageId); });
}
bool OpeningGiftData::HasClaimableRewards(int packageId) const {
  return !PlayerFirstInitTime.IsNever() && !GetClaimableDays(packageId).empty();
}

std::vector<Config::RewardBean> OpeningGiftData::GetDayRewards(int packageId, int day) {
  const Config::OpeningPackageTemplate* row = GetPackageTemplate(packageId);
  if (!row || day < 1 || day > 3) return {};
  return day == 1 ? row->Day1 : day == 2 ? row->Day2 : row->Day3;
}
bool OpeningGiftData::ClaimDayReward(int packageId, int day) {
  if (!Contains(GetClaimableDays(packageId), day)) return false;
  DailyClaimStatus[packageId][day] = true;
  SaveData();
  return true;
}
Task<bool> OpeningGiftData::ClaimDayRewardAsync(int packageId, int day) {
  if (!ClaimDayReward(packageId, day)) co_return false;
  std::vector<Config::RewardBean> rewards = GetDayRewards(packageId, day);
  if (rewards.empty()) co_return false;
  std::vector<ItemReward> granted = Bag().GetRewards(rewards);
  if (!granted.empty()) ShowRewardPanel(granted, "");
  OnOpeningGiftClaimed.Send(packageId, day);
  co_await Delay(0.01);
  co_return true;
}
Task<int> OpeningGiftData::ClaimAllAvailableRewards(int packageId) {
  int claimed = 0;
  for (int day : GetClaimableDays(packageId)) claimed += co_await ClaimDayRewardAsync(packageId, day);
  co_return claimed;
}

// ---- The window

void OpeningGiftData::CheckPopOpeningGiftUI() {
  if (HasPopupUIToday()) return;
  Windows::Show("UIOpeningGiftPackPanel");
  MarkUIPopupToday();
}
bool OpeningGiftData::HasPopupUIToday() const {
  return !IsSystemActive() || DailyUIPopupRecord.Get(Util::DateUtils::GetFormattedDate());
}
void OpeningGiftData::MarkUIPopupToday() {
  DailyUIPopupRecord[Util::DateUtils::GetFormattedDate()] = true;
  SaveData();
}
void OpeningGiftData::ResetUIPopupRecord() {
  DailyUIPopupRecord.clear();
  SaveData();
}

// ---- For developers

void OpeningGiftData::ResetAllData() {
  PurchasedPackages.clear();
  DailyClaimStatus.clear();
  ResetUIPopupRecord();
}
void OpeningGiftData::DebugPurchaseAllPackages() {
  for (int packageId : PackageIds)
    if (!IsPackagePurchased(packageId)) OnPurchaseSuccess(packageId);
}
std::string OpeningGiftData::GetPackageStats(int packageId) const {
  std::vector<int> claimed;
  for (int day : Days)
    if (IsDayClaimed(packageId, day)) claimed.push_back(day);
  return FormatText("礼包{0}: 状态={1}, 可领取={2}, 已领取={3}", packageId, GetPackageStatus(packageId),
                    fmt::format("{}", fmt::join(GetClaimableDays(packageId), ",")),
                    fmt::format("{}", fmt::join(claimed, ",")));
}
