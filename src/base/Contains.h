#pragma once
// Contains(list, value), Contains(rows, "Bow", &Row::name): what C++23 calls std::ranges::contains.
#include <algorithm>
#include <functional>

template <class List, class Value, class Part = std::identity>
bool Contains(const List& list, const Value& value, Part part = {}) {
  return std::ranges::find(list, value, part) != std::ranges::end(list);
}
