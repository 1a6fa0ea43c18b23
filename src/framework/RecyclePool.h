#pragma once
// An object pool for records that are needed by the hundred (hits, show infos, battle state), so that a running battle
// rarely allocates memory. A Pooled owns its record; destroying it clears the record, returns it to the pool and sets
// every Ref to it to null.
//
//   struct DamageInfo : Recyclable { int damage = 0; void Clear() override { damage = 0; } };
//   Pooled<DamageInfo> hit = RecyclePool::Take<DamageInfo>();
//   target.TakeDamage(std::move(hit));
#include <memory>
#include <vector>

#include "base/Ref.h"

class Recyclable : public Referable {
 public:
  // Resets it to the state of a new record. Anything left reaches the next user.
  virtual void Clear() = 0;

 private:
  friend class RecyclePool;
  std::vector<std::unique_ptr<Recyclable>>* idle = nullptr;  // the list of free records
  bool isTaken = false;
};

struct ReturnToPool {
  void operator()(Recyclable* record) const;
};
template <class T>
using Pooled = std::unique_ptr<T, ReturnToPool>;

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
  // For a record that was released from its Pooled. A second release is refused and logged: it would give the record
  // two owners. An exception from Clear reaches the caller, and the half-cleared record is not reused.
  static void Release(Recyclable* record);
  // Keeps the record readable for `seconds` of real time.
  static void ReleaseLater(Pooled<Recyclable> record, float seconds);

  static void Update();  // once a frame
  static void Reset();

 private:
  using Idle = std::vector<std::unique_ptr<Recyclable>>;
  static Idle& NewIdle();
};
