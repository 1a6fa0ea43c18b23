#pragma once
// The ground of a scene and the agents that walk on it. Each step all agents move; ways and headings are chosen in
// turns, and agents with about the same destination share one way.
#include <memory>

#include "engine/navigation/FlowField.h"
#include "engine/navigation/NavigationAgent.h"

class Navigation {
 public:
  NavigationGround ground;

  void Step(float seconds);  // once a fixed step
  bool HasAgents() const {
    return std::ranges::any_of(agents, [](const NavigationAgent* agent) { return agent; });
  }

 private:
  friend class NavigationAgent;
  struct SharedFlowField {
    FlowField flow;
    Vec3 goal;
    int groundVersion = -1;
    int lastUse = -1;  // the step
  };

  void ChooseTarget(NavigationAgent& agent);
  void Decide(NavigationAgent& agent);
  void FindCorner(NavigationAgent& agent);
  const FlowField* FindFlowField(int cell, Vec3 target, float distance);
  SharedFlowField* NearestFlowField(Vec3 target, float within, int cell);
  SharedFlowField& AddFlowField(Vec3 target);
  void FindNeighbours(NavigationAgent& agent);
  void ChooseHeading(NavigationAgent& agent);
  bool IsPlaceTaken(const NavigationAgent& agent) const;
  void Advance(NavigationAgent& agent, float seconds);
  static bool IsStuck(NavigationAgent& agent, float seconds);
  Vec3 Pressure(const NavigationAgent& agent) const;
  void TurnTowardsWalk(NavigationAgent& agent, float seconds);
  void UpdateGrid(NavigationAgent& agent);
  void Forget(NavigationAgent& agent);
  // Where it stands, or the ground beside it while a building stands on it.
  Vec3 Footing(const NavigationAgent& agent) const {
    return ground.Nearest(agent.position, 5).value_or(agent.position);
  }

  std::vector<NavigationAgent*> agents;     // by id; null where one was destroyed
  std::vector<Vec3> places;                 // of the agents, contiguous for fast neighbour searches
  ColliderGrid grid{ColliderGrid::Points};  // the enabled ones by place
  std::vector<std::unique_ptr<SharedFlowField>> flowFields;
  int step = 0;
  int work = 0;  // cells that flow fields may still visit in this step
};
