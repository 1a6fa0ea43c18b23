#pragma once
// Weak references to objects that may end before their users do.
//
// Code that keeps an object beyond one call keeps a Ref. It becomes null as soon as the object is destroyed or its
// use ends (an entity is hidden, a procedure is left, a record is back in its pool), even if its memory lives on or is
// reused by then. References to hidden windows and inactive nodes stay valid. Raw pointers are valid for one call.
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
  // For an object about to be destroyed: references to it are null from now on, also those made later.
  void ExpireRefsForGood();

 private:
  template <class T>
  friend class Ref;
  mutable uint64_t life = 0;  // 0 until a reference is made
};

// A life of an object ends when its references expire; a pooled object has several.
namespace RefTable {
uint64_t Begin();  // number of a new life, never given twice in a run
void End(uint64_t life);
inline constexpr uint64_t NoLives[1]{};
inline const uint64_t* lives = NoLives;  // indexed by the lower half of a life; the first one stays 0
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
  // Two references are equal when they mean the same life of the same object; ended ones equal null.
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  T* object = nullptr;
  uint64_t life = 0;
};
