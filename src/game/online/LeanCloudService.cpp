#include "game/online/LeanCloudService.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/net/Http.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"

namespace {
const std::string USERS_ENDPOINT = "/1.1/users", CLASSES_ENDPOINT = "/1.1/classes",
                  FUNCTIONS_ENDPOINT = "/1.1/functions";
constexpr size_t MaxResponseSize = 16 << 20, LongestErrorText = 200, LongestAnswer = 500;

// Ids and names that become part of an address.
bool IsPlain(std::string_view name) {
  return !name.empty() &&
         std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
}
const std::string& Api() { return ChannelUtils::Data().leanCloudApiBaseUrl; }
// "", which nothing is sent to, when a name could lead elsewhere.
std::string AddressOf(std::string url, std::initializer_list<std::string> names) {
  for (const std::string& name : names) url += "/" + name;
  return std::ranges::all_of(names, IsPlain) ? url : "";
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
std::string BuildQueryString(const LeanCloudService::Query& queryParams) {
  std::string query;
  for (const auto& [name, value] : queryParams)
    query += (query.empty() ? "?" : "&") + Escape(name) + "=" + Escape(value);
  return query;
}

LeanCloudResult ReadResponse(const HttpResponse& response, const std::string& method, const std::string& url) {
  Json body;
  bool isJson = true;
  try {
    body = Json::Parse(response.body);
  } catch (const std::exception&) {  // its what() may quote the answer
    isJson = false;
  }
  if (response.failure == HttpFailure::None) {
    if (isJson) return LeanCloudResult::CreateSuccess(std::move(body));
    Log::Error("[LeanCloud] {} JSON Parse Failed: {} bytes from {}", method, response.body.size(), url);
    return LeanCloudResult::CreateError("JSON解析失败");
  }
  if (!isJson || !body.As<Json::Object>()) {
    std::string text = fmt::format("HTTP Error {}: {}", response.status, response.error);
    // One that broke off may hold a token.
    if (response.failure == HttpFailure::Status) text += " - " + response.body.substr(0, LongestAnswer);
    return LeanCloudResult::CreateError(std::move(text));
  }
  LeanCloudError error{body.Get("code", 0), body.Get("error", "").substr(0, LongestErrorText)};
  Log::Error("[LeanCloud] LeanCloud Error {}: {} (HTTP {}).url:{}", error.code, error.error, response.status, url);
  return LeanCloudResult::CreateError(std::move(error), response.body);
}

Task<LeanCloudResult> Send(std::string method, std::string url, std::string body, std::string sessionToken,
                           double timeLimit = LeanCloudService::UsualTimeLimit) {
  if (!LeanCloudService::IsEnabled()) co_return LeanCloudResult::CreateError("服务已禁用");
  if (!ChannelUtils::IsSafe(url)) co_return LeanCloudResult::CreateError("Only https is allowed: " + url);
  const ChannelConfigData& channel = ChannelUtils::Data();
  HttpRequest request{.method = method,
                      .url = url,
                      .headers = {{"X-LC-Id", channel.leanCloudAppId},
                                  {"X-LC-Key", channel.leanCloudAppKey},
                                  {"Content-Type", "application/json"}},
                      .body = std::move(body),
                      .timeLimit = timeLimit,
                      .maxResponseSize = MaxResponseSize};
  if (!sessionToken.empty()) request.headers.emplace_back("X-LC-Session", std::move(sessionToken));
  HttpResponse response = co_await HttpCall(std::move(request));
  co_return ReadResponse(response, method, url);
}
}  // namespace

bool LeanCloudService::IsEnabled() {
  const ChannelConfigData& channel = ChannelUtils::Data();
  return channel.enableLeanCloud && !channel.leanCloudAppId.empty() && !channel.leanCloudAppKey.empty() &&
         !channel.leanCloudApiBaseUrl.empty();
}

std::string LeanCloudService::DateText(DateTime utc) {
  return fmt::format("{}.{:07}Z", utc.ToText().substr(0, 19), utc.ticks % TimeSpan::PerSecond);
}
DateTime LeanCloudDate::ToDateTime() const {
  DateTime time;
  DateTime::FromText(iso, time);
  return time;
}

// ---- Requests

Task<LeanCloudService::Answer> LeanCloudService::GetAsync(std::string url, std::string sessionToken,
                                                          Query queryParams) {
  LeanCloudResult result = co_await Send("GET", url + BuildQueryString(queryParams), "", std::move(sessionToken));
  co_return Answer{result.Success, std::move(result.Data)};
}
Task<LeanCloudService::Answer> LeanCloudService::PostAsync(std::string url, Json payload, std::string sessionToken) {
  LeanCloudResult result = co_await PostDetailedAsync(std::move(url), std::move(payload), std::move(sessionToken));
  co_return Answer{result.Success, std::move(result.Data)};
}
Task<LeanCloudService::Answer> LeanCloudService::PutAsync(std::string url, Json payload, std::string sessionToken) {
  LeanCloudResult result = co_await PutDetailedAsync(std::move(url), std::move(payload), std::move(sessionToken));
  co_return Answer{result.Success, result.Error ? Json::Parse(result.RawErrorText) : std::move(result.Data)};
}
Task<LeanCloudResult> LeanCloudService::PostDetailedAsync(std::string url, Json payload, std::string sessionToken,
                                                          double timeLimit) {
  return Send("POST", std::move(url), payload.Write(), std::move(sessionToken), timeLimit);
}
Task<LeanCloudResult> LeanCloudService::PutDetailedAsync(std::string url, Json payload, std::string sessionToken,
                                                         double timeLimit) {
  return Send("PUT", std::move(url), payload.Write(), std::move(sessionToken), timeLimit);
}

// ---- Users

Task<LeanCloudService::SignInResult> LeanCloudService::LoginWithThirdParty(std::string platform, Json authData,
                                                                           Json::Object customData) {
  Json body;
  body["authData"][platform] = std::move(authData);
  for (auto& [name, value] : customData) body[name] = value;
  LeanCloudResult result = co_await PostDetailedAsync(Api() + USERS_ENDPOINT, std::move(body), "");
  const LeanCloudError refusal = result.Error.value_or(LeanCloudError());
  std::string why = result.Error ? refusal.error : result.RawErrorText;
  if (result.Success) {
    try {
      LeanCloudUser user = FromJson<LeanCloudUser>(result.Data);
      if (IsPlain(user.objectId)) co_return SignInResult{std::move(user)};
      why = "the answer has no valid user id";
    } catch (const std::exception&) {
      why = "the answer does not describe a user";
    }
  }
  Log::Error("[LeanCloud] An exception occurred: {}", why);
  co_return SignInResult{.refusal = refusal.code ? refusal.error : ""};
}

Task<bool> LeanCloudService::UpdateUserAsync(std::string userId, Json updateData, std::string sessionToken) {
  if (!IsEnabled() || userId.empty() || sessionToken.empty() || updateData.IsEmpty()) {
    Log::Error("[LeanCloud] UpdateUserAsync: Service disabled or missing userId, sessionToken, or updateData.");
    co_return false;
  }
  const Answer answer =
      co_await PutAsync(AddressOf(Api() + USERS_ENDPOINT, {userId}), std::move(updateData), std::move(sessionToken));
  if (!answer.first) Log::Error("[LeanCloud] Failed to update user '{}'.", userId);
  co_return answer.first;
}

// ---- Objects

std::string LeanCloudService::GetClassesEndpoint() { return CLASSES_ENDPOINT; }

Task<LeanCloudResult> LeanCloudService::CreateObjectAsync(std::string className, Json payload,
                                                          std::string sessionToken) {
  return PostDetailedAsync(AddressOf(Api() + CLASSES_ENDPOINT, {className}), std::move(payload),
                           std::move(sessionToken), UploadTimeLimit);
}
Task<LeanCloudResult> LeanCloudService::QueryObjectsAsync(std::string className, Query queryParams,
                                                          std::string sessionToken) {
  return Send("GET", AddressOf(Api() + CLASSES_ENDPOINT, {className}) + BuildQueryString(queryParams), "",
              std::move(sessionToken));
}
Task<LeanCloudService::Answer> LeanCloudService::UpdateObjectAsync(std::string className, std::string objectId,
                                                                   Json payload, std::string sessionToken) {
  return PutAsync(AddressOf(Api() + CLASSES_ENDPOINT, {className, objectId}), std::move(payload),
                  std::move(sessionToken));
}
Task<LeanCloudService::Answer> LeanCloudService::UpdateObjectWithConditionAsync(std::string className,
                                                                                std::string objectId, Json payload,
                                                                                Json whereCondition,
                                                                                std::string sessionToken) {
  return PutAsync(AddressOf(Api() + CLASSES_ENDPOINT, {className, objectId}) +
                      BuildQueryString({{"where", whereCondition.Write()}}),
                  std::move(payload), std::move(sessionToken));
}
Task<LeanCloudResult> LeanCloudService::UpdateObjectWithConditionDetailedAsync(std::string className,
                                                                               std::string objectId, Json payload,
                                                                               Json whereCondition,
                                                                               std::string sessionToken) {
  return PutDetailedAsync(AddressOf(Api() + CLASSES_ENDPOINT, {className, objectId}) +
                              BuildQueryString({{"where", whereCondition.Write()}}),
                          std::move(payload), std::move(sessionToken), UploadTimeLimit);
}

// ---- Functions

Task<std::optional<Json>> LeanCloudService::CallCloudFunctionAsync(std::string functionName, Json parameters,
                                                                   std::string sessionToken) {
  const double start = Time.real;
  const std::string& engine = ChannelUtils::Data().leanCloudEngineBaseUrl;
  if (!IsEnabled()) co_return std::nullopt;
  if (engine.empty()) {
    Log::Error("LeanCloud Engine URL (LEANCLOUD_ENGINE_BASE_URL) is not configured in the channel settings!");
    co_return std::nullopt;
  }
  if (sessionToken.empty()) sessionToken = AuthManager::SessionToken();
  LeanCloudResult result = co_await PostDetailedAsync(AddressOf(engine + FUNCTIONS_ENDPOINT, {functionName}),
                                                      std::move(parameters), std::move(sessionToken));
  if (result.Success && result.Data.As<Json::Object>()) co_return std::as_const(result.Data)["result"];
  std::string detail = result.RawErrorText.empty() ? "未知错误" : result.RawErrorText;
  if (result.Error) detail = fmt::format("Code:{}, Message:{}", result.Error->code, result.Error->error);
  Log::Error("[LeanCloud] Cloud Function '{}' call failed. Detail: {}. Time:{:.2f}", functionName, detail,
             Time.real - start);
  co_return std::nullopt;
}

Task<std::optional<DateTime>> LeanCloudService::GetServerTimeFromCloudAsync() {
  std::optional<Json> milliseconds = co_await CallCloudFunctionAsync("getServerTime");
  if (!milliseconds || !milliseconds->As<int64_t>()) co_return std::nullopt;
  co_return DateTime(DateTime::UnixStart + *milliseconds->As<int64_t>() * (TimeSpan::PerSecond / 1000));
}

Task<bool> LeanCloudService::LogAnalyticsEventsAsync(Json::Array events) {
  const std::optional<Json> answer =
      co_await CallCloudFunctionAsync("logEvent", Json::Object{{"events", std::move(events)}});
  co_return answer.has_value();
}
