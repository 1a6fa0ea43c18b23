#pragma once
// How lower code calls upper code that it cannot know: it declares a hook for what it needs, and whoever has the real
// thing gives it from his own .cpp file, so there is no list of those who join.
//
//   inline Hook<int(Node& target)> CountLoot;                                        // below
//   static const bool countsLoot = CountLoot.Give([](Node& target) { return ...; });  // above
//
// What nobody has given yet does what the hook began with, or nothing: then it returns an empty value.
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

  bool Give(Function f) { return function = f, true; }
  Function Given() const { return function; }
  explicit operator bool() const { return function; }
  R operator()(A... a) const {
    if (function) return function(std::forward<A>(a)...);
    if constexpr (std::is_void_v<R> || std::default_initializable<R>)
      return R();
    else  // a task: it may be asked for only while somebody can do it
      throw std::bad_function_call();
  }

 private:
  Function function = nullptr;
};
