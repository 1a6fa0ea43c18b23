#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "engine/navigation/Navigation.h"

namespace {
constexpr float Dt = 0.02f;

// An island of 60 by 60 metres.
class NavigationTest : public testing::Test {
 protected:
  Navigation navigation;
  std::deque<NavigationAgent> agents;
  NavigationTest() {
    GroundPiece ground{{{0, -0.5f, 0}, {60, 1, 60}}};
    navigation.ground.Build({&ground, 1});
  }
  NavigationAgent& Add(Vec3 position) {
    NavigationAgent& agent = agents.emplace_back(navigation);
    agent.Place(position);
    agent.SetEnabled(true);
    return agent;
  }
  void Run(float seconds) {
    for (float t = 0; t < seconds; t += Dt) navigation.Step(Dt);
  }
  int Wall(Vec3 center, Vec3 size, float degrees = 0) { return navigation.ground.AddObstacle({center, size, degrees}); }
};
}  // namespace

TEST_F(NavigationTest, WalksTheShortWayRoundAWallAndStandsStill) {
  Wall({0, 1, 3}, {1, 2, 14});  // its ends at z = -4 and z = 10
  NavigationAgent& agent = Add({-10, 0, 0});
  agent.SetDestination({10, 0, 0});
  EXPECT_EQ(agent.Status(), PathStatus::Complete);
  float walked = 0;
  for (int i = 0; i < 1000 && (i < 2 || agent.Velocity() != Vec3{}); i++) {
    Vec3 before = agent.Position();
    navigation.Step(Dt);
    walked += Distance(before, agent.Position());
    ASSERT_TRUE(navigation.ground.IsWalkable(agent.Position()) || i == 0) << agent.Position().x;
  }
  EXPECT_LT(Distance(agent.Position(), {10, 0, 0}), 0.11f);
  float shortest = 2 * std::hypot(9.1f, 4.4f) + 1.8f;  // round the corners at the margin
  EXPECT_LT(walked, shortest * 1.04f);
  EXPECT_NEAR(agent.Facing(), 90 - 26, 10);
  Vec3 rest = agent.Position();
  Run(1);
  EXPECT_EQ(agent.Velocity(), Vec3{});
  EXPECT_EQ(agent.Position(), rest);
}

TEST_F(NavigationTest, WaysAreNearlyAsShortAsTheyCanBe) {
  Wall({0, 0, 0}, {6, 2, 6}, 45);
  Wall({8, 0, 8}, {10, 2, 1}, 20);
  const NavigationGround& ground = navigation.ground;
  FlowField way;
  int goal = ground.CellOf({12, 0, 14}), work = 1 << 20;
  way.Begin(ground, goal);
  // Every corner is visible from the one before, and no way gets shorter through a neighbour cell.
  auto length = [&](int cell) {
    float sum = 0;
    for (; cell != goal; cell = way.NextCorner(cell))
      sum += Distance(ground.Center(cell), ground.Center(way.NextCorner(cell)));
    return sum;
  };
  for (int cell = 0; cell < ground.CellCount(); cell += 7) {
    if (!ground.IsWalkable(cell)) continue;
    ASSERT_TRUE(way.Reach(cell, work));
    ASSERT_TRUE(ground.IsFree(ground.Center(cell), ground.Center(way.NextCorner(cell))));
    ground.ForEachNeighbour(cell, [&](int next) {
      ASSERT_TRUE(way.Reach(next, work));
      EXPECT_LT(length(cell), length(next) + NavigationGround::CellSize * 1.5f);
    });
  }
}

TEST_F(NavigationTest, BuildingsCutTheGroundWhileTheyStand) {
  NavigationAgent& agent = Add({-10, 0, 0});
  agent.SetDestination({10, 0, 0});
  int across = Wall({0, 0, 0}, {1, 1, 70});
  Run(6);
  EXPECT_EQ(agent.Status(), PathStatus::Partial);
  EXPECT_NEAR(agent.Position().x, -0.9f, 0.3f);
  EXPECT_EQ(agent.Velocity(), Vec3{});
  EXPECT_FALSE(agent.IsPathStale());
  navigation.ground.RemoveObstacle(across);
  Wall({10.5f, 0, 0}, {2, 1, 2});  // on its destination
  Run(6);
  EXPECT_EQ(agent.Status(), PathStatus::Complete);
  EXPECT_TRUE(agent.IsPathStale());
  EXPECT_NEAR(agent.Position().x, 9.1f, 0.1f);
  Wall(agent.Position(), {3, 1, 3});  // one on top of it: it moves out
  Run(2);
  EXPECT_TRUE(navigation.ground.IsWalkable(agent.Position()));
  agent.SetDestination({0, 0, 20});
  EXPECT_FALSE(agent.IsPathStale());
}

// Otherwise an agent could enter a pocket without a way back.
TEST_F(NavigationTest, AGapTooNarrowForAWayCannotBeWalked) {
  constexpr float Middle = 0.25f;  // of a row of cells: .8 m leave room for a step, but by rounding none for a path
  Wall({0, 0, Middle + 20.4f}, {1, 1, 40});
  Wall({0, 0, Middle - 20.4f}, {1, 1, 40});
  Vec3 at{-3, 0, Middle};
  ASSERT_NE(navigation.ground.RegionOf(at), navigation.ground.RegionOf({3, 0, Middle}));
  for (int i = 0; i < 200; i++) at = navigation.ground.Walk(at, {0.07f, 0, 0});
  EXPECT_LT(at.x, 0);
}

TEST_F(NavigationTest, AnAgentPushedIntoAPocketComesOut) {
  for (float side : {-1.5f, 1.5f}) Wall({side, 0, 0}, {1, 1, 4}), Wall({0, 0, side}, {4, 1, 1});
  NavigationAgent& agent = Add({0.2f, 0, 0});
  agent.SetDestination({10, 0, 0});
  Run(10);
  EXPECT_GT(agent.Position().x, 9);
}

// An inner corner has no slope that leads out of it, and neither has the open sea.
TEST_F(NavigationTest, AnAgentThatStartsBesideTheGroundMovesOntoIt) {
  GroundPiece cross[] = {{{{0, -0.5f, 0}, {33, 1, 11}}}, {{{0, -0.5f, 0}, {28, 1, 15}}}};
  navigation.ground.Build(cross);
  for (Vec3 beside : {Vec3{14.3f, 0, 5.8f}, {14.1f, 0, 5.6f}, {15, 0, 7}, {17.5f, 0, 0}, {0, 0, -9.5f}}) {
    NavigationAgent& agent = Add(beside);
    agent.SetDestination({0, 0, 0});
    Run(10);
    EXPECT_LT(agent.Position().Length(), 1) << beside.x << " " << beside.z;
    agent.SetEnabled(false);
  }
}

TEST_F(NavigationTest, NearestPointLiesOnTheEdgeOrNowhere) {
  Wall({0, 0, 0}, {4, 1, 4});
  const NavigationGround& ground = navigation.ground;
  struct {
    Vec3 from;
    float distance;
    std::optional<Vec3> expected;
  } cases[] = {{{5, 0.3f, 5}, 1, Vec3{5, 0, 5}},
               {{1.5f, 0, 0}, 2, Vec3{2.4f, 0, 0}},
               {{0, 0, 0}, 2, {}},
               {{31, 0, 3}, 2, Vec3{29.6f, 0, 3}},
               {{33, 0, 3}, 2, {}},
               {{5, 9, 5}, 5, {}},
               {{0, 0, 999}, 10, {}}};
  for (auto& c : cases) {
    auto found = ground.Nearest(c.from, c.distance);
    ASSERT_EQ(found.has_value(), c.expected.has_value()) << c.from.x << " " << c.from.z;
    if (found) EXPECT_LT(Distance(*found, *c.expected), 0.3f) << found->x << " " << found->z;
  }
}

TEST_F(NavigationTest, HighStepsAndForbiddenGroundAreNotWalked) {
  GroundPiece pieces[] = {{{{0, 0, 0}, {20, 1, 20}}},
                          {{{20, 0.3f, 0}, {20, 1, 20}}},
                          {{{40, 3, 0}, {20, 1, 20}}},
                          {{{0, 0.1f, 0}, {4, 1, 4}}, NavigationArea::NotWalkable}};
  NavigationGround& ground = navigation.ground;
  ground.Build(pieces);
  EXPECT_EQ(ground.RegionOf({5, 0, 5}), ground.RegionOf({20, 0, 0}));
  EXPECT_NE(ground.RegionOf({5, 0, 5}), ground.RegionOf({40, 0, 0}));
  EXPECT_FALSE(ground.IsWalkable(Vec3{0, 0, 0}));
  EXPECT_FLOAT_EQ(ground.Nearest({20, 0, 0}, 2)->y, 0.8f);
  float areas[3] = {};
  GroundTriangles mesh = ground.Triangles();
  for (size_t i = 0; i < mesh.areas.size(); i++) {
    Vec3 a = mesh.vertices[mesh.indices[i * 3]], b = mesh.vertices[mesh.indices[i * 3 + 1]],
         c = mesh.vertices[mesh.indices[i * 3 + 2]];
    Vec3 normal = Cross(b - a, c - a);
    EXPECT_GT(normal.y, 0);
    areas[static_cast<int>(mesh.areas[i])] += normal.y / 2;
  }
  EXPECT_NEAR(areas[static_cast<int>(NavigationArea::NotWalkable)], 16, 0.1f);
  EXPECT_NEAR(areas[static_cast<int>(NavigationArea::Walkable)], 3 * 400 - 16 - 108, 10);
}

TEST_F(NavigationTest, StopsMovesAndPlacesAsItsOwnerSays) {
  NavigationAgent& agent = Add({0, 0, 0});
  agent.SetDestination({20, 0, 0});
  agent.stoppingDistance = 3;
  Run(0.5f);
  EXPECT_GT(agent.Velocity().x, 3.4f);
  agent.isStopped = true;
  Run(0.5f);
  EXPECT_EQ(agent.Velocity(), Vec3{});
  Vec3 stood = agent.Position();
  agent.Move({0, 0, 2});
  EXPECT_LT(Distance(agent.Position(), stood + Vec3{0, 0, 2}), 1e-4f);
  EXPECT_EQ(agent.Velocity(), Vec3{});
  agent.isStopped = false;
  Run(10);
  EXPECT_NEAR(Distance(agent.Position(), agent.Destination()), 3, 0.15f);
  agent.Move({100, 0, 0});  // the island ends at 30
  EXPECT_NEAR(agent.Position().x, 29.6f, 0.1f);
  agent.SetEnabled(false);
  agent.SetDestination({0, 0, 0});
  agent.Place({0, 0, 999});
  Run(0.1f);
  EXPECT_EQ(agent.Position(), (Vec3{0, 0, 999}));
}

TEST(Navigation, WithoutGroundAgentsStandStill) {
  Navigation nowhere;
  NavigationAgent agent(nowhere);
  agent.Place({3, 1, 2});
  agent.SetEnabled(true);
  agent.SetDestination({10, 0, 0});
  agent.Move({1, 0, 0});
  nowhere.ground.RemoveObstacle(nowhere.ground.AddObstacle({{}, {1, 1, 1}}));
  for (int i = 0; i < 50; i++) nowhere.Step(Dt);
  EXPECT_LT(Distance(agent.Position().OnGround(), {3, 0, 2}), 0.01f);
}

TEST_F(NavigationTest, TwoAgentsThatMeetPassEachOther) {
  struct {
    const char* name;
    float apart, speed, otherSpeed;
  } cases[] = {{"from afar", 16, 3.5f, 3.5f},
               {"face to face", 1, 3.5f, 3.5f},
               {"in a hurry", 16, 7, 6},
               {"one stands", 8, 3.5f, 0}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    NavigationAgent &left = Add({-c.apart / 2, 0, 0}), &right = Add({c.apart / 2, 0, 0});
    left.speed = c.speed;
    right.speed = c.otherSpeed;
    left.SetDestination({12, 0, 0});
    if (c.otherSpeed > 0) right.SetDestination({-12, 0, 0});
    float nearest = 9;
    for (float t = 0; t < 8; t += Dt) {
      navigation.Step(Dt);
      nearest = std::min(nearest, Distance(left.Position(), right.Position()));
    }
    EXPECT_GT(nearest, 0.85f);
    EXPECT_GT(left.Position().x, 11.8f);
    if (c.otherSpeed > 0) EXPECT_LT(right.Position().x, -11.8f);
    left.SetEnabled(false);
    right.SetEnabled(false);
  }
}

// A crowd walks to a camp behind walls, while buildings come and go. All arrive, no two overlap much at the end, and
// a second run gives the same positions to the bit.
TEST_F(NavigationTest, CrowdsArriveAndRepeatToTheBit) {
  auto play = [] {
    Navigation world;
    GroundPiece ground{{{0, -0.5f, 0}, {60, 1, 60}}};
    world.ground.Build({&ground, 1});
    world.ground.AddObstacle({{0, 0, 0}, {4, 2, 4}});
    world.ground.AddObstacle({{-10, 0, 0}, {1, 2, 20}, 15});
    std::mt19937 random(3);
    std::deque<NavigationAgent> crowd;
    for (int i = 0; i < 80; i++) {
      NavigationAgent& agent = crowd.emplace_back(world);
      agent.Place({-28 + i % 8 * 1.2f, 0, -6 + i / 8 * 1.2f});
      agent.SetEnabled(true);
      agent.avoidancePriority = 40 + random() % 60;
      float angle = random() % 360 * DegreesToRadians;
      agent.SetDestination({std::cos(angle) * 6, 0, std::sin(angle) * 6});
    }
    int tower = -1;
    for (int i = 0; i < 1500; i++) {
      if (i == 150) tower = world.ground.AddObstacle({{-14, 0, 12}, {3, 2, 3}});
      if (i == 500) world.ground.RemoveObstacle(tower);
      world.Step(Dt);
    }
    std::vector<Vec3> end;
    for (NavigationAgent& agent : crowd) end.push_back(agent.Position());
    return end;
  };
  std::vector<Vec3> end = play();
  int far = 0;
  for (size_t i = 0; i < end.size(); i++) {
    far += end[i].OnGround().Length() > 12;
    for (size_t k = 0; k < i; k++) EXPECT_GT(Distance(end[i], end[k]), 0.7f);
  }
  EXPECT_EQ(far, 0);
  EXPECT_EQ(end, play());
}
