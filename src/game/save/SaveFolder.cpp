#include "game/save/SaveFolder.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Log.h"
#include "game/save/SaveFile.h"

SaveDocument SaveDocument::Parse(std::string_view json) {
  const Json object = Json::Parse(json);
  if (!object.As<Json::Object>()) throw std::invalid_argument("it is not a JSON object");
  SaveDocument document;
  for (const auto& [name, value] : object.Members()) document[name] = std::make_shared<std::string>(value.Write());
  return document;
}

std::string SaveDocument::Write() const {
  std::string text = "{";
  for (const auto& [name, value] : *this) {
    if (text.size() > 1) text += ',';
    text += Json(name).Write() + ':';
    text += *value;
  }
  return text + '}';
}

namespace SaveFolder {
namespace {
std::string PathOf(const char* ending) { return GameSaveStore::folder + "/GameSave." + ending; }
std::string PathOf(StorageMode mode) {
  return mode == StorageMode::Json ? GameSaveStore::jsonFilePath() : GameSaveStore::binaryFilePath();
}

std::string Encode(const Snapshot& snapshot) {
  const std::string text = snapshot.document.Write();
  if (snapshot.mode == StorageMode::Json) return text;
  return snapshot.isV3 ? SaveFile::Encode(text, snapshot.userId) : SaveFile::EncodeV2(text);
}

SaveDocument Read(const std::string& path, const std::string& userId) {
  const std::string text = SaveFile::Decode(File::Read(path), userId);
  try {
    return SaveDocument::Parse(text);
  } catch (const std::invalid_argument&) {  // its what() may quote the player's data
    throw std::runtime_error("the document is damaged");
  }
}

// Of all files that this user can read, the one that was written last.
struct Found {
  std::string path;  // "" for none
  SaveDocument document;
};
Found FindNewest(const std::string& userId) {
  Found newest;
  for (const std::string& name : File::List(GameSaveStore::folder)) {
    if (!name.starts_with("GameSave.")) continue;
    std::string path = GameSaveStore::folder + "/" + name;
    try {
      SaveDocument document = Read(path, userId);
      const std::string owner = document.Get(UserKey, userId);
      if (!owner.empty() && owner != userId) continue;  // plain and very old files can be read for any user
      if (!newest.path.empty() && document.Get(VersionKey, 0) <= newest.document.Get(VersionKey, 0)) continue;
      newest = {std::move(path), std::move(document)};
    } catch (const std::exception&) {  // another user's, or damaged
    }
  }
  return newest;
}
}  // namespace

std::string FreePath(const std::string& path) {
  for (int i = 1;; i++)
    if (std::string free = fmt::format("{}.kept{}", path, i); !File::Exists(free)) return free;
}

void Write(const Snapshot& snapshot) {
  const std::string path = PathOf(snapshot.mode), next = PathOf("next");
  File::Write(next, Encode(snapshot));
  if (File::Exists(path)) File::Move(path, PathOf("old"));
  File::Move(next, path);
  File::Delete(PathOf(snapshot.mode == StorageMode::Json ? StorageMode::Binary : StorageMode::Json));
}

SaveDocument Newest(const std::string& userId) { return FindNewest(userId).document; }

SaveDocument Load(StorageMode mode, const std::string& userId) {
  const std::string path = PathOf(mode);
  try {
    if (File::Exists(path)) return Read(path, userId);
  } catch (const std::exception& e) {
    Log::Error("LoadData: Exception. Mode {}, Path '{}': {}", EnumName(mode), path, e.what());
    Guarded(fmt::format("HandleCorruptedData: Failed to remove file '{}'", path),
            [&] { File::Move(path, FreePath(path)); });
  }
  // The file was damaged, or belongs to a user who was here after this one.
  SaveDocument document;
  Guarded("LoadData", [&] {
    Found newest = FindNewest(userId);
    if (newest.path.empty()) return;
    document = std::move(newest.document);
    File::Move(newest.path, path);
  });
  return document;
}
}  // namespace SaveFolder
