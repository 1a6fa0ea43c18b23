#pragma once
// The one way to the cloud backend. Each call is one request; what goes wrong comes back as a result, never as an
// exception, and the log hears of it without keys, tokens or what players have saved.
#include <optional>

#include "base/DateTime.h"
#include "base/Json.h"
#include "base/Task.h"

struct LeanCloudUser {
  std::string objectId;
  std::string nickname, avatar;
  std::string shortId;       // by which players name themselves to the support
  std::string sessionToken;  // proves who asks
  bool admin = false;
  bool isBlackList = false;  // the account is blocked
  RECORD(LeanCloudUser, objectId, nickname, avatar, shortId, sessionToken, admin, isBlackList)
};

struct LeanCloudResult {
  static constexpr int ConditionNotMet = 305;
  bool Success = false;
  Json Data;
  int code = 0;  // of the backend's error; 0 when it did not say one
  std::string RawErrorText;
};

namespace LeanCloudService {
bool IsEnabled();                    // the channel names a backend that may be asked
std::string DateText(DateTime utc);  // as the backend reads dates: 2026-07-31T18:05:00.0000000Z

struct SignInAnswer {
  std::optional<LeanCloudUser> user;  // none when the backend did not take the sign-in
  std::string refusal;                // why not; "" when it did not say
};
// Custom data joins what the backend knows of the user.
Task<SignInAnswer> LoginWithThirdParty(std::string platform, Json authData, Json::Object customData);

// Objects of a class that the backend keeps for the user of the token.
Task<LeanCloudResult> CreateObjectAsync(std::string className, Json payload, std::string sessionToken);
Task<LeanCloudResult> QueryObjectsAsync(std::string className, OrderedMap<std::string, std::string> queryParams,
                                        std::string sessionToken);
// Fails with ConditionNotMet when the object that is there does not meet the condition.
Task<LeanCloudResult> UpdateObjectWithConditionDetailedAsync(std::string className, std::string objectId, Json payload,
                                                             Json whereCondition, std::string sessionToken);

// The function's result, asked for in the name of the user who is signed in; none when it failed.
Task<std::optional<Json>> CallCloudFunctionAsync(std::string functionName, Json parameters = Json::Object{});
Task<std::optional<DateTime>> GetServerTimeFromCloudAsync();  // UTC
}  // namespace LeanCloudService
