#pragma once
// For steps that change the profile and may stand before `start`: the game then goes on with what they have left.
#include "game/player/GameData.h"
#include "game/player/GameSaveStore.h"

inline void OpenProfile() {
  if (!GameData::IsValid()) GameSaveStore::SetCurrentObjectId(GameSaveStore::OfflineUser);
}
