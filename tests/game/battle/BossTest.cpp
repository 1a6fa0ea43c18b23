// Tricks of bosses that are more than a strong blow.
#include <gtest/gtest.h>

#include "tests/game/battle/RealBattle.h"

namespace {
struct BossTest : testing::Test, RealContent {
  // Seconds that Night sleeps in half a minute beside that tower.
  static double SleepBeside(const char* tower) {
    RealBattle battle;
    EntityTargetable& reader = battle.Build(PlaceHolderType::Tower, tower);
    battle.control->SpawnEnemy("Boss_Night", reader.FootPos() + Vec3{3, 0, 0});
    battle.Play(0.5);
    EntityTargetable* night = nullptr;
    for (const auto& [id, enemy] : battle.control->EnemyDicts)
      if (enemy && enemy->ActorName == "Boss_Night") night = enemy.Get();
    if (!night) throw std::runtime_error("Night has not come");
    double slept = 0;
    constexpr double Step = 0.25;
    for (double t = 0; t < 30; t += Step) {
      for (EntityTargetable* one : {night, &reader, &battle.Hero()}) one->HpAddRatio(1);
      battle.Play(Step);
      if (night->stateInfo->CurrentControlType == ControlType::Stun) slept += Step;
    }
    return slept;
  }
};
}  // namespace

TEST_F(BossTest, NightNodsOffOverAStoryAndWantsAnotherOne) {
  const double slept = SleepBeside("Tower_Magic_3");
  EXPECT_GE(slept, 4.5);
  EXPECT_LE(slept, 20);
  EXPECT_EQ(SleepBeside("Tower_Bow_3"), 0);
}
