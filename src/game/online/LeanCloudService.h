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

// As the backend writes them.
struct LeanCloudDate {
  std::string Type = "Date", iso;  // 2026-07-31T18:05:00.0000000Z
  DateTime ToDateTime() const;     // UTC; never when it is none
  static constexpr SavedAs Saved[] = {{"Type", "__type"}};
  RECORD(LeanCloudDate, Type, iso)
};
struct LCUserPoint {
  std::string Type = "Pointer", className = "_User", objectId;
  static constexpr SavedAs Saved[] = {{"Type", "__type"}};
  RECORD(LCUserPoint, Type, className, objectId)
};

struct LeanCloudError {
  int code = 0;
  std::string error;
};

struct LeanCloudResult {
  bool Success = false;
  Json Data;
  std::optional<LeanCloudError> Error;  // the backend's own; none when it gave none
  std::string RawErrorText;             // that error as it came, or what went wrong

  static LeanCloudResult CreateSuccess(Json data) { return {.Success = true, .Data = std::move(data)}; }
  static LeanCloudResult CreateError(std::string rawErrorText) { return {.RawErrorText = std::move(rawErrorText)}; }
  static LeanCloudResult CreateError(LeanCloudError error, std::string rawErrorText) {
    return {.Error = std::move(error), .RawErrorText = std::move(rawErrorText)};
  }
};

namespace LeanCloudService {
bool IsEnabled();                    // the channel names a backend and enables it
std::string DateText(DateTime utc);  // as the backend reads dates: 2026-07-31T18:05:00.0000000Z

// ---- Requests to any address of the backend; the functions below use them. A session token may be "".

using Query = OrderedMap<std::string, std::string>;
using Answer = std::pair<bool, Json>;   // whether it succeeded, and what the backend says
constexpr double UsualTimeLimit = 15;   // seconds of real time: the game's start waits for some answers
constexpr double UploadTimeLimit = 60;  // a save is large, and nothing waits for it

Task<Answer> GetAsync(std::string url, std::string sessionToken, Query queryParams = {});
Task<Answer> PostAsync(std::string url, Json payload, std::string sessionToken);
Task<Answer> PutAsync(std::string url, Json payload, std::string sessionToken);  // also brings the error it got
Task<LeanCloudResult> PostDetailedAsync(std::string url, Json payload, std::string sessionToken,
                                        double timeLimit = UsualTimeLimit);
Task<LeanCloudResult> PutDetailedAsync(std::string url, Json payload, std::string sessionToken,
                                       double timeLimit = UsualTimeLimit);

// ---- Users

struct SignInResult {
  std::optional<LeanCloudUser> user;  // none when the sign-in failed
  std::string refusal;                // the reason; "" when none was given
};
// Custom data is stored with the user.
Task<SignInResult> LoginWithThirdParty(std::string platform, Json authData, Json::Object customData);
Task<bool> UpdateUserAsync(std::string userId, Json updateData, std::string sessionToken);

// ---- Objects of a class that the backend keeps for the user of the token

std::string GetClassesEndpoint();
Task<LeanCloudResult> CreateObjectAsync(std::string className, Json payload, std::string sessionToken);
Task<LeanCloudResult> QueryObjectsAsync(std::string className, Query queryParams, std::string sessionToken);
Task<Answer> UpdateObjectAsync(std::string className, std::string objectId, Json payload, std::string sessionToken);
// Fail with the code 305 when the stored object does not meet the condition.
Task<Answer> UpdateObjectWithConditionAsync(std::string className, std::string objectId, Json payload,
                                            Json whereCondition, std::string sessionToken);
Task<LeanCloudResult> UpdateObjectWithConditionDetailedAsync(std::string className, std::string objectId, Json payload,
                                                             Json whereCondition, std::string sessionToken);

// ---- Functions

// Without a token it is called as the signed-in user. None when it failed.
Task<std::optional<Json>> CallCloudFunctionAsync(std::string functionName, Json parameters = Json::Object{},
                                                 std::string sessionToken = "");
Task<std::optional<DateTime>> GetServerTimeFromCloudAsync();  // UTC
Task<bool> LogAnalyticsEventsAsync(Json::Array events);
}  // namespace LeanCloudService
