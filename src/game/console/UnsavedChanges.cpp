#include "game/console/UnsavedChanges.h"

#include "base/Contains.h"
#include "base/Json.h"
#include "game/player/DataObjects.h"
#include "game/player/GameData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

namespace {
// These are saved with the next change of their object. Until then the player would lose nothing.
constexpr std::string_view Later[] = {
    "CurrentStageInfo",  // where the hero stands
    "s",                 // which stages the island has shown
    "n",                 // which items are new
    "unlockedPhaseIDs",  // features that are open from the start
    "newFeatureList",
    "_featuresToShowUnlockPopup",
    "talentDict",      // an empty page
    "remakeCount",     // how often affixes were re-rolled
    "recovery_timer",  // the time towards the next energy, which the clock tells
};

void Compare(const Json& now, const Json& saved, const std::string& path, std::set<std::string>& changed) {
  if (now == saved) return;
  const size_t count = now.Items().size();
  if (now.As<Json::Object>() && saved.As<Json::Object>()) {
    for (const Json* side : {&now, &saved})  // either may lack members
      for (const auto& [name, value] : side->Members())
        if (!Contains(Later, name)) Compare(now[name], saved[name], path + "/" + name, changed);
  } else if (count && count == saved.Items().size()) {
    for (size_t i = 0; i < count; i++) Compare(now.Items()[i], saved.Items()[i], path, changed);
  } else {
    changed.insert(path);
  }
}
}  // namespace

std::set<std::string> UnsavedChanges() {
  std::set<std::string> changed;
  if (!GameData::IsValid()) return changed;
  DataManager::WritePending();
  const std::string document = GameSaveStore::GetJsonRoot();
  GameData::Objects().EachObject([&](const auto& object, const char* key) {
    if (document.find(WriteJson(object)) != document.npos) return;  // several times as fast as Compare
    Compare(ToJson(object), GameSaveStore::GetJsonData(key), key, changed);
  });
  return changed;
}
