#pragma once
// The save document and its files: the last one, the one before it, and a new one that is complete but has not taken
// its place yet. Two steps of renaming lie between two saves; wherever they stop, one of the three is whole.
#include <memory>
#include <string>

#include "base/Json.h"
#include "game/save/GameSaveStore.h"

// Each member is kept as its text. So a change costs the main thread the writing of that one member, and a copy for the
// worker thread is a list of pointers.
struct SaveDocument : OrderedMap<std::string, std::shared_ptr<const std::string>> {
  static SaveDocument Parse(std::string_view json);  // throws std::invalid_argument when it is no object
  std::string Write() const;
  template <class T>
  T Get(std::string_view key, T fallback) const {
    const auto* text = Find(key);
    if (text) Guarded(key, [&] { fallback = FromJson<T>(Json::Parse(**text)); });
    return fallback;
  }
};

namespace SaveFolder {
inline constexpr char VersionKey[] = "version", UserKey[] = "uid";  // members of the document

// The data of a write on the worker thread.
struct Snapshot {
  SaveDocument document;
  StorageMode mode;
  std::string userId;
  bool isV3 = GameSaveStore::UseV3Encryption;
};
void Write(const Snapshot& snapshot);

// The user's document. A damaged file is put aside, and the newest other one that the user can read takes its place;
// the document is empty when there is none.
SaveDocument Load(StorageMode mode, const std::string& userId);
SaveDocument Newest(const std::string& userId);  // of all files in the folder

std::string FreePath(const std::string& path);  // for a file to be put aside: path.kept1 and so on
}  // namespace SaveFolder
