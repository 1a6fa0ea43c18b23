#pragma once
// The store platform for UI windows. Check that a hook is set before calling it: until then that part of the platform
// cannot be reached, and hooks that return a task throw.
#include <charconv>
#include <string>
#include <vector>

#include "base/Hook.h"
#include "base/Record.h"
#include "base/Task.h"

struct RedeemedItemInfo {
  std::string Name;  // an item id
  int Number = 0;

  int ItemId() const {  // 0 when the name is no number
    int id = 0;
    const char* end = Name.data() + Name.size();
    return std::from_chars(Name.data(), end, id).ptr == end ? id : 0;
  }
};
struct GiftRedemptionResult {
  bool IsSuccess = false;
  std::string Message;  // what the store says about it
  std::vector<RedeemedItemInfo> RedeemedItems;
  std::string Number;  // of this redemption: the service repeats an answer that may have got lost
};

// One unit of a product that was paid for. The store keeps it until the game confirms that the player has it.
struct PaidTrade {
  std::string Number;  // never given twice
  std::string ProductId;
  RECORD(PaidTrade, Number, ProductId)
};
enum class PaymentResult { Paid, Cancelled, Refused, Failed, Silent };  // Cancelled: by the player

struct StorePlatform {
  Hook<Task<bool>()> SignIn;             // shows the platform's own page; whether an account is signed in afterwards
  Hook<Task<std::string>()> GetUnionId;  // of the account that is signed in; "" without one
  Hook<void(const std::string& shortId)> SetEventUser;  // whose events the platform counts; "" once signed out
  Hook<Task<GiftRedemptionResult>(std::string giftCode, std::string characterId)> RedeemGiftCode;

  // Asks the player to pay for one unit. Always ends: with Silent when no answer comes in time. If that payment went
  // through after all, GetUnconfirmedTrades returns it.
  Hook<Task<PaymentResult>(std::string productId)> Pay;
  Hook<Task<std::vector<PaidTrade>>()> GetUnconfirmedTrades;
  Hook<void(std::string tradeNumber)> ConfirmTrade;

  // Posts a text with pictures to the platform's community.
  Hook<void(const std::string& content, const std::vector<std::string>& imageFileUris)> PublishMoment;

  // What a computer has in place of the platform's pages.
  Hook<bool(const std::string& address)> OpenPage;  // in the browser; false when there is none
  Hook<Task<bool>(std::string path)> TakePicture;   // of the screen, as PNG
};
inline StorePlatform Store;
