#include "game/player/EnergyData.h"

#include "game/common/DateUtils.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/player/PlayerFeatureData.h"
#include "game/player/ResData.h"

namespace {
int SecondsPerPoint() {
  int seconds = Tables::TbGameConfig->EnergyAddTime;
  return seconds > 0 ? seconds : 300;
}
}  // namespace

Task<> EnergyData::InitEnergyData() {
  if (isInit) co_return;
  co_await Delay(0.3);
  CalculateOfflineRecovery();
  ResData& wallet = Resources();
  if (!wallet.GetItemData(ResType::Energy)) wallet.AddRes(ResType::Energy, GetMaxEnergy());
  isInit = true;
}

void EnergyData::CalculateOfflineRecovery() {
  if (lastLogoutTime == 0 || GetCurrentEnergy() >= GetMaxEnergy()) return;
  int64_t elapsed = Util::DateUtils::GetFixedZoneTimeSeconds() - lastLogoutTime;
  if (elapsed <= 0) return;  // the clock was set back: nothing comes until it has caught up
  Recover(static_cast<double>(elapsed));
  StampAndSave();
}

void EnergyData::UpdateTick(float realSeconds) {
  if (!isInit) return;
  if (GetCurrentEnergy() >= GetMaxEnergy())
    recoveryTimer = 0;
  else if (Recover(realSeconds))
    StampAndSave();
}

// True when a period has passed. The remainder goes on counting, even when the cap discards points.
bool EnergyData::Recover(double seconds) {
  int period = SecondsPerPoint();
  double total = recoveryTimer + seconds;
  int points = ToInt(total / period);
  recoveryTimer = static_cast<float>(total - static_cast<double>(points) * period);
  if (points <= 0) return false;
  int missing = std::max(0, GetMaxEnergy() - GetCurrentEnergy());
  Resources().AddRes(ResType::Energy, std::min(points, missing));
  return true;
}

void EnergyData::StampAndSave() {
  lastLogoutTime = Util::DateUtils::GetFixedZoneTimeSeconds();
  SaveData();
}

int EnergyData::GetCurrentEnergy() { return Resources().GetRes(ResType::Energy); }
// Not cached: a card bought a moment ago counts at once.
int EnergyData::GetMaxEnergy() {
  int cap = Tables::TbGameConfig->DefaultMaxEnergy;
  const PlayerFeatureData& features = PlayerFeatures();
  for (const char* feature : {"energy_max_1", "energy_max_2"})
    if (features.HasFeature(feature)) cap += ToInt(features.GetFeatureValue(feature));
  return cap;
}

void EnergyData::AddEnergy(int amount) {
  if (amount <= 0) return;
  Resources().AddRes(ResType::Energy, amount);
  StampAndSave();
}
bool EnergyData::CostEnergy(int amount) {
  if (amount <= 0) return true;
  if (amount > GetCurrentEnergy()) return false;
  Resources().UseRes(ResType::Energy, amount);
  StampAndSave();
  return true;
}
