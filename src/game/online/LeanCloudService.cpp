#include "game/online/LeanCloudService.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/net/Http.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"

namespace {
// Seconds of real time. The game's start waits for some answers; a save is large, and nothing waits for it.
constexpr double TimeLimit = 15, UploadTimeLimit = 60;
constexpr size_t MaxResponseSize = 16 << 20, LongestErrorText = 200;

// Ids and names that become part of an address.
bool IsPlain(std::string_view name) {
  return !name.empty() &&
         std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
}

std::string Escape(std::string_view text) {
  constexpr std::string_view Reserved = "@&;:<>=?/!#%+$,{}|^[]\"'\\`";
  std::string escaped;
  for (unsigned char c : text) {
    if (c == ' ')
      escaped += '+';
    else if (c < 0x21 || c > 0x7E || Reserved.find(static_cast<char>(c)) != Reserved.npos)
      escaped += fmt::format("%{:02x}", c);
    else
      escaped += static_cast<char>(c);
  }
  return escaped;
}

LeanCloudResult Failed(std::string text, int code = 0) { return {.code = code, .RawErrorText = std::move(text)}; }

LeanCloudResult ReadResponse(const HttpResponse& response, const std::string& place) {
  Json body;
  bool isJson = true;
  try {
    body = Json::Parse(response.body);
  } catch (const std::exception&) {  // its what() may quote the answer
    isJson = false;
  }
  if (response.failure == HttpFailure::None) {
    if (isJson) return {.Success = true, .Data = std::move(body)};
    Log::Error("[LeanCloud] JSON Parse Failed: {} bytes from {}", response.body.size(), place);
    return Failed("JSON解析失败");
  }
  if (!isJson || !body.As<Json::Object>())
    return Failed(fmt::format("HTTP Error {}: {}", response.status, response.error));
  const int code = body.Get("code", 0);
  std::string text = body.Get("error", "").substr(0, LongestErrorText);
  // Two devices that save at the same time are no error.
  if (code != LeanCloudResult::ConditionNotMet)
    Log::Error("[LeanCloud] LeanCloud Error {}: {} (HTTP {}).url:{}", code, text, response.status, place);
  return Failed(std::move(text), code);
}

Task<LeanCloudResult> Send(std::string method, std::string base, std::string path, std::string query, std::string body,
                           std::string sessionToken, double timeLimit = TimeLimit) {
  if (!LeanCloudService::IsEnabled()) co_return Failed("服务已禁用");
  if (!ChannelUtils::IsSafe(base)) co_return Failed("Only https is allowed: " + base);
  const ChannelConfigData& channel = ChannelUtils::Data();
  HttpRequest request{.method = std::move(method),
                      .url = base + path + (query.empty() ? "" : "?" + query),
                      .headers = {{"X-LC-Id", channel.leanCloudAppId},
                                  {"X-LC-Key", channel.leanCloudAppKey},
                                  {"Content-Type", "application/json"}},
                      .body = std::move(body),
                      .timeLimit = timeLimit,
                      .maxResponseSize = MaxResponseSize};
  if (!sessionToken.empty()) request.headers.emplace_back("X-LC-Session", std::move(sessionToken));
  HttpResponse response = co_await HttpCall(std::move(request));
  co_return ReadResponse(response, base + path);
}
const std::string& Api() { return ChannelUtils::Data().leanCloudApiBaseUrl; }
}  // namespace

bool LeanCloudService::IsEnabled() {
  const ChannelConfigData& channel = ChannelUtils::Data();
  return channel.enableLeanCloud && !channel.leanCloudAppId.empty() && !channel.leanCloudAppKey.empty() &&
         !channel.leanCloudApiBaseUrl.empty();
}

std::string LeanCloudService::DateText(DateTime utc) {
  return fmt::format("{}.{:07}Z", utc.ToText().substr(0, 19), utc.ticks % TimeSpan::PerSecond);
}

Task<LeanCloudService::SignInResult> LeanCloudService::LoginWithThirdParty(std::string platform, Json authData,
                                                                           Json::Object customData) {
  Json body;
  body["authData"][platform] = std::move(authData);
  for (auto& [name, value] : customData) body[name] = value;
  LeanCloudResult result = co_await Send("POST", Api(), "/1.1/users", "", body.Write(), "");
  if (result.Success) {
    try {
      LeanCloudUser user = FromJson<LeanCloudUser>(result.Data);
      if (IsPlain(user.objectId)) co_return SignInResult{std::move(user)};
      result.RawErrorText = "the answer has no valid user id";
    } catch (const std::exception&) {
      result.RawErrorText = "the answer does not describe a user";
    }
  }
  Log::Error("[LeanCloud] An exception occurred: {}", result.RawErrorText);
  co_return SignInResult{.refusal = result.code ? result.RawErrorText : ""};
}

Task<LeanCloudResult> LeanCloudService::CreateObjectAsync(std::string className, Json payload,
                                                          std::string sessionToken) {
  if (!IsPlain(className)) co_return Failed("invalid class name: " + className);
  co_return co_await Send("POST", Api(), "/1.1/classes/" + className, "", payload.Write(), std::move(sessionToken),
                          UploadTimeLimit);
}
Task<LeanCloudResult> LeanCloudService::QueryObjectsAsync(std::string className,
                                                          OrderedMap<std::string, std::string> queryParams,
                                                          std::string sessionToken) {
  if (!IsPlain(className)) co_return Failed("invalid class name: " + className);
  std::string query;
  for (const auto& [name, value] : queryParams)
    query += (query.empty() ? "" : "&") + Escape(name) + "=" + Escape(value);
  co_return co_await Send("GET", Api(), "/1.1/classes/" + className, query, "", std::move(sessionToken));
}
Task<LeanCloudResult> LeanCloudService::UpdateObjectWithConditionDetailedAsync(std::string className,
                                                                               std::string objectId, Json payload,
                                                                               Json whereCondition,
                                                                               std::string sessionToken) {
  if (!IsPlain(className) || !IsPlain(objectId))
    co_return Failed("invalid class name or object id: " + className + "/" + objectId);
  co_return co_await Send("PUT", Api(), "/1.1/classes/" + className + "/" + objectId,
                          "where=" + Escape(whereCondition.Write()), payload.Write(), std::move(sessionToken),
                          UploadTimeLimit);
}

Task<std::optional<Json>> LeanCloudService::CallCloudFunctionAsync(std::string functionName, Json parameters) {
  const double start = Time.real;
  const std::string& engine = ChannelUtils::Data().leanCloudEngineBaseUrl;
  if (!IsEnabled() || !IsPlain(functionName)) co_return std::nullopt;
  if (engine.empty()) {
    Log::Error("LeanCloud Engine URL (LEANCLOUD_ENGINE_BASE_URL) is not configured in the channel settings!");
    co_return std::nullopt;
  }
  LeanCloudResult result = co_await Send("POST", engine, "/1.1/functions/" + functionName, "", parameters.Write(),
                                         AuthManager::SessionToken());
  if (result.Success && result.Data.As<Json::Object>()) co_return std::as_const(result.Data)["result"];
  Log::Error("[LeanCloud] Cloud Function '{}' call failed. Detail: Code:{}, Message:{}. Time:{:.2f}", functionName,
             result.code, result.RawErrorText.empty() ? "未知错误" : result.RawErrorText, Time.real - start);
  co_return std::nullopt;
}

Task<std::optional<DateTime>> LeanCloudService::GetServerTimeFromCloudAsync() {
  std::optional<Json> milliseconds = co_await CallCloudFunctionAsync("getServerTime");
  if (!milliseconds || !milliseconds->As<int64_t>()) co_return std::nullopt;
  co_return DateTime(DateTime::UnixStart + *milliseconds->As<int64_t>() * (TimeSpan::PerSecond / 1000));
}
