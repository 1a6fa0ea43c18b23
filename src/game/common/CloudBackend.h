#pragma once
// The cloud backend for code below the online services. The services set the hooks; until then the game is offline.
#include <optional>
#include <string>

#include "base/DateTime.h"
#include "base/Hook.h"
#include "base/Json.h"
#include "base/Task.h"

struct CloudUser {
  std::string shortId;  // the id that players give to the support
  bool admin = false;
};

struct CloudBackend {
  Hook<bool()> IsEnabled;
  Hook<std::optional<CloudUser>()> CurrentUser;  // none: not signed in
  // Call hooks that return a task only while it is enabled: until they are set, they throw.
  Hook<Task<std::optional<DateTime>>()> GetServerTime;  // UTC; none when the backend does not tell
  Hook<Task<bool>()> IsHealthy;                         // whether the cloud function "health" answers

  // The start of the game waits for these.
  Hook<std::string()> SignedInUser;  // the backend's id of the player; "" until the sign-in is done
  Hook<bool()> IsBlackList;          // the account is blocked, and the player has been told
  Hook<bool()> IsCloudSyncFinished{[] { return true; }};  // or has failed
  // False when the cloud's save belongs to a newer version of the game, which must not be written over.
  Hook<bool()> IsVersionCheckSuccess{[] { return true; }};

  // The cloud's save may take the place of the local one, which recreates the whole profile: only while the loading
  // screen is shown. Asks the player when both were played.
  Hook<Task<>()> ResolveSaveConflict;

  Hook<void()> ForceSaveToCloud;  // runs in the background; does nothing when signed out
};
inline CloudBackend Cloud;

// Sends an analytics event, such as "FirstFinish" with the stage.
inline Hook<void(const std::string& eventName, const Json::Object& data)> LogEvent;
