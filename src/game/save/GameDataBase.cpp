#include "game/save/GameDataBase.h"

#include "base/Log.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

RECORD_DEFINE(GameDataBase, DataKey)

void GameDataBase::Load(const Type& from, const std::string& key) {
  type = &from;
  DataKey = key;
  Json saved = GameSaveStore::GetJsonData(key);
  if (saved.IsEmpty()) {
    InitData();
    return SaveData();
  }
  const std::vector<std::string> complaints = FromJsonLeniently(from, this, saved);
  DataKey = key;  // whatever the file says: with another key the object would write over a sibling
  if (complaints.empty()) return;
  for (const std::string& complaint : complaints) Log::Error("Error loading data with key {}: {}", key, complaint);
  GameSaveStore::BackUpMember(key);
  SaveData();
}

void GameDataBase::SaveData() { DataManager::AddToPendingSave(*this); }
void GameDataBase::Clear() { GameSaveStore::DeleteKey(DataKey, true); }

void GameDataBase::SaveDataReal() {
  if (DataKey.empty()) return;
  try {
    GameSaveStore::SetJsonData(DataKey, WriteJson(*type, this), true);
  } catch (const std::exception& e) {
    Log::Error("Error saving data with key {}: {}", DataKey, e.what());
  }
}

void GameDataBase::Detach() {
  ExpireRefsForGood();
  DataKey.clear();
}
