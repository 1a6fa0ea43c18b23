#pragma once
// How each C++ type becomes a Type. Included by Record.h only; a new container is added here.
#include <deque>
#include <map>
#include <unordered_map>

#include "base/OrderedMap.h"
#include "base/OwnedList.h"
#include "base/Record.h"

namespace RecordDetail {
// Makes `Weapon = 3` in the list of ENUM an expression: it ignores the assignment and keeps the enumerator.
template <class E>
struct Kept {
  E value;
  constexpr explicit Kept(E e) : value(e) {}
  constexpr const Kept& operator=(int) const { return *this; }
};
template <class E>
constexpr EnumItem Item(const Kept<E>& kept, std::string_view text) {
  return {static_cast<int>(kept.value), text.substr(0, text.find_first_of(" ="))};
}

template <class T>
struct Make;

template <class T>
  requires std::is_arithmetic_v<T>
struct Make<T> {
  static Type Get() {
    Type::Kind kind = std::is_same_v<T, bool>       ? Type::Bool
                      : std::is_floating_point_v<T> ? Type::Float
                      : std::is_signed_v<T>         ? Type::Int
                                                    : Type::Unsigned;
    return {kind, sizeof(T)};
  }
};
template <>
struct Make<std::string> {
  static Type Get() { return {Type::Text, sizeof(std::string)}; }
};
template <class T>
  requires std::is_enum_v<T>
struct Make<T> {
  static Type Get() { return {Type::Enum, sizeof(T), EnumItems(T{})}; }
};
template <class T>
  requires(std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Color> || std::is_same_v<T, Rect>)
struct Make<T> {
  static Type Get() { return {Type::Floats, sizeof(T)}; }
};
template <class T>
  requires requires { T::RecordFields(); }
struct Make<T> {
  static Type Get() {
    Type t{Type::Record, sizeof(T), {}, T::RecordFields()};
    if constexpr (requires { typename T::RecordBase; }) t.base = [] { return &TypeOf<typename T::RecordBase>(); };
    t.isRow = requires { T::IsSavedAsRow; };
    return t;
  }
};
template <class T>
  requires requires(std::string_view s, T& t) { T::FromText(s, t); }
struct Make<T> {
  static Type Get() {
    Type t{Type::Custom, sizeof(T)};
    t.fromText = [](void* p, std::string_view s) { return T::FromText(s, *static_cast<T*>(p)); };
    t.toText = [](const void* p) { return static_cast<const T*>(p)->ToText(); };
    return t;
  }
};
template <class T>
struct Make<Ref<T>> {
  static Type Get() {
    Type t{Type::Link, sizeof(Ref<T>)};
    t.link = [](void* p, Referable* to) {
      T* target = dynamic_cast<T*>(to);
      if (target) *static_cast<Ref<T>*>(p) = target;
      return target != nullptr;
    };
    t.linked = [](const void* p) -> Referable* { return static_cast<const Ref<T>*>(p)->Get(); };
    return t;
  }
};
template <class V>
Type Sequence() {
  Type t{Type::List, sizeof(V)};
  t.element = &TypeOf<typename V::value_type>;
  t.count = [](const void* p) { return static_cast<const V*>(p)->size(); };
  t.at = [](void* p, size_t i) -> void* {
    V& v = *static_cast<V*>(p);
    if (i == v.size()) v.emplace_back();
    return &v[i];
  };
  t.clear = [](void* p) { static_cast<V*>(p)->clear(); };
  return t;
}
template <class T>
struct Make<std::vector<T>> {
  static Type Get() { return Sequence<std::vector<T>>(); }
};
template <>
struct Make<std::deque<bool>> {  // a vector would pack the flags into bits, which have no address
  static Type Get() { return Sequence<std::deque<bool>>(); }
};
template <class T>
struct Make<OwnedList<T>> {
  static Type Get() { return Sequence<OwnedList<T>>(); }
};
// A set is read and written as its list. A value that a file holds twice stays there twice.
template <class T>
struct Make<OrderedSet<T>> {
  static_assert(sizeof(OrderedSet<T>) == sizeof(std::vector<T>));
  static Type Get() { return Make<std::vector<T>>::Get(); }
};
template <class T>
struct Make<std::optional<T>> {
  using V = std::optional<T>;
  static Type Get() {
    Type t{Type::Optional, sizeof(V)};
    t.element = &TypeOf<T>;
    t.count = [](const void* p) -> size_t { return static_cast<const V*>(p)->has_value(); };
    t.at = [](void* p, size_t) -> void* {
      V& v = *static_cast<V*>(p);
      if (!v) v.emplace();
      return &*v;
    };
    t.clear = [](void* p) { static_cast<V*>(p)->reset(); };
    return t;
  }
};
// Any map with `operator[]` and pairs to walk over: std::map, and the insertion-ordered one of OrderedMap.h.
template <class M>
  requires requires(M m) {
    typename M::key_type;
    typename M::mapped_type;
    m[typename M::key_type{}];
  }
struct Make<M> {
  using K = typename M::key_type;
  static Type Get() {
    Type t{Type::Map, sizeof(M)};
    t.element = &TypeOf<typename M::mapped_type>;
    t.key = &TypeOf<K>;
    t.count = [](const void* p) -> size_t { return static_cast<const M*>(p)->size(); };
    t.clear = [](void* p) { static_cast<M*>(p)->clear(); };
    t.entry = [](void* p, const void* k) -> void* { return &(*static_cast<M*>(p))[*static_cast<const K*>(k)]; };
    t.each = [](const void* p, void* context, void (*visit)(void*, const void*, const void*)) {
      for (const auto& [k, v] : *static_cast<const M*>(p)) visit(context, &k, &v);
    };
    t.make = []() -> void* { return new K{}; };
    t.discard = [](void* k) { delete static_cast<K*>(k); };
    return t;
  }
};
}  // namespace RecordDetail

template <class T>
const Type& TypeOf() {
  static const Type type = [] {
    Type t = RecordDetail::Make<T>::Get();
    if constexpr (std::is_copy_assignable_v<T>)
      t.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    return t;
  }();
  return type;
}
