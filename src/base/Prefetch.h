#pragma once
// Prefetches the object three places after `at`. Objects that are called every frame are scattered in memory, and a
// cache miss takes longer than many of the calls: loops over long lists call this at each step.
#include <cstddef>
#include <vector>

template <class T>
void Prefetch(const std::vector<T*>& list, size_t at) {
  constexpr size_t Ahead = 3, Bytes = 256, Line = 64;  // only the first part: the rest is seldom needed
  const T* next = at + Ahead < list.size() ? list[at + Ahead] : nullptr;
  for (size_t i = 0; next && i < Bytes; i += Line) __builtin_prefetch(reinterpret_cast<const char*>(next) + i);
}
