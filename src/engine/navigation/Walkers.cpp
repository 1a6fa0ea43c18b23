#include "engine/navigation/Walkers.h"

#include "base/Log.h"
#include "base/Time.h"
#include "engine/World.h"

REGISTER(Component, WalkableGround);
REGISTER(Component, GroundObstacle);
REGISTER(Component, Walker);

namespace {
bool isGroundOld = false;

GroundBox BoxOf(const Node& node, Vec3 size) {
  return {node.WorldPosition(), size * node.WorldScale(), node.WorldRotation().Euler().y};
}
}  // namespace

Navigation& SceneNavigation::Now() {
  static Navigation* navigation = new Navigation;  // never freed: walkers in static objects may leave it at exit
  return *navigation;
}

void SceneNavigation::Reset() {
  if (!Now().HasAgents()) Now() = {};
}

NavigationGround& SceneNavigation::Ground() {
  NavigationGround& ground = Now().ground;
  if (!isGroundOld) return ground;
  isGroundOld = false;
  std::vector<GroundPiece> pieces;
  for (WalkableGround* piece : World::FindAll<WalkableGround>()) pieces.push_back(piece->Piece());
  ground.Build(pieces);
  return ground;
}

void SceneNavigation::Step() {
  const auto& walkers = World::Running<Walker>();
  if (walkers.empty()) return;
  // One cut for all obstacles: when a wave begins, every earlier building has moved since its creation.
  NavigationGround& ground = Ground();
  bool hasMoved = false;
  for (Component* obstacle : World::Running<GroundObstacle>())
    hasMoved |= static_cast<GroundObstacle*>(obstacle)->Follow(ground);
  if (hasMoved) ground.CutObstacles();
  Now().Step(Time.FixedStep);
  for (Component* walker : walkers) static_cast<Walker*>(walker)->Follow();
}

void WalkableGround::Enabled() { isGroundOld = true; }

GroundPiece WalkableGround::Piece() const {
  auto known = FindNavigationArea(area);
  if (!known) Log::Error("{}: there is no navigation area '{}'", GetNode().Path(), area);
  return {BoxOf(GetNode(), size), known.value_or(NavigationArea::Walkable)};
}

void GroundObstacle::Enabled() {
  seenMove = GetNode().MoveCount();
  id = SceneNavigation::Ground().AddObstacle(BoxOf(GetNode(), size));
}
void GroundObstacle::Disabled() { SceneNavigation::Ground().RemoveObstacle(id); }
bool GroundObstacle::Follow(NavigationGround& ground) {
  if (GetNode().MoveCount() == seenMove) return false;
  seenMove = GetNode().MoveCount();
  ground.MoveObstacle(id, BoxOf(GetNode(), size));
  return true;
}

void Walker::Created() {
  agent = std::make_unique<NavigationAgent>(SceneNavigation::Now());
  agent->radius = radius;
  agent->height = height;
  agent->speed = speed;
  agent->angularSpeed = angularSpeed;
  agent->stoppingDistance = stoppingDistance;
  agent->avoidancePriority = avoidancePriority;
  agent->avoidanceQuality = avoidanceQuality;
}

void Walker::Enabled() {
  agent->Place(GetNode().WorldPosition());
  agent->SetFacing(GetNode().WorldRotation().Euler().y);
  agent->SetEnabled(true);
}

void Walker::Follow() {
  GetNode().SetWorldPosition(agent->Position());
  if (agent->turns) GetNode().SetWorldRotation(Quat::AngleAxis(agent->Facing(), {0, 1, 0}));
}
