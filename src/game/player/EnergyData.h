#pragma once
// Energy comes back with time, also while the game is closed: one point for each period, up to a cap that VIP features
// raise. The amount itself lies in the wallet. Rewards may pass the cap; nothing comes back then until it is spent.
#include "base/Task.h"
#include "game/save/GameDataBase.h"

class EnergyData : public GameDataBase {
 public:
  float recoveryTimer = 0;     // seconds towards the next point
  int64_t lastLogoutTime = 0;  // Unix seconds at which the amount last changed here; 0 until then

  Task<> InitEnergyData();  // no energy recovers before it is done
  void UpdateTick(float realSeconds);

  static int GetCurrentEnergy();
  static int GetMaxEnergy();
  void AddEnergy(int amount);   // also beyond the cap
  bool CostEnergy(int amount);  // false, and nothing spent, when there is less

  using RecordBase = GameDataBase;
  static constexpr SavedAs Saved[] = {{"recoveryTimer", "recovery_timer"}, {"lastLogoutTime", "logout_time"}};
  RECORD_DECLARE()

 private:
  void CalculateOfflineRecovery();
  bool Recover(double seconds);
  void StampAndSave();

  bool isInit = false;
};

EnergyData& Energy();  // of the current profile
