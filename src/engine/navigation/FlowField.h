#pragma once
// The shortest ways from everywhere to one goal. The search spreads out from the goal and stores for each cell the
// corner to walk to next, so any number of walkers can share it for one lookup each. It spreads no farther than Reach
// asks for.
#include "engine/navigation/NavigationGround.h"

class FlowField {
 public:
  void Begin(const NavigationGround& ground, int goal);

  // Spreads on until the cell is reached. False when work, the number of cells that may still be visited, runs out
  // first, or when there is no way.
  bool Reach(int cell, int& work);
  bool IsReached(int cell) const { return steps[cell].isFinal; }
  // The next corner on the way from a cell that was reached; the goal at last.
  int NextCorner(int cell) const { return steps[cell].corner; }

 private:
  struct Step {
    float length = 1e9f;  // of the way to the goal
    int corner = -1;
    bool isFinal = false;
  };
  struct Open {
    float length;
    int cell;
    bool operator<(const Open& o) const { return length != o.length ? length > o.length : cell > o.cell; }
  };
  void Offer(int cell, int corner);
  void Settle(int cell);
  void FindCorner(int cell);

  const NavigationGround* ground = nullptr;
  int goal = -1;
  std::vector<Step> steps;
  std::vector<Open> open;  // a heap, shortest way on top
};
