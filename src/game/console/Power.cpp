#include "game/console/Power.h"

#include <filesystem>
#include <fstream>

#include "base/Math.h"

namespace {
std::string FirstBattery() {
  std::error_code none;
  for (const auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", none))
    if (exists(supply.path() / "charge_now", none)) return supply.path();
  return "";
}
}  // namespace

Power::Power(std::string from) : folder(from.empty() ? FirstBattery() : std::move(from)) {
  constexpr float MicrovoltsInVolt = 1e6f;
  voltage = Read("voltage_now") / MicrovoltsInVolt;
  const float charged = Read("capacity") / 100;  // 0 to 1
  if (charged > 0) capacity = ToInt(ToMA(Read("charge_now")) / charged);
}

float Power::electricity() const { return ToMA(Read("current_now")); }

float Power::Read(const char* reading) const {
  std::ifstream file(folder + "/" + reading);
  float value = 0;
  return file >> value ? value : 0;
}
