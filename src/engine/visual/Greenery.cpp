#include "engine/visual/Greenery.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/World.h"
#include "engine/visual/Ground.h"
#include "engine/visual/Model.h"

REGISTER(Component, Greenery);

namespace {
bool IsOnRoad(Vec3 place, float room) {
  return std::ranges::any_of(World::Running<Road>(),
                             [&](Component* c) { return static_cast<Road*>(c)->Covers(place, room); });
}
}  // namespace

void Greenery::Started() {
  if (figures.empty()) return;
  const Node* around = GetNode().Parent() ? GetNode().Parent() : &GetNode();
  std::vector<Vec3> taken;
  for (const Model* model : around->GetAllInChildren<Model>()) taken.push_back(model->GetNode().WorldPosition());
  if (const Node* later = places.empty() ? nullptr : World::Find(places))
    for (const auto& place : later->Children()) taken.push_back(place->WorldPosition());
  Random random(static_cast<uint64_t>(seed));
  const auto isFree = [&](Vec3 place) {
    return !IsOnRoad(place, room / 2) &&
           std::ranges::none_of(taken, [&](Vec3 t) { return Distance(t.OnGround(), place.OnGround()) < room; });
  };
  const auto anywhere = [&] {
    const float angle = random.Float(0, 2 * Pi), distance = std::sqrt(random.Float(inner * inner, 1)) * radius;
    return Vec3{std::sin(angle) * distance, 0, std::cos(angle) * distance * depth};
  };
  std::vector<Vec3> middles;
  for (int tries = 0; tries < 20 * clumps && std::ssize(middles) < clumps; tries++) {
    const Vec3 at = anywhere();
    const bool isApart = std::ranges::none_of(middles, [&](Vec3 m) { return Distance(m, at) < 2 * spread; });
    if (isApart && isFree(GetNode().ToWorld(at))) middles.push_back(at);
  }
  if (clumps && middles.empty()) return;
  for (int i = 0; i < count; i++) {
    Vec3 at;
    if (middles.empty()) {
      at = anywhere();
    } else {  // densest in the middle
      const Vec3 way = Quat::FromEuler({0, random.Float(0, 360), 0}).Forward();
      at = middles[static_cast<size_t>(i) % middles.size()] + way * random.Float(0, spread);
    }
    float turn = random.Float(0, 360), scale = random.Float(size.x, size.y);
    const std::string& figure = figures[static_cast<size_t>(random.Int(0, static_cast<int>(figures.size())))];
    Vec3 place = GetNode().ToWorld(at);
    if (!isFree(place)) continue;
    if (isTall) taken.push_back(place);
    Node* node = World::Create(figure, &GetNode());
    node->SetLocal(at, Quat::FromEuler({0, turn, 0}));
    node->SetScale(Vec3{1, 1, 1} * scale);
    auto* model = node->Add<Model>();
    model->figure = figure;
    model->hasOutline = model->castsShadow = isTall;
  }
}
