#include "game/hub/IslandShore.h"

#include <algorithm>

#include "engine/World.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/Ground.h"

REGISTER(Component, IslandShore);

namespace {
constexpr int GroundPieces = 24, WallPieces = 60;  // with 48 the hero falls into the sea at the bridge to Sleepwalk
constexpr float GroundStep = 360.f / GroundPieces, WallStep = 360.f / WallPieces;

constexpr float GroundThickness = 1;

void AddBox(Node& parent, Layer layer, Vec3 middle, Vec3 along, Vec3 size) {
  Node* node = World::Create("shore", &parent);
  node->layer = static_cast<int>(layer);
  node->SetWorldRotation(Quat::LookRotation(along));
  node->SetWorldPosition(middle);
  auto* box = node->Add<BoxCollider>();
  box->size = size;
  box->Changed();
}

// From the chord between two points of the outline inwards, a little longer so that there is no gap where it bends.
void AddEdge(Node& parent, Layer layer, Vec3 a, Vec3 b, float inwards, float bottom, float top) {
  Vec3 along = (b - a).Normalized(), inside{-along.z, 0, along.x};
  AddBox(parent, layer, (a + b) / 2 + inside * (inwards / 2) + Vec3{0, (bottom + top) / 2, 0}, along,
         {inwards, top - bottom, Distance(a, b) * 1.1f});
}

bool IsWay(Vec3 at, float width) {
  ColliderId found[32];
  QueryFilter ground{.layers = MaskOf(static_cast<int>(Layer::ground))};
  int count = Physics::World().Overlap(at, width / 2, ground, found);
  return std::any_of(found, found + count, [](ColliderId id) { return Physics::World()[id].isTrigger; });
}
}  // namespace

void IslandShore::Started() {
  const auto& island = *GetNode().Get<Island>();
  Vec3 middle = GetNode().WorldPosition();
  AddBox(GetNode(), Layer::ground, middle - Vec3{0, GroundThickness / 2, 0}, {0, 0, 1},
         {island.radius, GroundThickness, island.radius * island.depth});
  for (int i = 0; i < GroundPieces; i++) {
    Vec3 a = island.EdgeAt(static_cast<float>(i) * GroundStep),
         b = island.EdgeAt(static_cast<float>(i + 1) * GroundStep);
    AddEdge(GetNode(), Layer::ground, a, b, Distance((a + b) / 2, middle) * .6f, -GroundThickness, 0);
  }
  for (int i = 0; i < WallPieces; i++) {
    constexpr float Thickness = .4f, Height = 2;
    Vec3 a = island.EdgeAt(static_cast<float>(i) * WallStep), b = island.EdgeAt(static_cast<float>(i + 1) * WallStep);
    if (!IsWay((a + b) / 2, Distance(a, b))) AddEdge(*wall, Layer::wall, a, b, Thickness, 0, Height);
  }
}
