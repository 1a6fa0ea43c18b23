#pragma once
// Keeps a copy of the player's game in the cloud, to be continued on other devices.
//
// An upload succeeds only while the cloud still holds the copy that this device has seen last, so no device overwrites
// what was played on another. If the cloud has a different copy, one of the two is chosen behind the loading screen,
// because the whole profile is rebuilt: the one that continues the other wins (GameHistory.h). If both have changed,
// the player chooses. The other one is kept beside the save file and offered once more at the next start.
#include "base/Crypto.h"
#include "framework/FrameLoop.h"
#include "game/common/Singleton.h"
#include "game/online/GameHistory.h"
#include "game/online/LeanCloudService.h"

class LeanCloudSaveManager : public Singleton<LeanCloudSaveManager> {
 public:
  void Init() override;
  bool IsCloudSyncFinished() const { return isAnswered; }  // successful or not
  bool IsVersionCheckSuccess() const { return isVersionCheckSuccess; }
  Task<> ResolveSaveConflict();

  Task<> SaveToCloud(bool force);  // `force`: also without changes

 private:
  struct CloudCopy {
    std::string objectId;
    int version = 0, dataVer = 0;
    std::string data;  // the whole save document
    RECORD(CloudCopy, objectId, version, dataVer, data)
  };
  Task<> Run();
  Task<bool> LoadFromCloud();  // false without an answer
  Task<bool> ChooseGame(const CloudCopy& copy);
  Task<> OfferOtherGame();
  GameHistory UpdateHistory();
  void MergeHistory(const GameHistory& other);
  void TakeOfflineGame();
  Task<> Upload();

  FrameHook::Listener atPause, atQuit;
  std::optional<CloudCopy> arrived;  // awaits the decision; without an id: the cloud has none
  std::string _saveObjectId;         // "" while the cloud has no copy
  int _cloudVersion = 0;             // of the copy there
  int64_t uploadedRevision = -1;     // of the save store
  bool isCloudKnown = false;         // false until loaded, and after an upload without an answer
  bool waitsForFile = false;         // an upload that has not begun yet
  bool isLeaving = false;            // uploads without waiting for a disk that may have refused the save
  bool isRefused = false;            // the server drops a session after many sign-ins elsewhere: then signs in again
  bool isAnswered = false, isDecided = false, hasAsked = false, isVersionCheckSuccess = true, _isSaving = false;
  const std::string run = Crypto::GuidDigits().substr(0, 8);  // each run of the program numbers its changes
  int lastChange = 0;
};
