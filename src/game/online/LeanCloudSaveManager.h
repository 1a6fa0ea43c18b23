#pragma once
// Keeps a copy of the player's game in the cloud, to be continued on other devices.
//
// An upload succeeds only while the cloud still holds the copy that this device has seen last, so no device overwrites
// what was played on another. If the cloud has a different copy, one of the two is chosen behind the loading screen,
// because the whole profile is rebuilt: the one that continues the other wins (GameHistory.h). If both have changed,
// the player chooses. The other one is kept beside the save file.
//
// `state` says whether the game on this device goes on. It begins as Undecided; only a decided game is uploaded.
//
//   Undecided -> Decided   the choice behind the loading screen, or an answer of the cloud with an older copy
//   Decided -> Undecided   an answer with a copy that another device has played on
//   any -> Outdated        an answer with a copy of a newer version of the game: the player has to update
//
// Answers may come late and in any order: StateAfter judges each by itself.
#include "base/Crypto.h"
#include "framework/FrameLoop.h"
#include "game/common/Singleton.h"
#include "game/online/GameHistory.h"
#include "game/online/LeanCloudService.h"

class LeanCloudSaveManager : public Singleton<LeanCloudSaveManager> {
 public:
  void Init() override;
  bool IsCloudSyncFinished() const { return !isStarting; }  // successful or not
  bool IsVersionCheckSuccess() const { return state != State::Outdated; }
  Task<> ResolveSaveConflict();

  // `force`: also without changes. `isLeaving`: without waiting for a disk that may have refused the save.
  Task<> SaveToCloud(bool force, bool isLeaving = false);
  Task<> ForceSaveToCloudAsync() { return SaveToCloud(true); }

  // Numbers the changes since its last call, and returns the history of the game on this device.
  GameHistory UpdateHistory();

 private:
  enum class State { Undecided, Decided, Outdated };
  struct LCObjectData {  // the cloud's copy
    std::string objectId;
    int version = 0, dataVer = 0;
    std::string data;  // the whole save document
    RECORD(LCObjectData, objectId, version, dataVer, data)
  };
  Task<> InitializeCloudSync();
  Task<> AutoSaveLoop();
  Task<bool> LoadFromCloud();  // false without an answer
  State StateAfter(const LCObjectData& answer);
  Task<> Upload(bool isLeaving);

  // In SaveConflict.cpp
  void TakeOfflineGame();
  Task<bool> ChooseGame(const LCObjectData& copy);
  void MergeHistory(const GameHistory& other);

  FrameHook::Listener atPause, atQuit;

  State state = State::Undecided;
  std::optional<LCObjectData> arrived;  // awaits the choice; without an id: the cloud has none
  bool isStarting = true;               // until the first request has ended: the loading screen waits for it

  std::string _saveObjectId;         // "" while the cloud has no copy
  std::optional<int> _cloudVersion;  // of the copy there; none: ask before the next upload
  int64_t uploadedRevision = -1;     // of the save store

  bool _isSaving = false;     // a call of SaveToCloud runs, or the player chooses: further calls do nothing
  bool waitsForFile = false;  // that call has not sent its upload yet: at a pause a newer one takes its place
  bool isRefused = false;     // the server drops a session after many sign-ins elsewhere: then signs in again

  const std::string run = Crypto::GuidDigits().substr(0, 8);  // each run of the program numbers its changes
  int lastChange = 0;
};
