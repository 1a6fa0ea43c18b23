#pragma once
// The player's profile: creates its data objects from the save document on first access, and again when a cloud copy
// replaces that document; so keep ids or a `Ref` to its objects, never a pointer. For one data object, include that
// object's header and call its function: `Bag()`, `Stages()`.
#include <memory>

#include "base/Task.h"
#include "framework/FrameLoop.h"
#include "game/common/Singleton.h"

struct DataObjects;

class GameData : public SingletonBehaviour<GameData> {
 public:
  GameData();
  ~GameData() override;

  static const int DataVer;                  // of the save format: see SaveFormat.cpp
  static bool IsSaveOfNewerGame();           // the one on this device
  int PlayTime() const { return playTime; }  // seconds
  static DataObjects& Objects() { return *Instance().objects; }

  void OnLoad() override;
  void Update() override;
  void Destroyed() override;

 private:
  void StartUp();
  Task<> CheckDate();
  Task<> CheckDateChange();
  void UpdatePlayTime(float deltaTime);
  void RefreshRedDots();

  const std::unique_ptr<DataObjects> objects;
  int64_t lastUptime = 0;  // of the device, at the last frame
  int playTime = 0;
  float tempTime = 0;    // the part of a second that playTime does not hold yet
  bool isAway = false;   // the player looks at another app
  int redDotSecond = 0;  // of Time.real, in which they were refreshed last
  FrameHook::Listener onPause;
};
