#include "framework/RecyclePool.h"

#include <deque>
#include <typeinfo>
#include <utility>

#include "base/Log.h"
#include "base/Time.h"

namespace {
struct Leaving {
  double due;
  Pooled<Recyclable> record;
};
struct PoolState {
  std::deque<std::vector<std::unique_ptr<Recyclable>>> idle;  // one list for each class
  std::vector<Leaving> leaving;
};
PoolState& Pools() {
  static auto* state = new PoolState;  // static objects may still return their records while the program ends
  return *state;
}
}  // namespace

void ReturnToPool::operator()(Recyclable* record) const {
  Guarded("RecyclePool", [&] { RecyclePool::Release(record); });
}

RecyclePool::Idle& RecyclePool::NewIdle() { return Pools().idle.emplace_back(); }

void RecyclePool::Release(Recyclable* record) {
  if (!record->isTaken) return Log::Error("RecyclePool: a {} was released that was not in use", typeid(*record).name());
  record->isTaken = false;
  record->ExpireRefs();
  record->Clear();
  record->idle->emplace_back(record);
}

void RecyclePool::ReleaseLater(Pooled<Recyclable> record, float seconds) {
  Pools().leaving.push_back({Time.real + seconds, std::move(record)});
}

// Clearing a record may call ReleaseLater: the list is consistent before each release.
void RecyclePool::Update() {
  auto& leaving = Pools().leaving;
  for (size_t i = 0; i < leaving.size();) {
    if (leaving[i].due > Time.real) {
      i++;
      continue;
    }
    Pooled<Recyclable> record = std::move(leaving[i].record);
    std::swap(leaving[i], leaving.back());
    leaving.pop_back();
  }
}

void RecyclePool::Reset() {
  std::exchange(Pools().leaving, {}).clear();
  for (Idle& idle : Pools().idle) std::exchange(idle, {}).clear();
}
