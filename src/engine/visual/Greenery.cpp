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

// Chooses the places and figures of one Greenery and puts them there.
class Planter {
 public:
  explicit Planter(Greenery& meadow) : meadow(meadow), random(static_cast<uint64_t>(meadow.seed)) {
    const Node& node = meadow.GetNode();
    const Node& around = node.Parent() ? *node.Parent() : node;
    for (const Model* model : around.GetAllInChildren<Model>()) taken.push_back(model->GetNode().WorldPosition());
    if (const Node* later = meadow.places.empty() ? nullptr : World::Find(meadow.places))
      for (const auto& place : later->Children()) taken.push_back(place->WorldPosition());
  }

  void Plant() {
    ChooseClumps();
    if (meadow.clumps && clumps.empty()) return;
    for (int i = 0; i < meadow.count; i++) {
      const Vec3 at = clumps.empty() ? Anywhere() : Around(clumps[static_cast<size_t>(i) % clumps.size()]);
      const float turn = random.Range(0.f, 360.f), scale = random.Range(meadow.size.x, meadow.size.y);
      const auto& figure =
          meadow.figures[static_cast<size_t>(random.Range(0, static_cast<int>(meadow.figures.size())))];
      if (IsFree(at)) Add(figure, at, turn, scale);
    }
  }

 private:
  // All places are relative to the node of the meadow, only `taken` lies in the world.
  bool IsFree(Vec3 at) const {
    const Vec3 place = meadow.GetNode().ToWorld(at);
    return !IsOnRoad(place, meadow.room / 2) && std::ranges::none_of(taken, [&](Vec3 other) {
      return Distance(other.OnGround(), place.OnGround()) < meadow.room;
    });
  }
  Vec3 Anywhere() {
    const float angle = random.Range(0.f, 2 * Pi);
    const float distance = std::sqrt(random.Range(meadow.inner * meadow.inner, 1.f)) * meadow.radius;
    return {std::sin(angle) * distance, 0, std::cos(angle) * distance * meadow.depth};
  }
  Vec3 Around(Vec3 clump) {  // densest in its middle
    const Vec3 way = Quat::FromEuler({0, random.Range(0.f, 360.f), 0}).Forward();
    return clump + way * random.Range(0.f, meadow.spread);
  }
  void ChooseClumps() {
    for (int tries = 0; tries < 20 * meadow.clumps && std::ssize(clumps) < meadow.clumps; tries++) {
      const Vec3 at = Anywhere();
      const bool isApart =
          std::ranges::none_of(clumps, [&](Vec3 other) { return Distance(other, at) < 2 * meadow.spread; });
      if (isApart && IsFree(at)) clumps.push_back(at);
    }
  }
  void Add(const std::string& figure, Vec3 at, float turn, float scale) {
    if (meadow.isTall) taken.push_back(meadow.GetNode().ToWorld(at));
    Node* node = World::Create(figure, &meadow.GetNode());
    node->SetLocal(at, Quat::FromEuler({0, turn, 0}));
    node->SetScale({scale, scale, scale});
    auto* model = node->Add<Model>();
    model->figure = figure;
    model->hasOutline = model->castsShadow = meadow.isTall;
  }

  Greenery& meadow;
  RandomGenerator random;
  std::vector<Vec3> taken;   // by models, and by what will stand there later
  std::vector<Vec3> clumps;  // their middles
};
}  // namespace

void Greenery::Started() {
  if (!figures.empty()) Planter(*this).Plant();
}
