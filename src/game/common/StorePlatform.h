#pragma once
// What windows ask of the store platform. The service that speaks to it puts its functions here; as long as nobody has,
// the store cannot be reached.
#include <string>
#include <vector>

#include "base/Task.h"

struct RedeemedItemInfo {
  std::string Name;  // an item id
  int Number = 0;
};
struct GiftRedemptionResult {
  bool IsSuccess = false;
  std::string Message;  // why not, as the store says it
  std::vector<RedeemedItemInfo> RedeemedItems;
};

struct StorePlatform {
  Task<bool> (*SignIn)() = nullptr;  // shows the platform's own page; whether an account is signed in afterwards
  Task<std::string> (*GetUnionId)() = nullptr;  // of the account that is signed in; "" without one
  Task<GiftRedemptionResult> (*RedeemGiftCode)(std::string giftCode, std::string characterId) = nullptr;
};
inline StorePlatform Store;
