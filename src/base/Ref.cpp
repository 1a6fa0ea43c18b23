#include "base/Ref.h"

#include <vector>

// A life is a slot (lower half) and the slot's generation (upper half, from 1).
namespace {
struct Table {
  std::vector<uint64_t> lives{0};  // the current life of each slot; slot 0 is for dead objects
  std::vector<uint32_t> idle;
};
Table& Lives() {
  static Table* table = new Table;  // outlives every static object that holds a reference
  return *table;
}
constexpr uint64_t NextGeneration = uint64_t{1} << 32;
constexpr uint64_t Dead = NextGeneration;  // a life of slot 0, which is never alive
uint32_t SlotOf(uint64_t life) { return static_cast<uint32_t>(life); }
}  // namespace

uint64_t RefTable::Begin() {
  Table& t = Lives();
  if (t.idle.empty()) {
    t.lives.push_back(t.lives.size() + NextGeneration);
    lives = t.lives.data();
    return t.lives.back();
  }
  uint32_t slot = t.idle.back();
  t.idle.pop_back();
  return t.lives[slot];
}

void RefTable::End(uint64_t life) {
  Table& t = Lives();
  t.lives[SlotOf(life)] = life + NextGeneration;
  t.idle.push_back(SlotOf(life));
}

void Referable::ExpireRefs() {
  if (!life || life == Dead) return;
  RefTable::End(life);
  life = 0;
}

void Referable::ExpireRefsForGood() {
  ExpireRefs();
  life = Dead;
}
