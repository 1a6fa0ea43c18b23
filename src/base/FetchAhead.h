#pragma once
// Those who are called in each frame lie anywhere in memory, and waiting for one takes longer than many a call. So
// whoever walks through a long list of them says where he is, and the next ones are on their way meanwhile.
#include <cstddef>
#include <vector>

template <class T>
void FetchAhead(const std::vector<T*>& list, size_t at) {
  constexpr size_t Ahead = 3, Bytes = 256, Line = 64;  // the first part of each; most of the rest is seldom needed
  const T* next = at + Ahead < list.size() ? list[at + Ahead] : nullptr;
  for (size_t i = 0; next && i < Bytes; i += Line) __builtin_prefetch(reinterpret_cast<const char*>(next) + i);
}
