#include "framework/Bench.h"

#include <map>
#include <stdexcept>

#include "framework/Options.h"

namespace {
std::map<std::string, Bench::Measurement>& Registry() {
  static std::map<std::string, Bench::Measurement> known;
  return known;
}
}  // namespace

bool Bench::Add(std::string name, Measurement run) { return Registry().emplace(std::move(name), run).second; }

int Bench::Run(const Options& options) {
  auto found = Registry().find(options.bench);
  if (found != Registry().end()) return found->second(options);
  std::string names;
  for (auto& [name, run] : Registry()) names += " " + name;
  throw std::invalid_argument("There is no benchmark " + options.bench + "; choose one of:" + names);
}
