#pragma once
// Whether an activity ("endless", "tower") has something waiting for the player: a red dot on the buttons that lead
// there. Nothing is kept here; windows ask again after RefreshRedDotState.
#include <string>

#include "framework/Event.h"

namespace Config {
struct ActivityResExchange;
struct PackageActivity;
}  // namespace Config

struct ActivityRedDotInfo {
  std::string Mode;
  bool HasTaskRewards = false;
  bool HasFreeGifts = false;
  bool HasExchangeableItems = false;
  bool HasLuckyDraw = false;
  bool HasAnyRedDot = false;
};

namespace ActivityRedDotManager {
extern Event<std::string> OnRedDotStateChanged;         // mode
void RefreshRedDotState(const std::string& mode = "");  // notifies windows; "" means every mode

bool HasCollectableTaskRewards(const std::string& mode);
bool HasCollectableDailyTaskRewards(const std::string& mode);
bool HasCollectableSeasonTaskRewards(const std::string& mode);

bool HasFreeGiftsToCollect(const std::string& mode);
bool IsFreeGiftAvailable(const Config::PackageActivity& gift);

bool HasExchangeableItems(const std::string& mode);
bool IsExchangeItemAvailable(const Config::ActivityResExchange& exchange);
// Also when it gives a look that is owned already. Never for an exchange without a limit.
bool IsExchangeLimitReached(const Config::ActivityResExchange& exchange);
bool IsExchangeItemUnlocked(const Config::ActivityResExchange& exchange);

bool HasLuckyDrawAvailable(const std::string& mode);
bool CanPerformLuckyDraw();

bool HasAnyRedDot(const std::string& mode);
ActivityRedDotInfo GetRedDotInfo(const std::string& mode);
}  // namespace ActivityRedDotManager
