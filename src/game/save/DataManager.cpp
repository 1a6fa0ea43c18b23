#include "game/save/DataManager.h"

#include <algorithm>

#include "game/save/GameSaveStore.h"

void DataManager::AddToPendingSave(GameDataBase& data) {
  hasChanged = true;
  bool isQueued = std::ranges::any_of(pendingSaveData, [&](const auto& queued) { return queued == &data; });
  if (!isQueued) pendingSaveData.emplace_back(&data);
}

bool DataManager::WritePending() {
  auto changed = std::exchange(pendingSaveData, {});
  for (const auto& data : changed)
    if (data) data->SaveDataReal();
  return !changed.empty();
}

void DataManager::SaveNow() {
  if (WritePending()) GameSaveStore::SaveImmediate();
}
