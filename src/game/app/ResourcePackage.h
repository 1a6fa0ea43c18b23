#pragma once
// The content that can change without a new program: trees, texts and design tables that a server has in a newer
// version.
//
// The server holds `version.txt`, which names the newest version; `VERSION.json`, the manifest of each version; and
// every file under its hash. The phone keeps files by their hash too: so an existing file is complete, versions do not
// collide, and no name from outside becomes a path. A version is used only when all of its files are there, and only by
// the game: the launcher works with what came with the program, so that it can always replace a broken version.
#include <map>

#include "engine/net/Http.h"
#include "game/common/Singleton.h"

struct PackageFile {
  std::string name;  // UILoading.tree, items.txt, item_tbitembaseinfo.bytes
  int64_t size = 0;  // bytes
  std::string hash;  // SHA-256 in hexadecimal digits; "" for what came with the program
  std::vector<std::string> tags;
  RECORD(PackageFile, name, size, hash, tags)
};

struct PackageManifest {
  std::string version;
  std::vector<PackageFile> files;
  std::string program;  // the version that had come with the program when this one was fetched
  RECORD(PackageManifest, version, files, program)
};

ENUM(PlayMode, Offline = 1, Host = 2)  // Host: asks the server for a newer version at each start

// How this build is published, and the package that comes with it: content/package.json.
struct ResourceSettings {
  PlayMode playMode = PlayMode::Offline;
  bool isUpdateDataEnabled = false;  // ask `updateDataUrl` whether and how players are to be told
  std::string updateDataUrl, hostServerUrl, fallbackHostServerUrl;
  PackageManifest package;
  RECORD(ResourceSettings, playMode, isUpdateDataEnabled, updateDataUrl, hostServerUrl, fallbackHostServerUrl, package)
};

// Fetches the files that are missing, several at once. Destroying it cancels the download.
class PackageDownload : public Referable {
 public:
  explicit PackageDownload(std::vector<PackageFile> files) : files(std::move(files)) {}
  Task<std::string> Run();  // "", or the name of a file that was not fetched

  size_t TotalCount() const { return files.size(); }
  size_t CurrentCount() const { return doneCount; }
  int64_t TotalBytes() const;
  int64_t CurrentBytes() const;

 private:
  static constexpr int AtOnce = 10, Retries = 3;
  Task<> FetchInTurn();
  Task<bool> Fetch(PackageFile file);
  static Task<bool> Keep(PackageFile file, std::string body);

  std::vector<PackageFile> files;
  std::vector<const HttpCall*> running;
  size_t next = 0, doneCount = 0;
  int64_t doneBytes = 0;
  std::string failed;
};

class ResourcePackage : public Singleton<ResourcePackage> {
 public:
  static inline bool allowsPlainHttp = false;  // for tests, whose server has no certificate

  ResourceSettings settings;
  std::string packageVersion;
  std::unique_ptr<PackageDownload> downloader;

  void Init() override;

  // Errors throw, with a message for the player.
  void InitPackage();  // what came with the program, or the last version that was fetched whole
  Task<std::string> RequestPackageVersion();
  Task<> UpdatePackageManifest(std::string version);
  PackageDownload& CreateResourceDownloader();  // of what the manifest has and the phone lacks
  void UsePackage();                            // makes the new version current, once all its files are here
  void ClearUnusedCacheFiles();                 // deletes what only older versions had
  void ReadPackage();                           // for the game; the built-in version if a table is broken

  std::vector<std::string> GetAssetNames(std::string_view tag) const;  // without their endings
  void ClearSandbox();                                                 // deletes all fetched files

  static std::string PathOf(const PackageFile& file);
  static HttpRequest RequestFor(const std::string& url, double timeLimit);  // throws when the address is not safe

 private:
  friend class PackageDownload;
  Task<std::string> Download(std::string name);
  std::map<std::string, std::string> FetchedFiles(std::string_view ending) const;  // their paths by name

  PackageManifest used, newest;
};
