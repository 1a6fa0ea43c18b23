#pragma once
// Files of the player and the content. Writes are atomic: after any failure or power loss a file holds its old or its
// new content. Failures throw std::runtime_error with path and reason.
//
// Everything here may run on the worker thread.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace File {
constexpr size_t LargestRead = 256 << 20;  // bytes: a damaged file must not exhaust the phone's memory

std::string Read(const std::string& path, size_t limit = LargestRead);
void Write(const std::string& path, std::string_view content);  // makes missing folders
bool Exists(const std::string& path);
bool Delete(const std::string& path);                       // false when there was none
void Move(const std::string& from, const std::string& to);  // replaces what is there
std::vector<std::string> List(const std::string& folder);   // names of its files, sorted; none when it is missing

// folder/name for a name from outside (a server, a link, a script). Throws when it would lead out of the folder.
std::string Inside(const std::string& folder, std::string_view name);

// Deletes the temporary files of interrupted writes. Once at start, before any write.
void RemoveTemporary(const std::string& folder);

// The steps of Write. Tests set `beforeStep`, which is called before each: it returns false to make the step fail, or
// throws to end the write there, as a crash would.
enum class WriteStep { Create, Fill, Flush, Rename, SyncFolder };
inline std::function<bool(WriteStep)> beforeStep;
}  // namespace File
