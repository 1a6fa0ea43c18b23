#include "base/Preferences.h"

#include "base/File.h"
#include "base/Log.h"
#include "base/Worker.h"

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
  if (std::exchange(isOnWorker, false)) {
    Worker::Finish();  // else the older values might come last
    isChanged = true;  // a failed write is reported only in the next frame, and at quit there is none
  }
  if (!isChanged || path.empty()) return;
  Guarded("preferences", [&] {
    File::Write(path, values.Write(Json::Pretty));
    isChanged = false;
  });
}

Task<> PreferenceStore::SaveOnWorker() {
  if (!isChanged || path.empty()) co_return;
  isChanged = false;
  isOnWorker = true;
  try {
    co_await OnWorker([path = path, text = values.Write(Json::Pretty)] { File::Write(path, text); });
  } catch (const std::exception& e) {
    Log::Error("preferences: {}", e.what());
    isChanged = true;
  }
}
