// What the player took and reached in a period, and what becomes of its resources.
#include "base/Math.h"
#include "framework/Localization.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/Season.h"
#include "game/player/ActivityData.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"

ActivityRuntimeInfo* ActivityData::GetOpenRecord(const std::string& mode) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info && CanCollectActivityReward(mode, info->activityId) ? info : nullptr;
}

// ---- Gifts and exchanges

int ActivityData::GetCount(const std::string& mode, Counts counts, int id) {
  const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info ? (info->*counts).Get(id) : 0;
}
bool ActivityData::SetCount(const std::string& mode, Counts counts, int id, int count) {
  ActivityRuntimeInfo* info = GetOpenRecord(mode);
  if (!info || count < 0) return false;
  (info->*counts)[id] = count;
  SaveData();
  return true;
}
bool ActivityData::AddCount(const std::string& mode, Counts counts, int id, int amount) {
  if (amount <= 0 || !SetCount(mode, counts, id, GetCount(mode, counts, id) + amount)) return false;
  ActivityRedDotManager::RefreshRedDotState(mode);
  return true;
}

bool ActivityData::ResetCount(const std::string& mode, Counts counts, std::optional<int> id) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  if (!info) return false;
  if (id)
    (info->*counts).Erase(*id);
  else
    (info->*counts).clear();
  SaveData();
  return true;
}

// ---- Resource spent and dropped, best stage, bought features

int ActivityData::GetExchangeConsume(const std::string& mode) {
  const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info ? info->exchangeConsume : 0;
}
bool ActivityData::SetExchangeConsume(const std::string& mode, int amount) {
  ActivityRuntimeInfo* info = GetOpenRecord(mode);
  if (!info || amount < 0) return false;
  info->exchangeConsume = amount;
  SaveData();
  return true;
}
bool ActivityData::AddExchangeConsume(const std::string& mode, int amount) {
  if (amount <= 0 || !SetExchangeConsume(mode, GetExchangeConsume(mode) + amount)) return false;
  OnActivityConsume.Send();
  return true;
}
void ActivityRuntimeInfo::AddDailyDropResCount(int addValue) {
  dailyDropResCount += addValue;
  OnActivityCollectResChange.Send();
}

int ActivityData::GetMaxStageNo(const std::string& mode) {
  const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info ? info->maxStageNo : 0;
}
bool ActivityData::SetMaxStageNo(const std::string& mode, int maxStageNo) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  if (!info || maxStageNo < 0 || !HasActivityOutput(mode, info->activityId)) return false;
  info->maxStageNo = maxStageNo;
  SaveData();
  return true;
}
bool ActivityData::UpdateMaxStageNo(const std::string& mode, int newStageNo) {
  return newStageNo > GetMaxStageNo(mode) && SetMaxStageNo(mode, newStageNo);
}

bool ActivityData::HasVipFeature(const std::string& mode, const std::string& vipFeatureKey) {
  const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info && info->vipFeatureKeys.Contains(vipFeatureKey);
}
bool ActivityData::AddVipFeatureKey(const std::string& mode, const std::string& vipFeatureKey) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  if (!info || vipFeatureKey.empty() || !info->vipFeatureKeys.Add(vipFeatureKey)) return false;
  SaveData();
  OnActivityCollectResChange.Send();  // it may raise the daily limit
  return true;
}

// ---- The end of a period

void ActivityData::CalculateSettleRes(const std::string& mode) {
  ActivitySettleRecord* record = settleRes.FindIf([&](const auto& r) { return r.mode == mode; });
  if (!record) {
    record = &settleRes.emplace_back();
    record->mode = mode;
  }
  ResData& wallet = Resources();
  for (const Config::ActivityResSettle& row : Tables::TbActivityResSettle.DataList()) {
    if (row.Mode != mode || row.ExchangeFrom.Count <= 0 || row.ExchangeTo.Count <= 0) continue;
    const int units = wallet.GetRes(row.ExchangeFrom.ItemId) / row.ExchangeFrom.Count;
    if (units < 1) continue;
    int& sum = record->res[row.ExchangeTo.ItemId];
    sum = ToInt(sum + static_cast<double>(units) * row.ExchangeTo.Count);
    wallet.ClearRes(ResData::GetResType(row.ExchangeFrom.ItemId));  // a remainder below one unit is lost
  }
}

void ActivityData::CheckSettleRes(const std::string& mode) {
  for (ActivityRuntimeInfo& past : PassActivityInfos) {
    if (past.mode != mode || !past.hasLeftovers || GetActivityState(mode, past.activityId) != ActivityState::Ended)
      continue;
    past.hasLeftovers = false;
    try {
      CalculateSettleRes(mode);
    } catch (const std::exception& e) {
      Log::Error("计算活动清算资源失败: {}, ex: {}", mode, e.what());
    }
    SaveData();
  }
  ActivitySettleRecord* record = settleRes.FindIf([&](const auto& r) { return r.mode == mode; });
  if (!record || record->res.empty()) return;
  std::vector<ItemReward> rewards;
  for (auto& [itemId, count] : record->res)
    if (count > 0) rewards.push_back({itemId, count});
  record->res.clear();
  SaveData();
  if (rewards.empty()) return;
  rewards = Bag().GetRewards(rewards);
  ShowRewardPanel(
      rewards, Localization::GetString(mode == "endless" ? "UI.Activity.Settle.Endless" : "UI.Activity.Settle.Tower"));
}
