#pragma once
// An ordered list of callbacks that may change while it is being called: a callback added during a call runs from the
// next call on, and one that was removed or whose owner died is skipped at once. Exceptions are logged and the other
// callbacks still run.
//
//   hurt.Add<&Panel::ShowHurt>(this);        // until references to the panel expire, see Ref.h
//   Subscription s = hurt.Add([] { ... });   // until s dies
//   hurt.Call();
#include <functional>
#include <memory>
#include <tuple>
#include <vector>

#include "base/Log.h"
#include "base/Ref.h"

// Unsubscribes when destroyed; `= {}` does so early. It may outlive the list.
class Subscription {
 public:
  Subscription() = default;

 private:
  template <class... A>
  friend class CallbackList;
  explicit Subscription(std::unique_ptr<Referable> life) : life(std::move(life)) {}
  std::unique_ptr<Referable> life;  // the callback's owner
};

// The part that does not depend on the argument types: compiled once, not in half the game.
class AnyCallbackList {
 public:
  AnyCallbackList(const AnyCallbackList&) = delete;
  AnyCallbackList& operator=(const AnyCallbackList&) = delete;
  void Clear();

 protected:
  explicit AnyCallbackList(const char* name) : name(name) {}
  struct Entry {
    Ref<Referable> owner;                          // null: removed, or the owner is gone
    const char* method;                            // &MethodKey<Method>; null for other callables
    std::function<void(const void* values)> call;  // takes the list's own `Values`
  };
  template <auto>
  static inline char MethodKey = 0;

  Entry* Find(Referable* owner, const char* method);  // the one added last
  void Join(Entry entry);
  void CallAll(const void* values);

 private:
  void EraseDead();
  const char* name;
  std::vector<Entry> entries, joining;
  int depth = 0;
};

template <class... A>
class CallbackList : public AnyCallbackList {
 public:
  using Callback = std::function<void(const A&...)>;

  explicit CallbackList(const char* name = "callback") : AnyCallbackList(name) {}  // the name is for messages

  // This form allocates nothing, and can be taken back by Remove.
  template <auto Method, class T>
  void Add(T* owner) {
    Join({owner, &MethodKey<Method>, Taking([owner](const A&... a) { (owner->*Method)(a...); })});
  }
  template <class F>
  void Add(Referable* owner, F call) {
    Join({owner, nullptr, Taking(std::move(call))});
  }
  template <class F>
  [[nodiscard]] Subscription Add(F call) {
    Subscription subscription(std::make_unique<Referable>());
    Add(subscription.life.get(), std::move(call));
    return subscription;
  }
  // The one added last, when it was added more than once.
  template <auto Method, class T>
  void Remove(T* owner) {
    if (Entry* entry = Find(owner, &MethodKey<Method>)) entry->owner = nullptr;
  }
  template <auto Method, class T>
  bool Has(T* owner) {
    return Find(owner, &MethodKey<Method>);
  }

  void Call(const A&... a) {
    const Values values(a...);
    CallAll(&values);
  }

 private:
  using Values = std::tuple<const A&...>;
  template <class F>
  static auto Taking(F call) {
    return
        [call = std::move(call)](const void* values) mutable { std::apply(call, *static_cast<const Values*>(values)); };
  }
};
