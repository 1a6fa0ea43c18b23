#pragma once
// Files of the player and the content. A written file holds its old or its new content whole, whatever fails and
// whenever the phone goes dark. Failures throw std::runtime_error with path and reason.
//
// Everything here may run on the worker thread.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace File {
constexpr size_t LargestRead = 256 << 20;  // bytes: a damaged length must not eat the phone's memory

std::string Read(const std::string& path, size_t limit = LargestRead);
void Write(const std::string& path, std::string_view content);  // makes missing folders
bool Exists(const std::string& path);
bool Delete(const std::string& path);                       // false when there was none
void Move(const std::string& from, const std::string& to);  // replaces what is there
std::vector<std::string> List(const std::string& folder);   // names of its files, sorted; none when it is missing

// folder/name for a name from outside (a server, a link, a script). Throws when it would lead out of the folder.
std::string Inside(const std::string& folder, std::string_view name);

// Removes what writes that never ended have left. Once at start, while nobody writes.
void RemoveTemporary(const std::string& folder);

// The steps of Write. For tests: called before each, it makes that step fail by returning false, or ends the write on
// the spot by throwing, as a crash would.
enum class WriteStep { Create, Fill, Flush, Rename, SyncFolder };
inline std::function<bool(WriteStep)> beforeStep;
}  // namespace File
