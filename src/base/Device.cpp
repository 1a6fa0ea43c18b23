#include "base/Device.h"

#include <unistd.h>

#include <fstream>
#include <thread>

namespace {
// "model name" on a PC, "Hardware" on a phone.
std::string ProcessorName() {
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);)
    if (line.starts_with("model name") || line.starts_with("Hardware")) return line.substr(line.find(':') + 1);
  return "";
}
}  // namespace

const Device& Device::This() {
  static const Device device{
      .processor = ProcessorName(),
      .processorCount = static_cast<int>(std::thread::hardware_concurrency()),
      .memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024),
  };
  return device;
}
