#include "game/save/GameSaveStore.h"

#include <algorithm>

#include "base/File.h"
#include "base/Log.h"
#include "base/Time.h"
#include "base/Worker.h"
#include "framework/FrameLoop.h"
#include "game/common/DateUtils.h"
#include "game/common/ShowQuickTip.h"
#include "game/save/DataManager.h"
#include "game/save/NativeKeyValueStore.h"
#include "game/save/SaveFolder.h"

namespace {
constexpr double AutoSaveInterval = 2;  // seconds of game time
constexpr double WarningInterval = 30;  // seconds, as long as nothing can be saved
constexpr char ModeKey[] = "storage_mode_preference";

struct Store {
  std::string userId;
  bool isOpen = false;
  StorageMode mode = StorageMode::Binary;
  SaveDocument members;
  int64_t revision = 0, revisionInFile = 0;
  bool isWriting = false, isWriteWanted = false;
  int failures = 0;        // writes in a row
  double nextWarning = 0;  // in real time
  int64_t endedWrites = 0;
  FrameHook::Listener atFrameEnd, atPause, atQuit;
} store;

bool IsNative() { return store.mode == StorageMode::Native; }
bool MayWrite() { return GameSaveStore::IsAllowSave && store.isOpen; }

// ---- Writing

// Each write gets a number and a time, and the history of the game up to it.
void StampDocument() {
  GameSaveStore::UpdateHistory();
  GameSaveStore::SetInt(SaveFolder::VersionKey, GameSaveStore::GetVersion() + 1, false);
  GameSaveStore::SetString(GameSaveStore::TimeKey, Util::DateUtils::GetServerTime().ToText(), false);
}
SaveFolder::Snapshot Snapshot() { return {store.members, store.mode, store.userId}; }

Task<> WriteOnce() {
  if (!MayWrite()) co_return;
  if (IsNative()) co_return NativeKeyValueStore::Save();
  if (!GameSaveStore::IsDirty()) co_return;
  StampDocument();
  int64_t revision = store.revision;
  try {
    co_await OnWorker([snapshot = Snapshot()] { SaveFolder::Write(snapshot); });
    store.revisionInFile = std::max(store.revisionInFile, revision);
    store.failures = 0;
  } catch (const std::exception& e) {  // the store stays dirty, so the next round tries again
    Log::Error("SaveDataAsync: Data save FAILED with exception: {}", e.what());
    if (++store.failures < 2 || Time.real < store.nextWarning) co_return;
    ShowQuickTip("GameSaveStore:CannotSave");
    store.nextWarning = Time.real + WarningInterval;
  }
}

// One writer: requests while it is busy cause one more write after it.
Task<> Write() {
  store.isWriteWanted = true;
  if (store.isWriting) co_return;
  store.isWriting = true;
  while (std::exchange(store.isWriteWanted, false)) {
    co_await WriteOnce();
    store.endedWrites++;
  }
  store.isWriting = false;
}

Task<> SaveNowAndThen() {
  while (store.isOpen) {
    co_await Delay(AutoSaveInterval);
    if (GameSaveStore::IsDirty()) co_await GameSaveStore::SaveDataOnDemand();
  }
}

void Quit() {  // the next game opens a new one
  GameSaveStore::SaveAtOnce();
  store = {};
  GameSaveStore::IsAllowSave = GameSaveStore::UseV3Encryption = true;
}

bool Open() {
  if (store.isOpen) return true;
  if (store.userId.empty()) return false;
  store.isOpen = true;
  store.mode = static_cast<StorageMode>(NativeKeyValueStore::GetInt(ModeKey, 0));
  if (EnumName(store.mode).empty()) store.mode = StorageMode::Binary;
  if (!IsNative()) store.members = SaveFolder::Load(store.mode, store.userId);
  store.atFrameEnd = FrameHook::Add(FrameHook::Flush, DataManager::SaveNow);
  store.atPause = FrameHook::Add(FrameHook::Pause, GameSaveStore::SaveAtOnce);
  store.atQuit = FrameHook::Add(FrameHook::Quit, Quit);
  SaveNowAndThen();
  return true;
}

void MarkChanged(bool needSave) {
  if (needSave && !IsNative()) store.revision++;
}

template <class T>
T Get(std::string_view key, T fallback) {
  if (!Open()) return fallback;
  return IsNative() ? Preferences.Get(key, fallback) : store.members.Get(key, fallback);
}
void Set(std::string_view key, const Json& value, bool needSave) {
  if (!Open()) return;
  if (IsNative()) return Preferences.Set(key, value);
  store.members[key] = std::make_shared<std::string>(value.Write());
  MarkChanged(needSave);
}
}  // namespace

void GameSaveStore::SetCurrentObjectId(const std::string& userId) {
  if (!store.isOpen) DropProfile();
  store.userId = userId;
}
void GameSaveStore::ClearCurrentObjectId() {
  SaveAtOnce();
  store.userId.clear();
  store.members.clear();
  store.isOpen = false;
}

int GameSaveStore::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
float GameSaveStore::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
std::string GameSaveStore::GetString(std::string_view key, const std::string& fallback) { return Get(key, fallback); }
void GameSaveStore::SetInt(std::string_view key, int value, bool needSave) { Set(key, value, needSave); }
void GameSaveStore::SetFloat(std::string_view key, float value, bool needSave) { Set(key, value, needSave); }
void GameSaveStore::SetString(std::string_view key, const std::string& value, bool needSave) {
  Set(key, value, needSave);
}

Json GameSaveStore::GetJsonData(std::string_view key) {
  Json json = Get(key, Json());
  if (const auto* text = json.As<std::string>(); text && IsNative()) json = Json::Parse(*text);
  return json.As<Json::Object>() ? json : Json(Json::Object{});
}
void GameSaveStore::SetJsonData(std::string_view key, std::string json, bool needSave) {
  if (!Open()) return;
  if (IsNative()) return Preferences.Set(key, std::move(json));
  auto& member = store.members[key];
  if (member && *member == json) return;  // nothing to write
  member = std::make_shared<std::string>(std::move(json));
  MarkChanged(needSave);
}

bool GameSaveStore::HasKey(std::string_view key) {
  return Open() && (IsNative() ? NativeKeyValueStore::HasKey(key) : store.members.Contains(key));
}
void GameSaveStore::DeleteKey(std::string_view key, bool needSave) {
  if (!Open()) return;
  if (IsNative()) return Preferences.Delete(key);
  if (store.members.Erase(key)) MarkChanged(needSave);
}
void GameSaveStore::Clear() {
  if (!Open()) return;
  if (IsNative()) return Preferences.DeleteAll();
  store.members.clear();
  MarkChanged(true);
}

std::string GameSaveStore::OfflineDocument() { return SaveFolder::Newest(OfflineUser).Write(); }
const SaveDocument& GameSaveStore::GetDocument() {
  Open();
  return store.members;
}
std::string GameSaveStore::GetJsonRoot() { return Open() ? store.members.Write() : "{}"; }
void GameSaveStore::SetJsonRoot(std::string_view json) {
  if (!Open()) return;
  store.members = SaveDocument::Parse(json);
  DataManager::pendingSaveData.clear();  // these changes belong to the replaced document
  MarkChanged(true);
}
int GameSaveStore::GetVersion() { return GetInt(SaveFolder::VersionKey); }
std::string GameSaveStore::GetUserId() { return GetString(SaveFolder::UserKey); }
void GameSaveStore::SetUserId(const std::string& userId) { SetString(SaveFolder::UserKey, userId, false); }

int64_t GameSaveStore::Revision() { return store.revision; }
bool GameSaveStore::IsDirty() { return store.revision != store.revisionInFile; }

void GameSaveStore::SaveImmediate() {
  if (Open()) Save();
}
void GameSaveStore::Save() { Write(); }
void GameSaveStore::ForceUpgradeToV3() {
  UseV3Encryption = true;
  if (!Open()) return;
  MarkChanged(true);
  Save();
}
void GameSaveStore::SaveAtOnce() {
  DataManager::WritePending();
  Worker::Finish();
  if (IsNative()) return NativeKeyValueStore::Save();
  if (!IsDirty() || !MayWrite()) return;
  Guarded("save at once", [] {
    StampDocument();
    SaveFolder::Write(Snapshot());
    store.revisionInFile = store.revision;
  });
}
Task<> GameSaveStore::SaveDataOnDemand() {
  if (!Open()) co_return;
  const int earlier = store.isWriting ? 1 : 0;  // a write that runs now may lack the latest changes
  const int64_t wanted = store.endedWrites + earlier + 1;
  Write();
  if (store.endedWrites < wanted) co_await Until([wanted] { return store.endedWrites >= wanted; });
}
Task<> GameSaveStore::UntilSaved() {
  DataManager::WritePending();
  SaveImmediate();
  co_await Until([wanted = store.revision] { return store.revisionInFile >= wanted; });
}

StorageMode GameSaveStore::CurrentMode() { return store.mode; }
void GameSaveStore::SwitchStorageMode(StorageMode mode) {
  if (!Open() || mode == store.mode) return;
  if (IsDirty()) Write();
  store.mode = mode;
  NativeKeyValueStore::SetInt(ModeKey, static_cast<int>(mode));
  NativeKeyValueStore::Save();
}

void GameSaveStore::BackUpMember(std::string_view key) {
  Guarded("the unreadable part of the save",
          [&] { File::Write(SaveFolder::FreePath(fmt::format("{}/{}.json", folder, key)), GetJsonData(key).Write()); });
}
