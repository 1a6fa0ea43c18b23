#include "game/player/ActivityRedDotManager.h"

#include <algorithm>

#include "game/common/GameEvents.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/player/ActivityData.h"
#include "game/player/ResData.h"
#include "game/player/RewardVideoData.h"
#include "game/player/SkinData.h"

Event<std::string> ActivityRedDotManager::OnRedDotStateChanged{"OnRedDotStateChanged"};

namespace {
constexpr int LuckyDrawPrice = 100;

// A look can be owned once, whatever its source.
bool IsOwnedLook(const Config::RewardBean& reward) {
  const Config::ItemBaseTypeInfo* type = reward.ItemId_Ref ? reward.ItemId_Ref->ItemBaseType_Ref : nullptr;
  return type && IsLook(type->ItemType) && Skins().IsUnlock(type->Id);
}
}  // namespace

namespace ActivityRedDotManager {
void RefreshRedDotState(const std::string& mode) {
  if (mode.empty()) {
    OnRedDotStateChanged.Send("endless");
    OnRedDotStateChanged.Send("tower");
  } else {
    OnRedDotStateChanged.Send(mode);
  }
  OnActivityRedDotStateChange.Send(mode.empty() ? "all" : mode);
}

bool HasCollectableTaskRewards(const std::string& mode) { return Activities().CanCollectActivity(mode); }
bool HasCollectableDailyTaskRewards(const std::string& mode) { return Activities().CanCollectActivityDailyTask(mode); }
bool HasCollectableSeasonTaskRewards(const std::string& mode) {
  return Activities().CanCollectActivitySeasonTask(mode);
}

bool HasFreeGiftsToCollect(const std::string& mode) {
  return Activities().IsActivityOpen(mode) &&
         std::ranges::any_of(Tables::TbPackageActivity.DataList(),
                             [&](const auto& gift) { return gift.Mode == mode && IsFreeGiftAvailable(gift); });
}
bool IsFreeGiftAvailable(const Config::PackageActivity& gift) {
  if (Activities().IsGiftLimitReached(gift.Mode, gift.Id, gift.Limit)) return false;
  if (!gift.ProductId.value_or("").empty()) return false;  // sold for money
  if (std::string video = gift.RewardVideoKey.value_or(""); !video.empty()) return !RewardVideos().IsCoolingDown(video);
  return !gift.FeatureRewards.empty();
}

bool HasExchangeableItems(const std::string& mode) {
  return Activities().IsActivityOpen(mode) &&
         std::ranges::any_of(Tables::TbActivityResExchange.DataList(), [&](const auto& exchange) {
           return exchange.Mode == mode && IsExchangeItemAvailable(exchange);
         });
}
bool IsExchangeItemAvailable(const Config::ActivityResExchange& exchange) {
  if (!IsExchangeItemUnlocked(exchange) || IsExchangeLimitReached(exchange)) return false;
  return Resources().GetRes(exchange.ExchangeFrom.ItemId) >= exchange.ExchangeFrom.Count;
}
bool IsExchangeLimitReached(const Config::ActivityResExchange& exchange) {
  return exchange.Limit > 0 && (IsOwnedLook(exchange.ExchangeTo) ||
                                Activities().IsExchangeLimitReached(exchange.Mode, exchange.Id, exchange.Limit));
}
bool IsExchangeItemUnlocked(const Config::ActivityResExchange& exchange) {
  switch (exchange.ConsumeType) {
    case ConsumeType::None:
      return true;
    case ConsumeType::Consume:
      return exchange.Param && Activities().GetExchangeConsume(exchange.Mode) >= *exchange.Param;
    case ConsumeType::Stage:
      return exchange.Param && Activities().GetMaxStageNo(exchange.Mode) >= *exchange.Param;
  }
  return false;
}

bool HasLuckyDrawAvailable(const std::string& mode) {
  return mode == "endless" && Activities().IsActivityOpen(mode) && CanPerformLuckyDraw();
}
bool CanPerformLuckyDraw() { return Resources().GetRes(ResType::EndlessGotchaCoin) >= LuckyDrawPrice; }

bool HasAnyRedDot(const std::string& mode) { return GetRedDotInfo(mode).HasAnyRedDot; }
ActivityRedDotInfo GetRedDotInfo(const std::string& mode) {
  ActivityRedDotInfo info{mode, HasCollectableTaskRewards(mode), HasFreeGiftsToCollect(mode),
                          HasExchangeableItems(mode), HasLuckyDrawAvailable(mode)};
  info.HasAnyRedDot = (mode == "endless" || mode == "tower") &&
                      (info.HasTaskRewards || info.HasFreeGifts || info.HasExchangeableItems || info.HasLuckyDraw);
  return info;
}
}  // namespace ActivityRedDotManager
