#include "game/common/GameUtil.h"

#include <map>

#include "base/Time.h"
#include "game/common/CloudBackend.h"
#include "game/common/Singleton.h"

namespace {
struct Clicks : Singleton<Clicks> {
  std::map<std::string, double> last;  // real time, by key
};
}  // namespace

bool Util::GameUtil::CanClick(const std::string& key, float t) {
  auto [click, isFirst] = Clicks::Instance().last.try_emplace(key, Time.real);
  if (!isFirst && Time.real - click->second <= t) return false;
  click->second = Time.real;
  return true;
}
void Util::GameUtil::ClearClickRecords() { Clicks::Instance().last.clear(); }

namespace {
Task<bool> IsCloudHealthy() {
  try {
    co_return co_await Cloud.IsHealthy();
  } catch (const std::exception& e) {
    Log::Error("The cloud cannot be reached: {}", e.what());
  }
  co_return false;
}
}  // namespace

Task<bool> Util::GameUtil::IsOnline() {
  constexpr double Patience = 8;  // seconds of real time
  if (!Cloud.IsEnabled()) co_return true;
  Task<bool> answer = IsCloudHealthy();
  double end = Time.real + Patience;
  if (!answer.IsDone()) co_await Until([&] { return answer.IsDone() || Time.real >= end; });
  if (!answer.IsDone()) co_return false;
  co_return co_await answer;
}
