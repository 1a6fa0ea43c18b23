#include <gmock/gmock.h>

#include <random>

#include "engine/physics/PhysicsWorld.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct RandomShapes {
  std::mt19937 generator{7};
  float Number(float from, float to) { return from + (to - from) * static_cast<float>(generator() % 10001) / 10000; }
  Vec3 Point(float width) { return {Number(-width, width), Number(-3, 3), Number(-width, width)}; }
  ColliderShape Shape() {
    switch (generator() % 4) {
      case 0:
        return ColliderShape::Sphere(Number(0.1f, 3));
      case 1:
        return ColliderShape::Capsule(Number(0.1f, 1), Number(1, 4));
      case 2:
        return ColliderShape::Box({Number(10, 40), 1, Number(10, 40)}, Number(0, 360));
      default:
        return ColliderShape::Box({Number(0.2f, 6), Number(0.2f, 4), Number(0.2f, 6)}, Number(0, 360));
    }
  }
  void Fill(PhysicsWorld& world, int count, float width) {
    for (int i = 0; i < count; i++) world.Add({.shape = Shape(), .position = Point(width), .layer = i % 3});
  }
};

float Gap(const PhysicsWorld& world, ColliderId id, Vec3 point) {
  return NearestSurface(world[id].shape, point - world[id].position).distance;
}

// The reference for sweeps and rays: moves the ball along the line in steps of 2 cm.
constexpr float Pace = 0.02f;
struct Walked {
  float touch = -1;      // distance to the touch, -1: none
  float nearest = 1e9f;  // the smallest gap so far
};
Walked WalkUntilTouch(const PhysicsWorld& world, ColliderId id, Vec3 start, Vec3 direction, float length,
                      float radius) {
  Walked walked;
  for (float t = 0; t <= length && walked.touch < 0; t += Pace) {
    walked.nearest = std::min(walked.nearest, Gap(world, id, start + direction * t) - radius);
    if (walked.nearest <= 0) walked.touch = t;
  }
  return walked;
}
}  // namespace

TEST(PhysicsWorld, SweepsAndRaysAgreeWithWalkingTheLine) {
  constexpr int Colliders = 60, Casts = 150;
  RandomShapes random;
  PhysicsWorld world;
  random.Fill(world, Colliders, 75);  // some lie beyond the edge of the grid
  int touches = 0;
  for (int cast = 0; cast < Casts; cast++) {
    Vec3 start = random.Point(70), direction = (random.Point(70) - start).Normalized();
    float length = random.Number(0.1f, 140), radius = cast % 3 ? random.Number(0.05f, 3) : 0;
    std::vector<QueryHit> hits(Colliders);
    hits.resize(world.Sweep(start, direction, length, radius, {1 | 4}, hits));
    auto hitOf = [&](ColliderId id) { return std::ranges::find(hits, id, &QueryHit::collider); };
    float nearest = 1e9f;
    for (ColliderId id = 0; id < Colliders; id++) {
      if (world[id].layer == 1) {
        EXPECT_EQ(hitOf(id), hits.end());
        continue;
      }
      Walked expected = WalkUntilTouch(world, id, start, direction, length, radius);
      if (expected.touch < 0 && expected.nearest < 2e-3f) continue;  // too close to call at this pace
      ASSERT_EQ(expected.touch >= 0, hitOf(id) != hits.end()) << "cast " << cast << " collider " << id;
      if (expected.touch < 0) continue;
      touches++;
      EXPECT_NEAR(hitOf(id)->distance, expected.touch, Pace * 1.1f);
      if (expected.touch == 0) continue;
      EXPECT_NEAR(Gap(world, id, hitOf(id)->point), 0, 2e-3f);
      nearest = std::min(nearest, hitOf(id)->distance);
    }
    EXPECT_TRUE(std::ranges::is_sorted(hits, {}, &QueryHit::distance));
    if (radius > 0) continue;
    QueryHit ray = world.Raycast(start, direction, length, {1 | 4});
    EXPECT_EQ(static_cast<bool>(ray), nearest < 1e9f);
    if (ray) EXPECT_EQ(ray.distance, nearest);
    EXPECT_EQ(world.IsLineBlocked(start, start + direction * length, {1 | 4}), static_cast<bool>(ray));
  }
  EXPECT_GT(touches, 100);
}

TEST(PhysicsWorld, OverlapAgreesWithMeasuringEveryCollider) {
  RandomShapes random;
  PhysicsWorld world;
  random.Fill(world, 200, 75);
  for (int i = 0; i < 100; i++) world.Move(i, random.Point(75));
  for (int i = 0; i < 300; i++) {
    Vec3 center = random.Point(80);
    float radius = random.Number(0, 10);
    std::vector<ColliderId> expected, found(200);
    for (ColliderId id = 0; id < 200; id++)
      if (Gap(world, id, center) <= radius) expected.push_back(id);
    found.resize(world.Overlap(center, radius, {}, found));
    ASSERT_EQ(found, expected);
  }
}

TEST(PhysicsWorld, SmallBuffersKeepTheFirst) {
  PhysicsWorld world;
  for (float x : {5.f, 1.f, 3.f}) world.Add({.shape = ColliderShape::Sphere(0.5f), .position = {x, 0, 0}});
  ColliderId ids[2];
  EXPECT_EQ(world.Overlap({}, 9, {}, ids), 2);
  EXPECT_THAT(ids, ElementsAre(0, 1));
  QueryHit hits[2];
  EXPECT_EQ(world.Sweep({}, {1, 0, 0}, 9, 0.1f, {}, hits), 2);
  EXPECT_EQ(hits[0].collider, 1);
  EXPECT_EQ(hits[1].collider, 2);
}

TEST(PhysicsWorld, AnOverlapAtTheStartCountsForBallsAndNotForRays) {
  PhysicsWorld world;
  ColliderId around = world.Add({.shape = ColliderShape::Sphere(2), .isTrigger = true});
  ColliderId wall = world.Add({.shape = ColliderShape::Box({1, 4, 4}), .position = {5, 0, 0}});
  QueryHit hits[4];
  ASSERT_EQ(world.Sweep({}, {1, 0, 0}, 5, 0.5f, {}, hits), 2);
  EXPECT_EQ(hits[0].collider, around);
  EXPECT_EQ(hits[0].distance, 0);
  EXPECT_EQ(hits[0].normal, (Vec3{-1, 0, 0}));
  EXPECT_EQ(world.Raycast({}, {1, 0, 0}, 9, {}).collider, wall);
  EXPECT_TRUE(world.IsLineBlocked({-4, 0, 0}, {}, {}));
  EXPECT_FALSE(world.IsLineBlocked({-4, 0, 0}, {}, {~0u, false}));
}

// A trigger for the layer of walkers, and one walker in its middle.
class Triggers : public testing::Test {
 protected:
  static constexpr int Walkers = 2;
  Triggers() {
    world.onTrigger = [this](const TriggerEvent& e) {
      heard.push_back({e.phase, e.other});
      if (reaction) reaction(e);
    };
  }
  std::vector<std::pair<TriggerPhase, ColliderId>> Step() {
    heard.clear();
    world.RaiseTriggers();
    return heard;
  }
  PhysicsWorld world;
  std::function<void(const TriggerEvent&)> reaction;
  std::vector<std::pair<TriggerPhase, ColliderId>> heard;
  ColliderId place = world.Add({.shape = ColliderShape::Capsule(2, 4), .hears = 1 << Walkers, .isTrigger = true});
  ColliderId walker = world.Add({.shape = ColliderShape::Capsule(0.5f, 2), .layer = Walkers});
  std::pair<TriggerPhase, ColliderId> enter{TriggerPhase::Enter, walker}, stay{TriggerPhase::Stay, walker},
      exit{TriggerPhase::Exit, walker};
};

TEST_F(Triggers, EveryWayOfEnteringAndLeavingIsReported) {
  struct {
    const char* name;
    std::function<void()> leave, come;
  } cases[] = {
      {"teleport", [&] { world.Move(walker, {50, 0, 0}); }, [&] { world.Move(walker, {}); }},
      {"switch", [&] { world.SetEnabled(walker, false); }, [&] { world.SetEnabled(walker, true); }},
      {"size of the place", [&] { world.Move(place, {3, 0, 0}, ColliderShape::Sphere(0.1f)); },
       [&] { world.Move(place, {3, 0, 0}, ColliderShape::Sphere(3)); }},
      {"layer", [&] { world.SetRole(walker, 5, 0, false); }, [&] { world.SetRole(walker, Walkers, 0, false); }},
  };
  EXPECT_THAT(Step(), ElementsAre(enter));
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    EXPECT_THAT(Step(), ElementsAre(stay));
    c.leave();
    EXPECT_THAT(Step(), ElementsAre(exit));
    EXPECT_THAT(Step(), IsEmpty());
    c.come();
    EXPECT_THAT(Step(), ElementsAre(enter));
  }
}

TEST_F(Triggers, SwitchingOffAndOnBetweenStepsIsANewVisit) {
  Step();
  world.SetEnabled(walker, false);
  world.SetEnabled(walker, true);
  EXPECT_THAT(Step(), ElementsAre(exit, enter));
  EXPECT_THAT(Step(), ElementsAre(stay));
}

TEST_F(Triggers, RemovalIsToldAtOnceAndItsIdMayServeAgain) {
  Step();
  heard.clear();
  world.Remove(walker);
  EXPECT_THAT(heard, ElementsAre(exit));
  EXPECT_EQ(world.Add({.shape = ColliderShape::Sphere(1), .layer = Walkers}), walker);
  EXPECT_THAT(Step(), ElementsAre(enter));
}

TEST_F(Triggers, ExitsComeBeforeEnters) {
  world.Move(place, {20, 0, 0});
  ColliderId second = world.Add({.shape = ColliderShape::Box({2, 2, 2}, 45), .hears = 1 << Walkers, .isTrigger = true});
  Step();
  world.Move(walker, {20, 0, 0});
  std::vector<ColliderId> listeners;
  reaction = [&](const TriggerEvent& e) { listeners.push_back(e.listener); };
  EXPECT_THAT(Step(), ElementsAre(exit, enter));
  EXPECT_THAT(listeners, ElementsAre(second, place));
}

TEST_F(Triggers, HandlersMayRemoveBothAndAddOthers) {
  ColliderId neighbour = world.Add({.shape = ColliderShape::Sphere(1), .layer = Walkers, .isTrigger = true});
  reaction = [&](const TriggerEvent& e) {
    reaction = nullptr;
    world.Remove(e.other);
    world.Remove(e.listener);
    for (int i = 0; i < 100; i++) world.Add({.shape = ColliderShape::Sphere(1), .layer = Walkers});
  };
  EXPECT_THAT(Step(), ElementsAre(enter, exit))
      << "the neighbour " << neighbour << " is not reported to a removed collider";
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(Triggers, SolidsDoNotHearEachOther) {
  world.Remove(place);
  world.Add({.shape = ColliderShape::Sphere(1), .hears = 1 << Walkers});
  EXPECT_THAT(Step(), IsEmpty());
}

TEST(ColliderShape, TurnedBoxesOverlapWhenTheirSidesDo) {
  ColliderShape square = ColliderShape::Box({2, 2, 2}), diamond = ColliderShape::Box({2, 2, 2}, 45);
  EXPECT_TRUE(Overlaps(square, diamond, {2.4f, 0, 0}));
  EXPECT_FALSE(Overlaps(square, diamond, {2.45f, 0, 0}));
  EXPECT_FALSE(Overlaps(square, diamond, {1.8f, 0, 1.8f}));  // the diamond's side passes the square's corner
  EXPECT_TRUE(Overlaps(square, square, {1.9f, 0, 1.9f}));
  EXPECT_FALSE(Overlaps(square, square, {0, 2.1f, 0}));
}

TEST(PhysicsWorld, AnEmptiedWorldBeginsAnew) {
  PhysicsWorld world;
  for (int id : {0, 1, 2}) EXPECT_EQ(world.Add({}), id);
  for (int id : {1, 0, 2}) world.Remove(id);
  for (int id : {0, 1, 2}) EXPECT_EQ(world.Add({}), id);
}
