#include "game/online/TapSDKManager.h"

#include <filesystem>

#include "base/Crypto.h"
#include "base/File.h"
#include "base/Json.h"
#include "engine/net/Http.h"
#include "framework/Windows.h"
#include "game/common/DateUtils.h"
#include "game/common/ShowQuickTip.h"
#include "game/online/AnalyticsManager.h"
#include "game/online/ChannelUtils.h"
#include "game/player/GameSaveStore.h"

namespace {
constexpr size_t LongestMessage = 200;

std::string AccountPath() { return GameSaveStore::folder + "/store-account.json"; }

void KeepAccount(const StoreAccount& account) {
  File::Write(AccountPath(), WriteJson(account));
  std::filesystem::permissions(AccountPath(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

void OpenPage(const std::string& event) {
  ShowQuickTip("StorePlatform:Offline");
  AnalyticsManager::Instance().LogEvent(event);
}

// What the service sends is shown in a label: it brings no markup.
std::string Shown(std::string message) {
  std::erase(message, '<');
  return message.substr(0, LongestMessage);
}

GiftRedemptionResult ReadGift(const HttpAnswer& answer) {
  Json body;
  try {
    body = Json::Parse(answer.body);
  } catch (const std::exception&) {
  }
  const int error = body.Get("error", -1);
  GiftRedemptionResult result{
      .IsSuccess = answer.failure == HttpFailure::None && body.Get("success", false) && error == 0,
      .Message = Shown(body.Get("message", ""))};
  if (result.IsSuccess) {
    for (const Json& item : std::as_const(body)["content_obj"].Items())
      result.RedeemedItems.push_back({item.Get("name", ""), item.Get("number", 0)});
  } else if (result.Message.empty()) {
    result.Message = answer.status == 0 ? fmt::format("API request failed: {}", answer.error)
                                        : fmt::format("Gift redemption failed. API Error Code: {}", error);
  }
  return result;
}
}  // namespace

// ---- Account

std::optional<StoreAccount> TapSDKManager::GetTapAccount() {
  std::optional<StoreAccount> account;
  if (File::Exists(AccountPath()))
    Guarded("store-account.json", [&] { account = FromJson<StoreAccount>(Json::Parse(File::Read(AccountPath()))); });
  if (account && (account->openId.empty() || account->accessToken.empty())) account.reset();
  return account;
}

Task<bool> TapSDKManager::Login() {
  if (!GetTapAccount())
    KeepAccount({.openId = Crypto::GuidDigits(), .accessToken = Crypto::Hex(Crypto::RandomBytes(32))});
  co_return true;
}

Task<StoreAccount> TapSDKManager::WaitForAccount() {
  while (true) {
    if (auto account = GetTapAccount()) co_return *account;
    co_await NextFrame();
    const auto& login = Windows::Named("UILogin");
    co_await Windows::OpenAndWait(login);
    co_await Until([&login] { return !Windows::IsOpen(login); });
  }
}

// ---- Gift codes

std::string TapSDKManager::GetGiftApiSign(int64_t timestamp, const std::string& nonceStr,
                                          const std::string& apiClientId) {
  return Crypto::Hex(Crypto::Sha1(std::to_string(timestamp) + nonceStr + apiClientId));
}

Task<GiftRedemptionResult> TapSDKManager::RedeemGiftCodeAsync(std::string giftCode, std::string characterId) {
  if (characterId.empty()) co_return GiftRedemptionResult{.Message = "Character ID is required."};
  const ChannelConfigData& channel = ChannelUtils::Data();
  const int64_t timestamp = Util::DateUtils::GetUTCTimeSeconds();
  const std::string nonce = Crypto::GuidDigits().substr(0, 8);
  Json request;
  request["client_id"] = channel.storeClientId;
  request["gift_code"] = std::move(giftCode);
  request["character_id"] = std::move(characterId);
  request["nonce_str"] = nonce;
  request["timestamp"] = timestamp;
  request["sign"] = GetGiftApiSign(timestamp, nonce, channel.storeClientId);
  HttpAnswer answer = co_await HttpCall({.method = "POST",
                                         .url = channel.giftCodeBaseUrl + "/api/v1.0/cdk/game/submit-simple",
                                         .headers = {{"Content-Type", "application/json"}},
                                         .body = request.Write(),
                                         .longestAnswer = 1 << 20});
  co_return ReadGift(answer);
}

// ---- Community

void TapSDKManager::TaptapRate() { OpenPage("TapRate"); }
void TapSDKManager::ShowMoment() { OpenPage("TapMoment"); }
Task<> TapSDKManager::PublishScreenshotAsync(std::string) {
  ShowQuickTip("StorePlatform:PublishFailed");
  co_return;
}
