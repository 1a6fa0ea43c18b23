#pragma once
// Measurements that run whole scenes: ./play --bench NAME prints one line. A measurement joins by one line in the file
// that knows the thing:
//
//   BENCH(battle, options) { ...; return 0; }     // the program's exit status
#include <cstdint>
#include <string>

struct Options;

class Bench {
 public:
  using Measurement = int (*)(const Options&);
  static bool Add(std::string name, Measurement run);
  static inline thread_local uint64_t allocations = 0;  // by this thread, counted by the program's main file
  static int Run(const Options& options);  // throws std::invalid_argument, naming those that exist, for an unknown one
};

#define BENCH(name, options)                                                                 \
  static int Bench_##name(const Options&);                                                   \
  [[maybe_unused]] static const bool isBenchKnown_##name = Bench::Add(#name, &Bench_##name); \
  static int Bench_##name([[maybe_unused]] const Options& options)
