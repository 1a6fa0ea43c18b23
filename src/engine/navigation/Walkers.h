#pragma once
// Navigation as components: ground, obstacles and walkers.
#include <memory>
#include <string>

#include "engine/Component.h"
#include "engine/navigation/Navigation.h"

// A box of ground around the node; one walks on its top. Pieces of one scene make one ground.
class WalkableGround : public Component {
 public:
  Vec3 size{10, 1, 10};
  std::string area = "Walkable";
  RECORD(WalkableGround, size, area)
  void Enabled() override;
  void Disabled() override { Enabled(); }
  GroundPiece Piece() const;
};

// Cuts the ground where it stands while it runs: buildings, walls, rocks.
class GroundObstacle : public Component {
 public:
  Vec3 size{1, 1, 1};
  RECORD(GroundObstacle, size)
  void Enabled() override;
  void Disabled() override;

 private:
  friend struct SceneNavigation;
  bool Follow(NavigationGround& ground);  // whether it has moved: then the ground must be cut
  int id = -1;
  uint32_t seenMove = 0;
};

// Moves its node along the ground to where it is sent.
class Walker : public Component {
 public:
  float radius = 0.5f, height = 2, speed = 3.5f, angularSpeed = 360, stoppingDistance = 0;
  int avoidancePriority = 50, avoidanceQuality = 3;
  RECORD(Walker, radius, height, speed, angularSpeed, stoppingDistance, avoidancePriority, avoidanceQuality)

  NavigationAgent& Agent() { return *agent; }
  void Created() override;
  void Enabled() override;
  void Disabled() override { agent->SetEnabled(false); }

 private:
  friend struct SceneNavigation;
  void Follow();
  std::unique_ptr<NavigationAgent> agent;
};

// The one ground, and its part of a fixed step.
struct SceneNavigation {
  static Navigation& Now();
  static void Reset();  // for a new game, when all walkers are gone
  static void Step();
  static NavigationGround& Ground();  // rebuilt when pieces were added or removed
};
