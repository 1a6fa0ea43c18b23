#pragma once
// All requests to the cloud backend go through here, one for each call. Errors are returned, never thrown, and logged
// without keys, tokens or saved data.
#include <optional>

#include "base/DateTime.h"
#include "base/Json.h"
#include "base/Task.h"

struct LeanCloudUser {
  std::string objectId;
  std::string nickname, avatar;
  std::string shortId;       // the id that players give to the support
  std::string sessionToken;  // authenticates requests
  bool admin = false;
  bool isBlackList = false;  // the account is blocked
  RECORD(LeanCloudUser, objectId, nickname, avatar, shortId, sessionToken, admin, isBlackList)
};

struct LeanCloudResult {
  static constexpr int ConditionNotMet = 305;
  bool Success = false;
  Json Data;
  int code = 0;  // of the backend's error; 0 when it gave none
  std::string RawErrorText;
};

namespace LeanCloudService {
bool IsEnabled();                    // the channel names a backend and enables it
std::string DateText(DateTime utc);  // as the backend reads dates: 2026-07-31T18:05:00.0000000Z

struct SignInResult {
  std::optional<LeanCloudUser> user;  // none when the sign-in failed
  std::string refusal;                // the reason; "" when none was given
};
// Custom data is stored with the user.
Task<SignInResult> LoginWithThirdParty(std::string platform, Json authData, Json::Object customData);

// Objects of a class that the backend keeps for the user of the token.
Task<LeanCloudResult> CreateObjectAsync(std::string className, Json payload, std::string sessionToken);
Task<LeanCloudResult> QueryObjectsAsync(std::string className, OrderedMap<std::string, std::string> queryParams,
                                        std::string sessionToken);
// Fails with ConditionNotMet when the stored object does not meet the condition.
Task<LeanCloudResult> UpdateObjectWithConditionDetailedAsync(std::string className, std::string objectId, Json payload,
                                                             Json whereCondition, std::string sessionToken);

// Calls the function as the signed-in user; none when it failed.
Task<std::optional<Json>> CallCloudFunctionAsync(std::string functionName, Json parameters = Json::Object{});
Task<std::optional<DateTime>> GetServerTimeFromCloudAsync();  // UTC
}  // namespace LeanCloudService
