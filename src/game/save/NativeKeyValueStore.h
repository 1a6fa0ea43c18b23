#pragma once
// The device's preferences by the names that online services and the save store use.
#include "base/Preferences.h"

namespace NativeKeyValueStore {
inline void SetString(std::string_view key, const std::string& value) { Preferences.Set(key, value); }
inline void SetInt(std::string_view key, int value) { Preferences.Set(key, value); }
inline void SetFloat(std::string_view key, float value) { Preferences.Set(key, value); }
inline std::string GetString(std::string_view key, const std::string& fallback) {
  return Preferences.Get(key, fallback);
}
inline int GetInt(std::string_view key, int fallback) { return Preferences.Get(key, fallback); }
inline float GetFloat(std::string_view key, float fallback) { return Preferences.Get(key, fallback); }
inline bool HasKey(std::string_view key) { return Preferences.Has(key); }
inline void DeleteKey(std::string_view key) { Preferences.Delete(key); }
inline void DeleteAll() { Preferences.DeleteAll(); }
inline void Save() { Preferences.Save(); }  // to disk
}  // namespace NativeKeyValueStore
