#include "engine/navigation/FlowField.h"

void FlowField::Begin(const NavigationGround& on, int to) {
  ground = &on;
  goal = to;
  steps.assign(on.CellCount(), {});
  open.clear();
  steps[goal] = {0, goal, false};
  open.push_back({0, goal});
}

bool FlowField::Reach(int cell, int& work) {
  while (!steps[cell].isFinal && !open.empty() && work > 0) {
    std::pop_heap(open.begin(), open.end());
    int next = open.back().cell;
    open.pop_back();
    if (steps[next].isFinal) continue;
    work--;
    Settle(next);
  }
  return steps[cell].isFinal;
}

// A neighbour is first assumed to see the same corner; that is checked only when it is settled itself.
void FlowField::Settle(int cell) {
  if (!ground->IsFree(ground->Center(cell), ground->Center(steps[cell].corner))) FindCorner(cell);
  steps[cell].isFinal = true;
  ground->ForEachNeighbour(cell, [&](int next) {
    if (!steps[next].isFinal) Offer(next, steps[cell].corner);
  });
}

void FlowField::Offer(int cell, int corner) {
  float length = steps[corner].length + Distance(ground->Center(cell), ground->Center(corner));
  if (length >= steps[cell].length - 1e-4f) return;
  steps[cell].length = length;
  steps[cell].corner = corner;
  open.push_back({length, cell});
  std::push_heap(open.begin(), open.end());
}

// The corner is hidden from here: uses the corner of another neighbour, or the neighbour itself as the corner.
void FlowField::FindCorner(int cell) {
  Vec3 center = ground->Center(cell);
  Step best;
  ground->ForEachNeighbour(cell, [&](int next) {
    if (!steps[next].isFinal) return;
    int corner = ground->IsFree(center, ground->Center(steps[next].corner)) ? steps[next].corner : next;
    float length = steps[corner].length + Distance(center, ground->Center(corner));
    if (length < best.length) best = {length, corner, false};
  });
  if (best.corner >= 0) steps[cell] = best;
}
