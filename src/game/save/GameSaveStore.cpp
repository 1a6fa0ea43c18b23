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
#include "game/save/SaveFile.h"

namespace {
constexpr double AutoSaveInterval = 2;  // seconds of game time
constexpr double WarningInterval = 30;  // seconds, as long as nothing can be saved
constexpr char ModeKey[] = "storage_mode_preference", VersionKey[] = "version", UserKey[] = "uid";

// Each member is kept as its text. So a change costs the main thread the writing of that one member, and a snapshot
// for the worker thread is a list of pointers.
using Document = OrderedMap<std::string, std::shared_ptr<const std::string>>;

struct Store {
  std::string userId;
  bool isOpen = false;
  StorageMode mode = StorageMode::Binary;
  Document members;
  int64_t revision = 0, revisionInFile = 0;
  bool isWriting = false, isWriteWanted = false;
  int failures = 0;        // writes in a row
  double nextWarning = 0;  // in real time
  int64_t endedWrites = 0;
  FrameHook::Listener atFrameEnd, atPause, atQuit;
} store;

bool IsNative() { return store.mode == StorageMode::Native; }

// ---- Files

// The file, the one before it, and a new one that is complete but has not taken its place yet. Two steps of renaming
// lie between two saves; wherever they stop, one of the three is whole.
std::string PathOf(const char* ending) { return GameSaveStore::folder + "/GameSave." + ending; }
const char* EndingOf(StorageMode mode) { return mode == StorageMode::Json ? "json" : "dat"; }

std::string FreePath(const std::string& path) {
  for (int i = 1;; i++)
    if (std::string free = fmt::format("{}.kept{}", path, i); !File::Exists(free)) return free;
}

std::string Join(const Document& members) {
  std::string text = "{";
  for (const auto& [name, value] : members) {
    if (text.size() > 1) text += ',';
    text += Json(name).Write() + ':';
    text += *value;
  }
  return text + '}';
}

// The data of a write on the worker thread.
struct Snapshot {
  Document members = store.members;
  StorageMode mode = store.mode;
  std::string userId = store.userId;
  bool isV3 = GameSaveStore::UseV3Encryption;
};

std::string Encode(const Snapshot& snapshot) {
  const std::string document = Join(snapshot.members);
  if (snapshot.mode == StorageMode::Json) return document;
  return snapshot.isV3 ? SaveFile::Encode(document, snapshot.userId) : SaveFile::EncodeV2(document);
}

void WriteFile(const Snapshot& snapshot) {
  const StorageMode mode = snapshot.mode;
  std::string path = PathOf(EndingOf(mode)), next = PathOf("next");
  File::Write(next, Encode(snapshot));
  if (File::Exists(path)) File::Move(path, PathOf("old"));
  File::Move(next, path);
  File::Delete(PathOf(EndingOf(mode == StorageMode::Json ? StorageMode::Binary : StorageMode::Json)));
}

Document Split(std::string_view text) {
  Json json = Json::Parse(text);
  if (!json.As<Json::Object>()) throw std::invalid_argument("it is not a JSON object");
  Document members;
  for (const auto& [name, value] : json.Members()) members[name] = std::make_shared<std::string>(value.Write());
  return members;
}

Document ReadFile(const std::string& path, const std::string& userId) {
  std::string document = SaveFile::Decode(File::Read(path), userId);
  try {
    return Split(document);
  } catch (const std::invalid_argument&) {  // its what() may quote the player's data
    throw std::runtime_error("the document is damaged");
  }
}

template <class T>
T ValueOf(const Document& members, std::string_view key, T fallback) {
  const auto* text = members.Find(key);
  if (text) Guarded(key, [&] { fallback = FromJson<T>(Json::Parse(**text)); });
  return fallback;
}

// Of all files that this user can read, the one that was written last.
struct Found {
  std::string path;  // "" for none
  Document members;
};
Found FindNewest(const std::string& userId) {
  Found newest;
  for (const std::string& name : File::List(GameSaveStore::folder)) {
    if (!name.starts_with("GameSave.")) continue;
    std::string path = GameSaveStore::folder + "/" + name;
    try {
      Document members = ReadFile(path, userId);
      std::string owner = ValueOf(members, UserKey, userId);
      if (!owner.empty() && owner != userId) continue;  // plain and very old files can be read for any user
      if (!newest.path.empty() && ValueOf(members, VersionKey, 0) <= ValueOf(newest.members, VersionKey, 0)) continue;
      newest = {std::move(path), std::move(members)};
    } catch (const std::exception&) {  // another user's, or damaged
    }
  }
  return newest;
}

// For a damaged file, and for a user who returns after another one.
void TakeNewestOther() {
  Found newest = FindNewest(store.userId);
  if (newest.path.empty()) return;
  store.members = std::move(newest.members);
  File::Move(newest.path, PathOf(EndingOf(store.mode)));
}

void LoadFile() {
  std::string path = PathOf(EndingOf(store.mode));
  try {
    if (File::Exists(path)) {
      store.members = ReadFile(path, store.userId);
      return;
    }
  } catch (const std::exception& e) {
    Log::Error("LoadData: Exception. Mode {}, Path '{}': {}", EnumName(store.mode), path, e.what());
    Guarded("HandleCorruptedData", [&] { File::Move(path, FreePath(path)); });
  }
  Guarded("LoadData", TakeNewestOther);
}

// Each write gets a number and a time.
void StampDocument() {
  GameSaveStore::SetInt(VersionKey, GameSaveStore::GetVersion() + 1, false);
  GameSaveStore::SetString(GameSaveStore::TimeKey, Util::DateUtils::GetServerTime().ToText(), false);
}

// ---- Writing

Task<> WriteOnce() {
  if (!GameSaveStore::IsAllowSave || (!GameSaveStore::IsDirty() && !IsNative())) co_return;
  if (IsNative()) co_return NativeKeyValueStore::Save();
  StampDocument();
  int64_t revision = store.revision;
  try {
    co_await OnWorker([snapshot = Snapshot()] { WriteFile(snapshot); });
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
  while (true) {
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
  if (!IsNative()) LoadFile();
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
  return IsNative() ? Preferences.Get(key, fallback) : ValueOf(store.members, key, fallback);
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

std::string GameSaveStore::OfflineDocument() { return Join(FindNewest(OfflineUser).members); }
std::string GameSaveStore::GetJsonRoot() { return Open() ? Join(store.members) : "{}"; }
void GameSaveStore::SetJsonRoot(std::string_view json) {
  if (!Open()) return;
  store.members = Split(json);
  DataManager::pendingSaveData.clear();  // these changes belong to the replaced document
  MarkChanged(true);
}
int GameSaveStore::GetVersion() { return GetInt(VersionKey); }
std::string GameSaveStore::GetUserId() { return GetString(UserKey); }
void GameSaveStore::SetUserId(const std::string& userId) { SetString(UserKey, userId, false); }

int64_t GameSaveStore::Revision() { return store.revision; }
bool GameSaveStore::IsDirty() { return store.revision != store.revisionInFile; }

void GameSaveStore::SaveImmediate() {
  if (Open()) Write();
}
void GameSaveStore::SaveAtOnce() {
  DataManager::WritePending();
  Worker::Finish();
  if (IsNative()) NativeKeyValueStore::Save();
  if (!IsDirty() || !IsAllowSave || IsNative()) return;
  Guarded("save at once", [] {
    StampDocument();
    WriteFile(Snapshot());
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
          [&] { File::Write(FreePath(fmt::format("{}/{}.json", folder, key)), GetJsonData(key).Write()); });
}
