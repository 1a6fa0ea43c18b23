#pragma once
// Keeps a copy of the player's save in the cloud, so that the game goes on with it on another device.
//
// At start it signs the player in and reads the cloud's copy. Which of the two copies goes on is decided only while the
// loading screen stands, because the whole profile is made anew; a copy that comes later waits for the next change of
// scene. The higher version wins. The other one, if it holds what this side has never seen, is kept beside the save
// file before it is replaced.
#include "game/common/Singleton.h"
#include "game/online/LeanCloudService.h"

class LeanCloudSaveManager : public Singleton<LeanCloudSaveManager> {
 public:
  void Init() override { Run(); }
  bool IsCloudSyncFinished() const { return isAnswered; }  // well or not
  bool IsVersionCheckSuccess() const { return isVersionCheckSuccess; }
  void DecideBetweenCopies();

  Task<> SaveToCloud(bool force);

 private:
  struct CloudCopy {
    std::string objectId;
    int version = 0, dataVer = 0;
    std::string data;  // the whole save document
    RECORD(CloudCopy, objectId, version, dataVer, data)
  };
  Task<> Run();
  Task<bool> LoadFromCloud();
  void ApplyCloudSave(const CloudCopy& copy);
  Task<> Upload();
  Task<bool> IsCloudAsLeft();

  std::optional<CloudCopy> arrived;  // not decided about yet; version 0: the cloud has none
  std::string _saveObjectId;         // "" while the cloud has no copy
  int64_t uploadedRevision = -1;     // of the save store
  double lastExchange = 0;           // with the cloud, in real time
  bool isAnswered = false, isDecided = false, isVersionCheckSuccess = true, _isSaving = false;
};
