#pragma once
// For script steps that change the profile and may come before `start`: the game then continues with that profile.
#include "game/player/GameData.h"
#include "game/save/GameSaveStore.h"

inline void OpenProfile() {
  if (!GameData::IsValid()) GameSaveStore::SetCurrentObjectId(GameSaveStore::OfflineUser);
}
