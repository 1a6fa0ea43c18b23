#include "game/battle/bullets/TestArrow.h"
#include "tests/game/battle/BattleFixture.h"

struct TestArrowTest : BattleFixture {};

TEST_F(TestArrowTest, HitsTheTargetItIsAimedAt) {
  for (const float distance : {4.f, 12.f, 25.f}) {
    EntityTargetable& enemy = Show("Enemy", {distance, 0, 0});
    battle.numbers.clear();
    TestArrowValues values{.attackerCampType = CampType::Defender, .firePos = {0, 2, 0}};
    const auto way = TestArrow::CalculateLaunchAngle(values.firePos, enemy.TargetPos(), 20, values.gravity);
    ASSERT_TRUE(way);
    values.launchDir = *way;
    Show<TestArrow>("Thing", values.firePos, TestArrowData::Create(values));
    RunSeconds(3);
    EXPECT_EQ(battle.numbers, std::vector{1}) << distance;
    EntityModule::HideEntity(enemy);
  }
  EXPECT_FALSE(TestArrow::CalculateLaunchAngle({}, {60, 0, 0}, 20, 9.81f));  // too far
}
