#pragma once
// Where the player's profile lives between runs: one JSON document with a member for each data object, in one file.
// The file always holds a whole document, the last one or the one before, whenever the game is killed; a file that
// cannot be read is kept under another name.
//
// The document belongs to a user, whose id is part of the file's key. Until that id is known the store is closed: it
// gives fallbacks and takes nothing.
#include "base/Json.h"
#include "base/Task.h"

// Binary: GameSave.dat, scrambled. Json: GameSave.json. Native: the device's preferences, without a document.
ENUM(StorageMode, Binary, Json, Native)

namespace GameSaveStore {
inline std::string folder;  // of the save file; set once at start
// While false nothing is written: a step of the tutorial is saved whole or not at all.
inline bool IsAllowSave = true;
// False writes the file as older games did, who took it for that of any user. Only tests do, to have one to read.
inline bool UseV3Encryption = true;

inline constexpr char OfflineUser[] = "testUser";  // owns the save as long as there is no backend
std::string OfflineDocument();                     // his newest on this device; "{}" for none
void SetCurrentObjectId(const std::string& userId);

// Members. A change with `needSave` reaches the file within two seconds of game time, another one with the next write.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, const std::string& fallback = "");
Json GetJsonData(std::string_view key);  // an empty object when the member is none
void SetInt(std::string_view key, int value, bool needSave);
void SetFloat(std::string_view key, float value, bool needSave);
void SetString(std::string_view key, const std::string& value, bool needSave);
void SetJsonData(std::string_view key, std::string json, bool needSave);  // the text of an object, taken as it is
void DeleteKey(std::string_view key, bool needSave);
void Clear();

// The whole document, as the cloud keeps it. Setting one that is no JSON object throws and changes nothing; after it
// the save root must be made anew, as it still holds what was there before.
std::string GetJsonRoot();
void SetJsonRoot(std::string_view json);
int GetVersion();                             // grows with every write
inline constexpr char TimeKey[] = "savedAt";  // the member that tells when that was, in UTC
std::string GetUserId();
void SetUserId(const std::string& userId);

// Every change gets a number. The file has all of them when the store is not dirty; whoever keeps another copy compares
// with the number that he copied.
int64_t Revision();
bool IsDirty();

void SaveImmediate();       // starts a write and returns
void Save();                // the same
void SaveAtOnce();          // has ended when it returns, well or not: for who may have no next frame
Task<> SaveDataOnDemand();  // done when a write with everything up to now has ended, well or not
Task<> UntilSaved();        // done when the file holds everything up to now: not while the disk is full

StorageMode CurrentMode();
void SwitchStorageMode(StorageMode mode);  // the next write moves the document; no setting offers it

// Copies a member that its object cannot read into a file of its own, before the object writes over it.
void KeepAside(std::string_view key);
}  // namespace GameSaveStore
