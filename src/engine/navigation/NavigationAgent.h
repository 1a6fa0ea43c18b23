#pragma once
// An agent that walks to a destination by itself. The owner keeps it, sets it up and reads where it is; Navigation
// moves it.
#include "engine/physics/ColliderGrid.h"

class Navigation;

enum class PathStatus {
  Complete,
  Partial  // there is no way: it walks to the reachable point nearest to the destination
};

class NavigationAgent {
 public:
  // Units are metres and seconds. All of these may be changed at any time.
  float radius = 0.5f;
  float height = 2;  // without effect: nothing hangs over the ground
  float speed = 3.5f;
  float angularSpeed = 120;  // degrees
  float stoppingDistance = 0;
  int avoidancePriority = 50;  // 0 to 99: it gives way to agents with the same or a lower number
  int avoidanceQuality = 3;    // 0 (walks into others) to 4
  bool isStopped = false;      // stands, and keeps its destination
  bool turns = true;           // its facing follows the way it walks

  explicit NavigationAgent(Navigation& navigation);
  ~NavigationAgent();
  NavigationAgent(const NavigationAgent&) = delete;

  // Agents begin disabled: then they do not move, ignore destinations and are no obstacles.
  void SetEnabled(bool enabled);
  bool IsEnabled() const { return isEnabled; }
  // Teleports it. It starts from rest and keeps its destination.
  void Place(Vec3 position);
  // Pushes it along the ground, on top of its own walk.
  void Move(Vec3 offset);

  void SetDestination(Vec3 point);
  Vec3 Destination() const { return hasDestination ? destination : position; }
  PathStatus Status() const { return status; }
  // Something was built where it wants to go. It walks as near as it can.
  bool IsPathStale() const;

  Vec3 Position() const { return position; }
  // Its actual progress: nearly zero in a jam, and exactly zero when it stands, even if others push it.
  Vec3 Velocity() const { return velocity; }
  float Facing() const { return facing; }  // degrees about the vertical axis
  void SetFacing(float degrees) { facing = degrees; }

 private:
  friend class Navigation;
  static constexpr int MostNeighbours = 6;
  bool Stands() const { return walk == Vec3{}; }

  Navigation& navigation;
  int id;
  bool isEnabled = false, hasDestination = false, wasDestinationFree = false;
  bool hasArrived = false;
  bool mustDecide = false;  // at the next step, without waiting for its turn
  PathStatus status = PathStatus::Complete;
  Vec3 position, velocity, destination;
  Vec3 target;   // the walkable point that it walks to for its destination
  Vec3 corner;   // the next point on the way there
  Vec3 heading;  // the velocity it decided on
  Vec3 walk;     // the velocity of its own walk, without pushes
  float facing = 0;
  float stuckTime = 0;    // seconds since it last made progress
  int groundVersion = 0;  // of the ground for which target was chosen
  int neighbours[MostNeighbours];
  int neighbourCount = 0;
  ColliderGrid::Place place;
};
