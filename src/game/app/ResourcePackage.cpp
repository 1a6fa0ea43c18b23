#include "game/app/ResourcePackage.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "base/Contains.h"
#include "base/Crypto.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Utf8.h"
#include "base/Worker.h"
#include "engine/Content.h"
#include "framework/NewerTexts.h"
#include "game/common/LocalizationTable.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Table.h"
#include "game/online/ChannelUtils.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr double TimeLimit = 60;           // seconds for one answer
constexpr int64_t LargestFile = 64 << 20;  // bytes; an answer waits in memory until it is whole
constexpr char UsedManifest[] = "package.json";

std::string Folder() { return GameSaveStore::folder + "/package"; }

bool IsPlain(std::string_view name) {  // safe as a part of an address
  auto isAllowed = [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '.' || c == '-' || c == '_';
  };
  return !name.empty() && std::ranges::all_of(name, isAllowed) && name.find("..") == name.npos;
}
bool IsHash(std::string_view text) {
  return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == text.npos;
}
// 1.9 is older than 1.10.
bool IsOlder(const std::string& version, const std::string& than) {
  auto numbers = [](const std::string& text) {
    std::vector<int> found;
    for (const char *at = text.data(), *end = at + text.size(); at < end;) {
      at = std::from_chars(at, end, found.emplace_back()).ptr;
      if (at < end) at++;
    }
    return found;
  };
  return numbers(version) < numbers(than);
}
bool IsHere(const PackageFile& file) { return file.hash.empty() || File::Exists(ResourcePackage::PathOf(file)); }

std::string WithoutEnding(const std::string& name) { return name.substr(0, name.rfind('.')); }

PackageManifest ReadManifest(std::string_view text) {
  auto manifest = FromJson<PackageManifest>(Json::Parse(text));
  for (const PackageFile& file : manifest.files)
    if (!IsPlain(file.name) || !(file.hash.empty() || IsHash(file.hash)) || file.size < 0 || file.size > LargestFile)
      throw std::runtime_error("The manifest has an invalid entry: " + file.name);
  return manifest;
}
}  // namespace

// ---- Download

int64_t PackageDownload::TotalBytes() const {
  return std::accumulate(files.begin(), files.end(), int64_t{0}, [](int64_t sum, auto& f) { return sum + f.size; });
}

int64_t PackageDownload::CurrentBytes() const {
  int64_t bytes = doneBytes;
  for (const HttpCall* call : running) bytes += static_cast<int64_t>(call->Received());
  return std::min(bytes, TotalBytes());
}

Task<std::string> PackageDownload::Run() {
  std::vector<Task<>> lanes;
  for (int i = 0; i < AtOnce; i++) lanes.push_back(FetchInTurn());
  co_await WhenAll(std::move(lanes));
  co_return failed;
}

Task<> PackageDownload::FetchInTurn() {
  while (next < files.size() && failed.empty()) {
    const PackageFile& file = files[next++];
    bool isFetched = false;
    for (int i = 0; i <= Retries && !isFetched; i++) isFetched = co_await Fetch(file);
    if (!isFetched) co_return void(failed = file.name);
    doneCount++;
    doneBytes += file.size;
  }
}

// False when the hash differs from the manifest's, or the file cannot be written.
Task<bool> PackageDownload::Keep(PackageFile file, std::string body) {
  auto keep = [path = ResourcePackage::PathOf(file), hash = file.hash, body = std::move(body)] {
    if (Crypto::Hex(Crypto::Sha256(body)) != hash) return false;
    File::Write(path, body);
    return true;
  };
  try {
    co_return co_await OnWorker(std::move(keep));
  } catch (const std::exception& e) {
    Log::Error("{}: {}", file.name, e.what());
  }
  co_return false;
}

Task<bool> PackageDownload::Fetch(PackageFile file) {
  const ResourceSettings& settings = ResourcePackage::Instance().settings;
  for (std::string server : {settings.hostServerUrl, settings.fallbackHostServerUrl}) {
    if (server.empty()) continue;
    HttpRequest request = ResourcePackage::RequestFor(server + "/" + file.hash, TimeLimit);
    request.maxResponseSize = static_cast<size_t>(file.size);
    HttpCall call(std::move(request));
    running.push_back(&call);
    HttpResponse response = co_await call;
    std::erase(running, &call);
    if (response.failure != HttpFailure::None) continue;
    bool isKept = co_await Keep(file, std::move(response.body));
    if (isKept) co_return true;
  }
  co_return false;
}

// ---- Package

std::string ResourcePackage::PathOf(const PackageFile& file) { return File::Inside(Folder(), file.hash); }

HttpRequest ResourcePackage::RequestFor(const std::string& url, double timeLimit) {
  if (!url.starts_with("https://") && !allowsPlainHttp) throw std::runtime_error("Only https is allowed: " + url);
  return {.url = url, .timeLimit = timeLimit};
}

void ResourcePackage::Init() {
  settings = FromJson<ResourceSettings>(Json::Parse(File::Read(Content::Folder() + "/package.json")));
  if (!ChannelUtils::GetCdnUrl().empty()) settings.hostServerUrl = ChannelUtils::GetResUrl();
}

// What an older program has fetched is no longer used: tables carry no names, so a newer program would misread them.
void ResourcePackage::InitPackage() {
  if (settings.package.version.empty()) throw std::runtime_error("package.json has no package version");
  used = settings.package;
  std::string path = Folder() + "/" + UsedManifest;
  if (settings.playMode == PlayMode::Host && File::Exists(path))
    Guarded("package", [&] {
      PackageManifest fetched = ReadManifest(File::Read(path));
      if (fetched.program == settings.package.version && std::ranges::all_of(fetched.files, IsHere)) used = fetched;
    });
  packageVersion = used.version;
}

Task<std::string> ResourcePackage::Download(std::string name) {
  std::string error = "No server is configured";
  for (std::string server : {settings.hostServerUrl, settings.fallbackHostServerUrl}) {
    if (server.empty()) continue;
    HttpResponse response = co_await HttpCall(RequestFor(server + "/" + name, TimeLimit));
    if (response.failure == HttpFailure::None) co_return std::move(response.body);
    error = response.error;
  }
  throw std::runtime_error(error);
}

Task<std::string> ResourcePackage::RequestPackageVersion() {
  if (settings.playMode == PlayMode::Offline) co_return used.version;
  const std::string version(Trimmed(co_await Download("version.txt")));
  if (!IsPlain(version)) throw std::runtime_error("The server's version.txt is invalid");
  co_return version;
}

Task<> ResourcePackage::UpdatePackageManifest(std::string version) {
  if (settings.playMode == PlayMode::Offline) co_return;
  newest = settings.package;
  if (IsOlder(version, newest.version)) co_return;
  newest = ReadManifest(co_await Download(version + ".json"));
  newest.version = version;
}

PackageDownload& ResourcePackage::CreateResourceDownloader() {
  std::vector<PackageFile> missing;
  std::ranges::copy_if(newest.files, std::back_inserter(missing),
                       [](const PackageFile& file) { return !IsHere(file); });
  downloader = std::make_unique<PackageDownload>(std::move(missing));
  return *downloader;
}

void ResourcePackage::UsePackage() {
  used = newest;
  used.program = settings.package.version;
  packageVersion = used.version;
  File::Write(Folder() + "/" + UsedManifest, WriteJson(used));
  ClearUnusedCacheFiles();
}

void ResourcePackage::ClearUnusedCacheFiles() {
  for (const std::string& name : File::List(Folder()))
    if (IsHash(name) && !Contains(used.files, name, &PackageFile::hash)) File::Delete(Folder() + "/" + name);
}

std::map<std::string, std::string> ResourcePackage::FetchedFiles(std::string_view ending) const {
  std::map<std::string, std::string> paths;
  for (const PackageFile& file : used.files)
    if (!file.hash.empty() && file.name.ends_with(ending)) paths[WithoutEnding(file.name)] = PathOf(file);
  return paths;
}

void ResourcePackage::ReadPackage() {
  const auto tables = FetchedFiles(".bytes");
  ConfigSystem::Replace(tables);
  try {
    for (TableBase* table : TableBase::All())
      if (tables.contains(table->File())) table->Load();
  } catch (const std::exception& e) {
    Log::Error("Version {} of the content is broken: {}", used.version, e.what());
    used = settings.package;
    ConfigSystem::Replace({});
  }
  packageVersion = used.version;
  Localization::Replace(FetchedFiles(".txt"));
  Tables::TbLocalization.Unload();
  for (const auto& [name, path] : FetchedFiles(".tree")) Content::Replace(name, path);
}

std::vector<std::string> ResourcePackage::GetAssetNames(std::string_view tag) const {
  std::vector<std::string> names;
  for (const PackageFile& file : used.files)
    if (Contains(file.tags, tag)) names.push_back(WithoutEnding(file.name));
  return names;
}

void ResourcePackage::ClearSandbox() {
  for (const std::string& name : File::List(Folder())) File::Delete(Folder() + "/" + name);
}
