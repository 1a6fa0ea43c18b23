#pragma once
// Small values that are kept by name: `Preferences` for what the game remembers about this device, `Settings` for what
// the player chose ("Setting.MusicVolume"). Nothing reaches the disk before Save.
#include <string>
#include <string_view>

#include "base/Json.h"
#include "base/Task.h"

class PreferenceStore {
 public:
  // Reads the file, or begins empty when it is missing or damaged. Until then values live in memory only, which is
  // what tests want.
  void Open(std::string path);

  // The value under that name, or the fallback when it is missing or cannot be converted to T.
  template <class T>
  T Get(std::string_view key, T fallback) const {
    return values.Get(key, std::move(fallback));
  }
  std::string Get(std::string_view key, const char* fallback) const { return values.Get(key, fallback); }
  void Set(std::string_view key, Json value);  // bool, number or text
  bool Has(std::string_view key) const { return values.Members().Contains(key); }
  void Delete(std::string_view key);
  void DeleteAll();
  void Save();            // a failure is logged, and the next Save tries again
  Task<> SaveOnWorker();  // for saves in the middle of a battle: no frame waits for the disk

 private:
  std::string path;
  Json values = Json::Object{};
  bool isChanged = false, isOnWorker = false;
};

extern PreferenceStore Preferences, Settings;
