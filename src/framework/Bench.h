#pragma once
// Benchmarks built into the game: ./play --bench NAME runs one and prints its results. BENCH defines and registers one:
//
//   BENCH(battle, options) { ...; return 0; }     // the program's exit status
#include <cstdint>
#include <string>

struct Options;

class Bench {
 public:
  using Measurement = int (*)(const Options&);
  static bool Add(std::string name, Measurement run);
  static inline thread_local uint64_t allocations = 0;  // of this thread; counted by main.cpp
  static int Run(const Options& options);  // throws std::invalid_argument with the known names for an unknown one
};

#define BENCH(name, options)                                                                 \
  static int Bench_##name(const Options&);                                                   \
  [[maybe_unused]] static const bool isBenchKnown_##name = Bench::Add(#name, &Bench_##name); \
  static int Bench_##name([[maybe_unused]] const Options& options)
