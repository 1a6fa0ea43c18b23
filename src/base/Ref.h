#pragma once
// References to things that may end while somebody still holds them.
//
// Whoever keeps an object beyond one call keeps a Ref. It reads as none as soon as the object is destroyed, hidden or
// back in its pool, although its memory may live on or serve another purpose by then. Raw pointers live for one call.
#include <cstddef>
#include <cstdint>
#include <type_traits>

// Base of everything that a Ref can point at. Main thread only.
class Referable {
 public:
  Referable() = default;
  Referable(const Referable&) {}  // a copy is another object: references stay with the original
  Referable& operator=(const Referable&) { return *this; }
  virtual ~Referable() { ExpireRefs(); }

  // Ends every reference made so far. New ones may follow: a pooled object starts its next life with this.
  void ExpireRefs();

 protected:
  // The object is marked for destruction: references read none from now on, also those made later.
  void ExpireRefsForGood();

 private:
  template <class T>
  friend class Ref;
  mutable uint64_t life = 0;  // 0 while nobody has asked for a reference
};

namespace RefTable {
uint64_t Begin();  // number of a new life, never given twice in a run
void End(uint64_t life);
inline constexpr uint64_t NoLives[1]{};
inline const uint64_t* lives = NoLives;  // by the lower half of a life's number; the first one stays 0
inline bool IsAlive(uint64_t life) { return lives[static_cast<uint32_t>(life)] == life; }
}  // namespace RefTable

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* to) : object(to) {
    if (!to) return;
    const Referable* base = to;
    if (!base->life) base->life = RefTable::Begin();
    life = base->life;
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& o) : Ref(o.Get()) {}

  T* Get() const { return RefTable::IsAlive(life) ? object : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  // Two references are equal when they mean the same life of the same object; ended ones equal none.
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  T* object = nullptr;
  uint64_t life = 0;
};
