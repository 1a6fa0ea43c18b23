#pragma once
// An ordered list of callbacks that may change while it is being called: what joins is called from the next call on,
// what leaves or dies is not called any more, not even in the call that runs. A callback that throws is logged and the
// others go on.
//
//   hurt.Add<&Panel::ShowHurt>(this);        // until the panel is destroyed, hidden or back in its pool
//   Subscription s = hurt.Add([] { ... });   // until s dies
//   hurt.Call();
#include <functional>
#include <memory>
#include <vector>

#include "base/Log.h"
#include "base/Ref.h"

// Whoever holds this listens; `= {}` ends it early. It may outlive the list.
class Subscription {
 public:
  Subscription() = default;

 private:
  template <class... A>
  friend class CallbackList;
  explicit Subscription(std::unique_ptr<Referable> life) : life(std::move(life)) {}
  std::unique_ptr<Referable> life;  // the callback's owner
};

template <class... A>
class CallbackList {
 public:
  using Callback = std::function<void(const A&...)>;

  explicit CallbackList(const char* name = "callback") : name(name) {}  // the name is for messages
  CallbackList(const CallbackList&) = delete;
  CallbackList& operator=(const CallbackList&) = delete;

  // This form allocates nothing, and can be taken back by Remove.
  template <auto Method, class T>
  void Add(T* owner) {
    Join({owner, &MethodKey<Method>, [owner](const A&... a) { (owner->*Method)(a...); }});
  }
  void Add(Referable* owner, Callback call) { Join({owner, nullptr, std::move(call)}); }
  [[nodiscard]] Subscription Add(Callback call) {
    Subscription subscription(std::make_unique<Referable>());
    Add(subscription.life.get(), std::move(call));
    return subscription;
  }
  // The one added last, when it was added more than once.
  template <auto Method, class T>
  void Remove(T* owner) {
    if (Entry* entry = Find<Method>(owner)) entry->owner = nullptr;
  }
  template <auto Method, class T>
  bool Has(T* owner) {
    return Find<Method>(owner);
  }
  void Clear() {
    for (auto* list : {&entries, &joining})
      for (Entry& entry : *list) entry.owner = nullptr;
    if (depth == 0) EraseDead();
  }

  void Call(const A&... a) {
    depth++;
    bool hasDead = false;
    for (size_t i = 0; i < entries.size(); i++) {
      if (entries[i].owner)
        Guarded(name, [&] { entries[i].call(a...); });
      else
        hasDead = true;
    }
    if (--depth > 0) return;
    if (hasDead) EraseDead();
    for (Entry& entry : joining) entries.push_back(std::move(entry));
    joining.clear();
  }

 private:
  struct Entry {
    Ref<Referable> owner;  // none: it has left
    const char* method;    // tells which method it is; null for other callables
    Callback call;
  };
  template <auto>
  static inline char MethodKey = 0;

  template <auto Method>
  Entry* Find(Referable* owner) {
    for (auto* list : {&joining, &entries})
      for (size_t i = list->size(); i-- > 0;)
        if ((*list)[i].method == &MethodKey<Method> && (*list)[i].owner == owner) return &(*list)[i];
    return nullptr;
  }
  // While callbacks run, nothing in `entries` may move: one of them is the callback that asks.
  void Join(Entry entry) {
    if (depth > 0) return joining.push_back(std::move(entry));
    if (entries.size() == entries.capacity()) EraseDead();  // a list that is never called must not grow for ever
    entries.push_back(std::move(entry));
  }
  void EraseDead() {
    std::erase_if(entries, [](const Entry& entry) { return !entry.owner; });
  }

  const char* name;
  std::vector<Entry> entries, joining;
  int depth = 0;
};
