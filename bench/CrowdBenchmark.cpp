// A crowd of battle size: agents walk round buildings to a camp, pass each other and look for foes.
#include <benchmark/benchmark.h>

#include <deque>
#include <random>

#include "engine/navigation/Navigation.h"
#include "engine/physics/PhysicsWorld.h"

namespace {
constexpr float Dt = 0.02f;
constexpr int Targetable = 1, Ground = 2;

struct Battlefield {
  PhysicsWorld physics;
  Navigation navigation;
  std::deque<NavigationAgent> agents;
  std::vector<ColliderId> bodies;
  std::mt19937 random{5};
  int step = 0;

  explicit Battlefield(int count) {
    GroundPiece ground{{{0, -0.5f, 0}, {80, 1, 80}}};
    navigation.ground.Build({&ground, 1});
    Build({0, 1, 0}, {4, 2, 4}, 0);
    for (int i = 0; i < 24; i++) {
      float angle = i * 2.4f, away = 7 + i * 0.9f;
      Build({std::cos(angle) * away, 1, std::sin(angle) * away}, {2.5f, 2, 2.5f}, i * 17.f);
    }
    for (int i = 0; i < count; i++) AddWalker();
  }
  void Build(Vec3 center, Vec3 size, float degrees) {
    navigation.ground.AddObstacle({center, size, degrees});
    physics.Add({.shape = ColliderShape::Box(size, degrees), .position = center, .layer = Ground});
  }
  Vec3 Around(float least, float most) {
    float angle = random() % 3600 * 0.1f * DegreesToRadians;
    float away = least + (most - least) * (random() % 1000) / 1000.f;
    return {std::cos(angle) * away, 0, std::sin(angle) * away};
  }
  void AddWalker() {
    NavigationAgent& agent = agents.emplace_back(navigation);
    agent.radius = 0.4f;
    agent.avoidancePriority = 40 + random() % 60;
    agent.SetEnabled(true);
    SendOff(agent);
    bodies.push_back(
        physics.Add({.shape = ColliderShape::Capsule(0.5f, 1.6f), .layer = Targetable, .isTrigger = true}));
  }
  void SendOff(NavigationAgent& agent) {
    agent.Place(*navigation.ground.Nearest(Around(20, 38), 5));
    agent.SetDestination(Around(3, 6));
  }
  // Agents that have reached the camp are sent off again, so that the crowd never settles.
  void Walk() {
    navigation.Step(Dt);
    for (size_t i = 0; i < agents.size(); i++) {
      if (agents[i].Velocity() == Vec3{} && random() % 100 == 0) SendOff(agents[i]);
      physics.Move(bodies[i], agents[i].Position() + Vec3{0, 0.8f, 0});
    }
  }
  // Each searches for foes every 0.3 seconds and tests its line of sight to them. One in ten is on our side.
  int Look() {
    int seen = 0;
    ColliderId found[300];
    step++;
    for (size_t i = step % 15; i < bodies.size(); i += 15) {
      Vec3 eye = physics[bodies[i]].position;
      int count = physics.Overlap(eye, 5, {1 << Targetable}, found);
      for (int id : std::span(found, count))
        if ((id % 10 == 0) != (bodies[i] % 10 == 0))
          seen += !physics.IsLineBlocked(eye, physics[id].position, {1 << Ground});
    }
    return seen;
  }
  // A bullet's step for every second walker.
  int Shoot() {
    int hits = 0;
    QueryHit touched[64];
    for (size_t i = 0; i < bodies.size(); i += 2) {
      Vec3 from = physics[bodies[i]].position, direction{std::cos(i * 1.f), 0, std::sin(i * 1.f)};
      hits += physics.Sweep(from, direction, 0.4f, 0.2f, {1 << Targetable | 1 << Ground}, touched);
    }
    return hits;
  }
};

void Crowd(benchmark::State& state, void (*part)(Battlefield&)) {
  Battlefield field(static_cast<int>(state.range(0)));
  for (int i = 0; i < 500; i++) field.Walk();
  for (auto _ : state) part(field);
}
void WalkOnly(Battlefield& f) { f.Walk(); }
void LookOnly(Battlefield& f) { benchmark::DoNotOptimize(f.Look()); }
void ShootOnly(Battlefield& f) { benchmark::DoNotOptimize(f.Shoot()); }
void RaiseTriggers(Battlefield& f) { f.physics.RaiseTriggers(); }
void WholeStep(Battlefield& f) {
  f.Walk();
  benchmark::DoNotOptimize(f.Look() + f.Shoot());
  f.physics.RaiseTriggers();
}
// A tower is built and removed in turn; all agents replan.
void Rebuild(Battlefield& f) {
  int tower = f.navigation.ground.AddObstacle({{15, 0, 3}, {3, 2, 3}});
  for (int i = 0; i < 10; i++) f.Walk();
  f.navigation.ground.RemoveObstacle(tower);
  for (int i = 0; i < 10; i++) f.Walk();
}
}  // namespace

BENCHMARK_CAPTURE(Crowd, walk, WalkOnly)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Crowd, look, LookOnly)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Crowd, shoot, ShootOnly)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Crowd, triggers, RaiseTriggers)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Crowd, step, WholeStep)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Crowd, twentyStepsWithBuilding, Rebuild)->Arg(200)->Unit(benchmark::kMicrosecond);
