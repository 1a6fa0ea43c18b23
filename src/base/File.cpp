#include "base/File.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <stdexcept>

#include "base/Crypto.h"

namespace fs = std::filesystem;

namespace {
constexpr const char* TemporaryEnding = ".tmp";  // after a Guid
constexpr size_t TemporaryLength = 40;           // of both

[[noreturn]] void Fail(const std::string& path, const char* what) {
  throw std::runtime_error(path + ": cannot " + what + ": " + std::strerror(errno));
}

struct Handle {  // an open file or folder
  Handle(const std::string& path, int flags) : number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~Handle() {
    if (number >= 0) close(number);
  }
  Handle(const Handle&) = delete;
  const int number;
};

bool MayRun(File::WriteStep step) {
  errno = EIO;  // unless the test names another reason
  return !File::beforeStep || File::beforeStep(step);
}

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    ssize_t count = write(file, content.data(), content.size());
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return false;
    content.remove_prefix(count);
  }
  return true;
}

bool WriteNew(const std::string& path, std::string_view content) {
  if (!MayRun(File::WriteStep::Create)) return false;
  Handle file(path, O_WRONLY | O_CREAT | O_EXCL);
  return file.number >= 0 && MayRun(File::WriteStep::Fill) && WriteAll(file.number, content) &&
         MayRun(File::WriteStep::Flush) && fsync(file.number) == 0;
}

std::string FolderOf(const std::string& path) {
  std::string folder = fs::path(path).parent_path();
  return folder.empty() ? "." : folder;
}
}  // namespace

std::string File::Read(const std::string& path, size_t limit) {
  Handle file(path, O_RDONLY);
  if (file.number < 0) Fail(path, "open");
  std::string content;
  constexpr size_t Step = 1 << 16;
  for (size_t size = 0;;) {
    content.resize(size + Step);
    ssize_t count = read(file.number, content.data() + size, Step);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) Fail(path, "read");
    content.resize(size += count);
    if (size > limit) throw std::runtime_error(path + ": larger than the limit of " + std::to_string(limit) + " bytes");
    if (count == 0) return content;
  }
}

// Without the flush the new name could reach the disk before the content, and a power loss in between would leave an
// empty file. The folder holds the name, so it is flushed too, where its file system supports it.
void File::Write(const std::string& path, std::string_view content) {
  std::string folder = FolderOf(path), temporary = folder + "/" + Crypto::Guid() + TemporaryEnding;
  fs::create_directories(folder);
  if (!WriteNew(temporary, content) || !MayRun(WriteStep::Rename) || rename(temporary.c_str(), path.c_str()) != 0) {
    int error = errno;
    unlink(temporary.c_str());
    errno = error;
    Fail(path, "write");
  }
  Handle handle(folder, O_RDONLY | O_DIRECTORY);
  const bool isSure = MayRun(WriteStep::SyncFolder) && fsync(handle.number) == 0;
  if (!isSure && errno != EINVAL) Fail(path, "flush the folder after writing");
}

bool File::Exists(const std::string& path) {
  std::error_code ignored;
  return fs::exists(path, ignored);
}
bool File::Delete(const std::string& path) {
  if (unlink(path.c_str()) == 0) return true;
  if (errno != ENOENT) Fail(path, "delete");
  return false;
}
void File::Move(const std::string& from, const std::string& to) {
  fs::create_directories(FolderOf(to));
  if (rename(from.c_str(), to.c_str()) != 0) Fail(from, "move");
}

std::vector<std::string> File::List(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(folder, missing))
    if (entry.is_regular_file()) names.push_back(entry.path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

std::string File::Inside(const std::string& folder, std::string_view name) {
  fs::path path(name);
  bool isSafe =
      path.has_filename() && path.is_relative() && name.find('\\') == name.npos && name.find('\0') == name.npos;
  for (const fs::path& part : path) isSafe = isSafe && part != ".." && part != ".";
  if (!isSafe) throw std::runtime_error("'" + std::string(name) + "' is not a valid file name in " + folder);
  return folder + "/" + std::string(name);
}

void File::RemoveTemporary(const std::string& folder) {
  for (const std::string& name : List(folder))  // the player may have chosen a folder with other files
    if (name.size() == TemporaryLength && name.ends_with(TemporaryEnding)) Delete(folder + "/" + name);
}
