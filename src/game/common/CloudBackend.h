#pragma once
// What code below the online services asks of the cloud backend. The services put their functions here; as long as
// nobody has, the game plays offline.
//
//   static const bool isJoined = (Cloud = {.IsEnabled = ..., .GetServerTime = ..., .IsHealthy = ...}, true);
#include <optional>
#include <string>

#include "base/DateTime.h"
#include "base/Task.h"

struct CloudUser {
  std::string shortId;  // by which players name themselves to the support
  bool admin = false;
};

struct CloudBackend {
  bool (*IsEnabled)() = [] { return false; };
  std::optional<CloudUser> (*CurrentUser)() = [] { return std::optional<CloudUser>(); };  // none: not signed in
  // The others are called only while it is enabled.
  Task<std::optional<DateTime>> (*GetServerTime)() = nullptr;  // UTC; none when the backend does not tell
  Task<bool> (*IsHealthy)() = nullptr;                         // whether the cloud function "health" answers

  // The start of the game waits for these.
  std::string (*SignedInUser)() = nullptr;              // the backend's id of the player; "" until the sign-in is done
  bool (*IsBlackList)() = [] { return false; };         // the account is blocked, and the player has been told
  bool (*IsCloudSyncFinished)() = [] { return true; };  // well or not
  // False when the cloud's save belongs to a newer version of the game, which must not be written over.
  bool (*IsVersionCheckSuccess)() = [] { return true; };

  void (*ForceSaveToCloud)() = [] {};  // goes on by itself; does nothing when nobody is signed in
};
inline CloudBackend Cloud;
