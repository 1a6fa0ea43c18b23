#pragma once
// Lets a lower layer call a higher one that it must not include: the lower layer declares a hook, and the higher one
// sets the function from its own .cpp file, so there is no central list.
//
//   inline Hook<int(Node& target)> CountLoot;                                        // below
//   static const bool countsLoot = CountLoot.Set([](Node& target) { return ...; });  // above
//
// Until Set is called, a hook runs its initial function; without one it returns an empty value, or throws if its type
// has none.
#include <concepts>
#include <functional>
#include <utility>

template <class F>
class Hook;
template <class R, class... A>
class Hook<R(A...)> {
 public:
  using Function = R (*)(A...);
  Hook() = default;
  template <std::convertible_to<Function> F>
  Hook(F f) : function(f) {}

  bool Set(Function f) { return function = f, true; }
  Function Get() const { return function; }
  explicit operator bool() const { return function; }
  R operator()(A... a) const {
    if (function) return function(std::forward<A>(a)...);
    if constexpr (std::is_void_v<R> || std::default_initializable<R>)
      return R();
    else  // a task: the hook must be set before it is called
      throw std::bad_function_call();
  }

 private:
  Function function = nullptr;
};
