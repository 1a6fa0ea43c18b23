#include "game/online/TapSDKManager.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

#include "base/Crypto.h"
#include "base/File.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Utf8.h"
#include "engine/net/Http.h"
#include "framework/Localization.h"
#include "framework/Script.h"
#include "game/common/DateUtils.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Item.h"
#include "game/online/AnalyticsManager.h"
#include "game/online/ChannelUtils.h"
#include "game/save/GameSaveStore.h"
#include "game/save/NativeKeyValueStore.h"

namespace {
constexpr size_t LongestMessage = 200;
constexpr char LastVisitKey[] = "community_visit";  // Unix seconds
constexpr double NoticeInterval = 60;               // seconds of game time
constexpr int CompliancePassed = 500;
const std::string FileAddress = "file://";

std::string AccountPath() { return GameSaveStore::folder + "/store-account.json"; }

void KeepAccount(const StoreAccount& account) {
  File::Write(AccountPath(), WriteJson(account));
  std::filesystem::permissions(AccountPath(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

void OpenPage(const std::string& address, const std::string& event) {
  if (address.empty() || !Store.OpenPage(address)) ShowQuickTip("StorePlatform:Offline");
  AnalyticsManager::Instance().LogEvent(event);
}

Json ReadObject(const std::string& text) {  // null when it is none
  try {
    Json read = Json::Parse(text);
    if (read.As<Json::Object>()) return read;
  } catch (const std::exception&) {
  }
  return {};
}

// One code, however it is typed or copied.
std::string InCapitals(std::string_view giftCode) {
  std::string code(Trimmed(giftCode));
  std::ranges::transform(code, code.begin(), [](unsigned char c) { return std::toupper(c); });
  return code;
}

// An answer that names no error has none: the code is used up then, and its goods must arrive.
int ErrorOf(const Json& body) { return body["error"].IsNull() ? 0 : body.Get("error", -1); }
bool IsGranted(const Json& body) { return body.Get("success", false) && ErrorOf(body) == 0; }

// The message of the service, if there is one.
std::string MessageOf(const HttpResponse& response, const Json& body) {
  const bool isRead = body.As<Json::Object>();
  const int error = ErrorOf(body), status = response.status ? response.status : -1;
  if (std::string message = body.Get("message", ""); !message.empty()) return message;
  if (response.failure == HttpFailure::None) {
    if (!isRead) return "Failed to parse API success response.";
    if (IsGranted(body)) return "Gift redeemed successfully.";
    return fmt::format("Gift redemption failed. API Error Code: {}{}", error,
                       body.Get("success", false) ? "" : " (API success flag: false)");
  }
  if (isRead) return fmt::format("API request failed (HTTP Status: {}). API Error Code: {}.", status, error);
  return fmt::format("API request failed: {} (HTTP Status: {}){}{}", response.error, status,
                     response.body.empty() ? "" : ". Non-JSON error response: ", response.body);
}

// Has items that only a newer version knows, or none that can be read.
bool IsForLater(const std::vector<RedeemedItemInfo>& gift) {
  bool isKnown = false;
  for (const RedeemedItemInfo& item : gift) {
    const int id = item.ItemId();
    if (id && !Tables::TbItemBaseInfo.GetOrDefault(id)) return true;
    isKnown |= id != 0;
  }
  return !isKnown;
}

GiftRedemptionResult ReadGift(const HttpResponse& response, const Json& body) {
  GiftRedemptionResult result{.IsSuccess = response.failure == HttpFailure::None && IsGranted(body),
                              .Message = MessageOf(response, body).substr(0, LongestMessage)};
  if (result.IsSuccess)
    for (const Json& item : std::as_const(body)["content_obj"].Items())
      result.RedeemedItems.push_back({item.Get("name", ""), item.Get("number", 0)});
  // The gift is not lost: the service repeats its answer to the same nonce.
  if (result.IsSuccess && IsForLater(result.RedeemedItems))
    return {.Message = "当前使用的版本过低，请下载安装最新版本"};
  return result;
}

Task<> ForgetWhenSaved(std::string nonceKey) {
  co_await NextFrame();  // then the player has the gift
  co_await GameSaveStore::UntilSaved();
  NativeKeyValueStore::DeleteKey(nonceKey);
}
}  // namespace

// ---- Account

void TapSDKManager::InitSDK() {
  if (std::exchange(hasInit, true)) return;
  StartMomentFetchLoop();
}

std::optional<StoreAccount> TapSDKManager::GetTapAccount() {
  std::optional<StoreAccount> account;
  if (isSignedOut) return account;
  try {
    if (File::Exists(AccountPath())) account = FromJson<StoreAccount>(Json::Parse(File::Read(AccountPath())));
  } catch (const std::exception&) {  // its what() may quote the token
    Log::Error("{} cannot be read", AccountPath());
  }
  if (account && (account->openId.empty() || account->accessToken.empty())) account.reset();
  return account;
}

// Never overwrites an existing account file: nothing else opens the player's game, and one that cannot be read may only
// have a typo from editing the nickname.
Task<bool> TapSDKManager::Login() {
  isSignedOut = false;
  if (GetTapAccount()) co_return true;
  if (File::Exists(AccountPath())) {
    ShowAlertDialog("", FormatText(Localization::GetString("StorePlatform:AccountUnreadable"), AccountPath()));
    co_return false;
  }
  Guarded("store-account.json",
          [] { KeepAccount({.openId = Crypto::GuidDigits(), .accessToken = Crypto::Hex(Crypto::RandomBytes(32))}); });
  const bool isKept = GetTapAccount().has_value();
  if (!isKept) ShowQuickTip("GameSaveStore:CannotSave");
  co_return isKept;
}

// The account file stays: nothing else opens the player's game.
void TapSDKManager::LoginOut() {
  isSignedOut = true;
  hasCheckedCompliance = false;
  Store.SetEventUser("");
}

// ---- Gift codes

std::string TapSDKManager::GetGiftApiSign(int64_t timestamp, const std::string& nonceStr,
                                          const std::string& apiClientId) {
  return Crypto::Hex(Crypto::Sha1(std::to_string(timestamp) + nonceStr + apiClientId));
}

std::string TapSDKManager::GenerateNonceString(int length) {
  constexpr std::string_view Characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  constexpr size_t Fair = 256 - 256 % Characters.size();  // higher bytes would favour the first ones
  std::string nonce;
  while (std::ssize(nonce) < length)
    if (const size_t byte = static_cast<unsigned char>(Crypto::RandomBytes(1)[0]); byte < Fair)
      nonce += Characters[byte % Characters.size()];
  return nonce;
}

Task<GiftRedemptionResult> TapSDKManager::RedeemGiftCodeAsync(std::string giftCode, std::string characterId) {
  if (characterId.empty()) {
    Log::Error("Character ID is required for gift redemption with this API.");
    co_return GiftRedemptionResult{.Message = "Character ID is required."};
  }
  const ChannelConfigData& channel = ChannelUtils::Data();
  if (!ChannelUtils::IsSafe(channel.giftCodeBaseUrl))
    co_return GiftRedemptionResult{.Message = "Only https is allowed: " + channel.giftCodeBaseUrl};
  const int64_t timestamp = Util::DateUtils::GetUTCTimeSeconds();
  // Kept until the gift is saved: if the answer gets lost, the service repeats it to the same nonce.
  const std::string nonceKey = "gift_nonce_" + characterId + "_" + InCapitals(giftCode);
  const std::string kept = NativeKeyValueStore::GetString(nonceKey, "");
  const std::string nonce = kept.empty() ? GenerateNonceString(8) : kept;
  NativeKeyValueStore::SetString(nonceKey, nonce);
  NativeKeyValueStore::Save();
  Json request;
  request["client_id"] = channel.storeClientId;
  request["gift_code"] = std::string(Trimmed(giftCode));
  request["character_id"] = std::move(characterId);
  request["nonce_str"] = nonce;
  request["timestamp"] = timestamp;
  request["sign"] = GetGiftApiSign(timestamp, nonce, channel.storeClientId);
  HttpResponse response = co_await HttpCall({.method = "POST",
                                             .url = channel.giftCodeBaseUrl + "/api/v1.0/cdk/game/submit-simple",
                                             .headers = {{"Content-Type", GiftApiContentType}},
                                             .body = request.Write(),
                                             .maxResponseSize = 1 << 20});
  const Json body = ReadObject(response.body);
  GiftRedemptionResult result = ReadGift(response, body);
  if (result.IsSuccess) ForgetWhenSaved(nonceKey);
  if (kept.empty() && !body.Get("success", true)) NativeKeyValueStore::DeleteKey(nonceKey);  // nothing was given
  result.Number = "gift-" + nonce;
  co_return result;
}

// ---- Community

void TapSDKManager::TaptapRate() { OpenPage(ChannelUtils::Data().reviewUrl, "TapRate"); }
void TapSDKManager::ShowMoment() {
  NativeKeyValueStore::SetString(LastVisitKey, std::to_string(Util::DateUtils::GetUTCTimeSeconds()));
  OpenPage(ChannelUtils::Data().communityUrl, "TapMoment");
}

Task<> TapSDKManager::StartMomentFetchLoop() {
  StopMomentFetchLoop();
  co_await CancelWith(&momentFetch);
  const std::string& community = ChannelUtils::Data().communityUrl;
  while (!community.empty()) {
    HttpResponse response =
        co_await HttpCall({.url = community + "/notice?since=" + NativeKeyValueStore::GetString(LastVisitKey, "0"),
                           .maxResponseSize = 1 << 10});
    if (response.failure == HttpFailure::None && ParseMomentNoticeHasNew(response.body)) m_hasNewMomentNotice = true;
    co_await Delay(NoticeInterval);
  }
}
bool TapSDKManager::ParseMomentNoticeHasNew(const std::string& msg) {
  const auto number = [](const std::string& text) {
    int value = 0;
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && rest == text.data() + text.size() ? std::optional(value) : std::nullopt;
  };
  if (const std::optional<int> count = number(msg)) return *count > 0;
  const Json report = ReadObject(msg);
  const auto text = [&report](const char* member) {
    const Json& value = report[member];
    const auto* words = value.As<std::string>();
    return words ? *words : value.Write();
  };
  std::string hasNotice = text("hasNotice");
  std::ranges::transform(hasNotice, hasNotice.begin(), [](unsigned char c) { return std::tolower(c); });
  if (hasNotice == "true" || hasNotice == "false") return hasNotice == "true";
  return number(text("count")).value_or(0) > 0;
}

Task<std::string> TapSDKManager::CaptureScreenshotAsync(std::string fileName, Referable* cancellation) {
  if (cancellation) co_await CancelWith(cancellation);
  co_await FrameEnd();
  if (fileName.empty()) {
    std::string time = Util::DateUtils::GetLocalServerTime().ToText().substr(0, 19);  // 2026-07-31T18:05:00
    std::erase_if(time, [](char c) { return c == '-' || c == ':'; });
    std::ranges::replace(time, 'T', '_');
    fileName = "moment_" + time + ".png";
  }
  const std::string path = File::Inside(GameSaveStore::folder, fileName);
  bool isSaved = false;
  if (Store.TakePicture) isSaved = co_await Store.TakePicture(path);
  co_return isSaved ? FileAddress + path : "";
}
void TapSDKManager::PublishMoment(const std::string& content, const std::vector<std::string>& imageFileUris) {
  if (Store.PublishMoment) return Store.PublishMoment(content, imageFileUris);
  const std::string saved = Localization::GetString("StorePlatform:PictureSaved");
  for (const std::string& image : imageFileUris)
    ShowQuickTipText(FormatText(saved, image.substr(FileAddress.size())), QuickTip::News);
}
Task<> TapSDKManager::PublishScreenshotAsync(std::string content, Referable* cancellation) {
  const std::string image = co_await CaptureScreenshotAsync("", cancellation);
  if (image.empty()) co_return ShowQuickTip("StorePlatform:PublishFailed");
  PublishMoment(content, {image});
}

// ---- Age

void TapSDKManager::StartCheckCompliance(std::string_view) {
  hasCheckedCompliance = false;
  ComplianceCallback(CompliancePassed);
}
void TapSDKManager::ComplianceCallback(int code, const std::string& message) {
  switch (code) {
    case CompliancePassed:
      hasCheckedCompliance = true;
      return Log::Info("合规认证通过，允许进入游戏");
    case 1000:
    case 1001:
    case 9002:
      Log::Warning("合规认证失败或中断，code={}，error={}", code, message);
      return ShowDialogNoClose("", "StorePlatform:AgeNotChecked");
    case 1100:
      Log::Warning("当前用户因年龄限制无法进入游戏");
      return restrictActionList.Call(EVENT_TYPE_AGE_RESTRICT);
    case 1200:
      Log::Warning("合规认证数据请求失败，网络异常或应用信息错误");
      return restrictActionList.Call(EVENT_TYPE_NETWORK_ERROR);
    default:
      return Log::Info("合规认证回调，code={}，error={}", code, message);
  }
}

Subscription TapSDKManager::RegisterListener(CallbackList<int>::Callback action) {
  Log::Info("register anit ui");
  return restrictActionList.Add(std::move(action));
}
void TapSDKManager::UnRegisterListener(Subscription& listener) {
  Log::Info("移除监听");
  listener = {};
}

// age 1000: the platform answers the age check with that code
SCRIPT_VERB(age, args) {
  TapSDKManager::Instance().ComplianceCallback(args.Next<int>());
  co_return;
}
