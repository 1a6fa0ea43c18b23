// Measures how long all design tables take to load at once.
#include <chrono>
#include <cstdio>

#include "framework/Bench.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Table.h"

BENCH(tables, options) {
  double best = 1e9;
  size_t rows = 0;
  for (int i = 0; i < 20; i++) {
    ConfigSystem::Release();
    auto start = std::chrono::steady_clock::now();
    for (TableBase* table : TableBase::All()) table->Load();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  for (TableBase* table : TableBase::All()) rows += table->Count();
  std::printf("tables=%zu rows=%zu load_ms=%.2f\n", TableBase::All().size(), rows, best);
  return 0;
}
