#include <gtest/gtest.h>

#include "tests/game/battle/BattleWorld.h"

// Enemies walk at a tower that hits the first one it sees, until some are dead.
static std::string Play(uint64_t seed) {
  BattleWorld world;
  world.content.Write("Enemy.tree", "- Enemy : TestActor\n  EntityTargetable enemyType=Fighter\n  Walker speed=3\n");
  Content::Open(world.content.path);
  Util::InitRandom(seed);
  std::vector<Ref<EntityTargetable>> actors{&world.Show("Tower")};
  for (int i = 0; i < 20; i++) {
    actors.push_back(
        &world.Show("Enemy", {Util::EngineRandom.Range(-15.f, 15.f), 0, Util::EngineRandom.Range(8.f, 15.f)}));
    NavigationAgent& agent = actors.back()->GetNode().Get<Walker>()->Agent();
    agent.Place(actors.back()->FootPos());
    agent.SetDestination({});
  }
  for (int i = 0; i < 300; i++) {
    auto& seen = actors[0]->allTargetInRange;
    if (!seen.empty() && seen[0]) world.Hit(*seen[0], {.Damage = 3, .Impact = Util::EngineRandom.Range(0.f, 250.f)});
    world.RunFrames(1);
  }
  std::string state;
  for (auto& a : actors) {
    const Vec3 at = a ? a->FootPos() : Vec3{};
    state += fmt::format("{} {:a} {:a} {:a}\n", a ? a->hp : 0, at.x, at.y, at.z);
  }
  return state;
}

TEST(BattleRepeatTest, ASeedGivesTheSameBattleToTheBit) {
  const std::string first = Play(7);
  EXPECT_EQ(first, Play(7));
  EXPECT_NE(first, Play(8));
  EXPECT_NE(first.find("\n0 "), std::string::npos);  // an enemy has died
}
