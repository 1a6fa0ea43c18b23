#pragma once
// Keeps a copy of the player's game in the cloud, so that it goes on on another device.
//
// The cloud takes a copy only as long as it holds the one that this device has seen last, so no device writes over what
// was played on another. Whoever finds another copy there decides between the two while the loading screen stands,
// because the whole profile is made anew: the game that has gone on since both were the same wins (GameHistory.h). If
// both have, the player chooses. The other one is kept beside the save file and offered once more at the next start.
#include "base/Crypto.h"
#include "framework/FrameLoop.h"
#include "game/common/Singleton.h"
#include "game/online/GameHistory.h"
#include "game/online/LeanCloudService.h"

class LeanCloudSaveManager : public Singleton<LeanCloudSaveManager> {
 public:
  void Init() override;
  bool IsCloudSyncFinished() const { return isAnswered; }  // well or not
  bool IsVersionCheckSuccess() const { return isVersionCheckSuccess; }
  Task<> DecideBetweenCopies();

  Task<> SaveToCloud(bool force);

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
  void LeaveBehind(const GameHistory& other);
  void TakeOfflineGame();
  Task<> Upload();

  FrameHook::Listener atPause, atQuit;
  std::optional<CloudCopy> arrived;  // not decided about yet; without an id: the cloud has none
  std::string _saveObjectId;         // "" while the cloud has no copy
  int _cloudVersion = 0;             // of the copy there
  int64_t uploadedRevision = -1;     // of the save store
  bool isCloudKnown = false;         // what it holds: not after an upload whose answer got lost
  bool waitsForFile = false;         // an upload, which has not begun yet
  bool isLeaving = false;            // the disk has been asked: what it refused is to be in the cloud at least
  bool isRefused = false;            // the server forgets a session when the player signs in often elsewhere
  bool isAnswered = false, isDecided = false, hasAsked = false, isVersionCheckSuccess = true, _isSaving = false;
  const std::string run = Crypto::GuidDigits().substr(0, 8);  // each run of the program numbers its changes
  int lastChange = 0;
};
