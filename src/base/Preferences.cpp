#include "base/Preferences.h"

#include "base/File.h"
#include "base/Log.h"

PreferenceStore Preferences, Settings;

void PreferenceStore::Open(std::string from) {
  path = std::move(from);
  values = Json::Object{};
  isChanged = false;
  Guarded("preferences", [&] {
    if (!File::Exists(path)) return;
    Json read = Json::Parse(File::Read(path));
    if (read.As<Json::Object>()) values = std::move(read);
  });
}

void PreferenceStore::Set(std::string_view key, Json value) {
  if (Has(key) && values[key] == value) return;
  values[key] = std::move(value);
  isChanged = true;
}
void PreferenceStore::Delete(std::string_view key) { isChanged |= values.Erase(key); }
void PreferenceStore::DeleteAll() {
  values = Json::Object{};
  isChanged = true;
}

void PreferenceStore::Save() {
  if (!isChanged || path.empty()) return;
  Guarded("preferences", [&] {
    File::Write(path, values.Write(Json::Pretty));
    isChanged = false;
  });
}
