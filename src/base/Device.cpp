#include "base/Device.h"

#include <unistd.h>

#include <fstream>
#include <initializer_list>
#include <string_view>
#include <thread>

namespace {
// The text after the separator in the first line that begins with one of the words.
std::string Fact(const char* file, std::initializer_list<std::string_view> words, char separator) {
  std::ifstream facts(file);
  for (std::string line; std::getline(facts, line);)
    for (std::string_view word : words)
      if (line.starts_with(word)) return line.substr(line.find(separator) + 1);
  return "";
}
std::string SystemName() {
  std::string name = Fact("/etc/os-release", {"PRETTY_NAME"}, '=');
  std::erase(name, '"');
  return name;
}
}  // namespace

const Device& Device::This() {
  static const Device device{
      .processor = Fact("/proc/cpuinfo", {"model name", "Hardware"}, ':'),  // on a PC, on a phone
      .system = SystemName(),
      .processorCount = static_cast<int>(std::thread::hardware_concurrency()),
      .memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024),
  };
  return device;
}

// Looks for a default route; any route without a gateway counts too.
bool Device::HasNetwork() {
  std::ifstream routes("/proc/net/route");
  for (std::string line; std::getline(routes, line);)
    if (line.find("\t00000000\t") != line.npos) return true;
  return false;
}
