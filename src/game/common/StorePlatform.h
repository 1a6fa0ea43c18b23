#pragma once
// What windows ask of the store platform. The service that speaks to it gives the hooks; as long as it has not, the
// store cannot be reached.
#include <string>
#include <vector>

#include "base/Hook.h"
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
  Hook<Task<bool>()> SignIn;             // shows the platform's own page; whether an account is signed in afterwards
  Hook<Task<std::string>()> GetUnionId;  // of the account that is signed in; "" without one
  Hook<Task<GiftRedemptionResult>(std::string giftCode, std::string characterId)> RedeemGiftCode;
};
inline StorePlatform Store;
