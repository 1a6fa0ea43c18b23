#pragma once
// Where the player's profile lives between runs: one JSON document with a member for each data object, in one file.
// The file always holds a whole document, the last one or the one before, whenever the game is killed; a file that
// cannot be read is kept under another name.
//
// The document belongs to a user, whose id is part of the file's key. Until that id is known the store is closed: it
// returns fallbacks and ignores writes.
#include "base/Hook.h"
#include "base/Json.h"
#include "base/Task.h"

// Binary: GameSave.dat, scrambled. Json: GameSave.json. Native: the device's preferences, without a document.
ENUM(StorageMode, Binary, Json, Native)
struct SaveDocument;

namespace GameSaveStore {
inline std::string folder;  // of the save file; set once at start
inline std::string binaryFilePath() { return folder + "/GameSave.dat"; }
inline std::string jsonFilePath() { return folder + "/GameSave.json"; }
// While false nothing is written: a step of the tutorial is saved whole or not at all.
inline bool IsAllowSave = true;
// False writes the format of older games, which is not bound to a user. Only tests need such files.
inline bool UseV3Encryption = true;
void ForceUpgradeToV3();  // and starts a write

inline constexpr char OfflineUser[] = "testUser";  // owns the save as long as there is no backend
std::string OfflineDocument();                     // its newest on this device; "{}" for none
void SetCurrentObjectId(const std::string& userId);
void ClearCurrentObjectId();  // saves, and closes the store
// Set by the profile: releases data objects that were made before the user was known, without the saved document.
inline Hook<void()> DropProfile;

// Members. A change with `needSave` reaches the file within two seconds of game time, another one with the next write.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, const std::string& fallback = "");
Json GetJsonData(std::string_view key);  // an empty object when it is missing or no object
void SetInt(std::string_view key, int value, bool needSave);
void SetFloat(std::string_view key, float value, bool needSave);
void SetString(std::string_view key, const std::string& value, bool needSave);
void SetJsonData(std::string_view key, std::string json, bool needSave);  // the text of an object, taken as it is
bool HasKey(std::string_view key);
void DeleteKey(std::string_view key, bool needSave);
void Clear();

// The whole document, as the cloud keeps it. Setting one that is no JSON object throws and changes nothing. Afterwards
// GameData must be released, as it still holds the old profile.
std::string GetJsonRoot();
const SaveDocument& GetDocument();  // the same, as SaveFolder.h keeps it
void SetJsonRoot(std::string_view json);
int GetVersion();                             // grows with every write
inline constexpr char TimeKey[] = "savedAt";  // the member with the time of that write, in UTC
std::string GetUserId();
void SetUserId(const std::string& userId);

// The revision grows with each `needSave` change. The store is dirty while the file lacks one; owners of other copies
// compare the revision they copied.
int64_t Revision();
bool IsDirty();
// Set by the cloud save: numbers the changes since the last write in the document. So every file tells which copies in
// the cloud continue it (GameHistory.h).
inline Hook<void()> UpdateHistory;

void SaveImmediate();       // starts a write and returns
void Save();                // the same for a store that is open
void SaveAtOnce();          // blocks until written or failed: for callers that may get no next frame
Task<> SaveDataOnDemand();  // done when a write of everything up to now has succeeded or failed
Task<> UntilSaved();        // done when the file holds everything up to now: not while the disk is full

StorageMode CurrentMode();
// Between the two kinds of file the next write moves the document; nothing is moved to or from Native. No setting
// offers it.
void SwitchStorageMode(StorageMode mode);

// Copies a member that its object cannot read into a file of its own, before the object writes over it.
void BackUpMember(std::string_view key);
}  // namespace GameSaveStore
