#pragma once
// Records that come and go by the hundred (hits, show infos, battle state) are taken from here and come back, so that a
// running battle allocates nothing. The one who holds the Pooled owns the record; when it dies the record is cleared
// and waits for the next taker, and every reference to it reads none.
//
//   struct DamageInfo : Recyclable { int damage = 0; void Clear() override { damage = 0; } };
//   Pooled<DamageInfo> hit = RecyclePool::Take<DamageInfo>();
//   target.TakeDamage(std::move(hit));
#include <memory>
#include <vector>

#include "base/Ref.h"

class Recyclable : public Referable {
 public:
  // Back to the state of a new record. Whatever it leaves reaches the next taker.
  virtual void Clear() = 0;

 private:
  friend class RecyclePool;
  std::vector<std::unique_ptr<Recyclable>>* idle = nullptr;  // where it waits when nobody has it
  bool isTaken = false;
};

struct BackToPool {
  void operator()(Recyclable* record) const;
};
template <class T>
using Pooled = std::unique_ptr<T, BackToPool>;

class RecyclePool {
 public:
  template <class T>
  static Pooled<T> Take() {
    static Idle& idle = NewIdle();
    if (idle.empty()) idle.push_back(std::make_unique<T>());
    auto* record = static_cast<T*>(idle.back().release());
    idle.pop_back();
    record->Recyclable::idle = &idle;
    record->Recyclable::isTaken = true;
    return Pooled<T>(record);
  }
  // For a record whose owner let go of the Pooled. One that is back already is refused and logged: somebody else may
  // have it by now. What Clear throws reaches the caller, and the half-cleared record is not used again.
  static void Release(Recyclable* record);
  // Others may read the record for so long, in seconds of real time.
  static void ReleaseLater(Pooled<Recyclable> record, float seconds);

  static void Update();  // once a frame
  static void Reset();

 private:
  using Idle = std::vector<std::unique_ptr<Recyclable>>;
  static Idle& NewIdle();
};
