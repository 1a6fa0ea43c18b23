#include "game/battle/stage/BattleRunData.h"
#include "game/config/Card.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct BattleRunDataTest : StageFixture {
  BattleRunData& run = Run();

  void GiveEnemy(Config::EnemyExpWeight enemy, int resMin = 3, int resMax = 3) {
    enemy.ActorName = "Foe";
    tables.Set(Tables::TbEnemyExpWeight, std::vector{enemy});
    tables.Set(
        Tables::TbResMap,
        std::vector<Config::ResMap>{
            {.ResType = ResType::Screw, .MinDropCount = resMin, .MaxDropCount = resMax, .DropNumberTimesRatio = 1}});
  }
};
}  // namespace

TEST_F(BattleRunDataTest, SeveralLevelsAtOnceSendOneEvent) {
  Progress().BeginTempCollect();
  run.InitHeroLevel();
  int levelUps = 0;
  Subscription hears = PlayerLevelUpEvent.Add([&] { levelUps++; });
  run.AddHeroExp(35);  // 10 and 20 are needed, then no more
  EXPECT_EQ(run.CurrentHeroLevel, 3);
  EXPECT_EQ(run.hands.UpgradeLevel, 2);
  EXPECT_EQ(Progress().TempData().Get(TaskConditionType::HeroUpgrade), 2);
  EXPECT_EQ(levelUps, 1);
  EXPECT_FLOAT_EQ(run.HeroExp, 5);
  EXPECT_FLOAT_EQ(run.ExpRatio(), 1);
}

TEST_F(BattleRunDataTest, GoldRefreshPricesAndTheChanceOfSpecialMoves) {
  Progress().BeginTempCollect();
  run.Gold = 5;
  EXPECT_FALSE(run.UseGold(6));
  EXPECT_TRUE(run.UseGold(5));
  EXPECT_EQ(run.Gold, 0);
  for (auto [discount, price] : {std::pair{1.f, 2}, {0.7f, 2}, {0.4f, 1}}) {
    run.hands.RefreshPriceDiscount = discount;
    EXPECT_EQ(run.hands.RealRefreshPrice(), price);
  }
  const Config::CardDataBase skill{.CardType = CardType::Skill}, action{.CardType = CardType::WeaponAction};
  run.hands.UpdateCardChooseRate({&skill});
  run.hands.UpdateCardChooseRate({&skill, &skill});
  EXPECT_FLOAT_EQ(run.hands.WeaponActionRate, 0.3f);
  run.hands.UpdateCardChooseRate({&skill, &action});
  EXPECT_FLOAT_EQ(run.hands.WeaponActionRate, 0);
}

TEST_F(BattleRunDataTest, TheChanceOfADropFollowsThePlan) {
  struct Case {
    int killed, dropped;
    float base, chance;
  };
  run.drops.totalNormalEnemies = 100;
  run.drops.targetDrops = 10;
  for (const Case& c : {Case{0, 0, 0.1f, 0.1f},       // on time
                        Case{50, 2, 0.1f, 0.145f},    // behind
                        Case{50, 8, 0.1f, 0.055f},    // ahead
                        Case{96, 5, 0.1f, 0.3f},      // cannot be reached any more
                        Case{95, 5, 0.1f, 1},         // each of the last ones
                        Case{0, 0, 0.001f, 0.01f},    // never hopeless
                        Case{50, 2, 0.9f, 0.99f}}) {  // and never certain
    run.drops.enemiesNormalKilled = c.killed;
    run.drops.EquipDropCount = c.dropped;
    EXPECT_NEAR(run.drops.CalculateAdjustedProbability(c.base), c.chance, 1e-5) << c.killed << " " << c.dropped;
  }
}

TEST_F(BattleRunDataTest, ThePlanMeetsItsTargets) {
  GiveEnemy({.ResDropList = {{ResType::Screw, 0.1f}}});
  Config::WaveDetailData schedule{"Waves", {{1, {{.Enemys = {{"Foe", 200}}}}}}};
  run.SetWaveInfo(nullptr, &schedule);
  run.drops.expResDropCount = 40;
  run.InitStageDropRate();
  EXPECT_FLOAT_EQ(run.drops.resDropRateTimesAdpter, 2);
  EXPECT_FLOAT_EQ(run.drops.equipDropRateTimesAdpter, 1);  // no enemy drops any
  for (int i = 0; i < 200; i++) run.HandleNormalEnemyDeath("Foe", {});
  EXPECT_NEAR(run.drops.ResDropCount, 35, 8);
  EXPECT_LE(run.drops.ResDropCount, 40);
  EXPECT_FLOAT_EQ(run.totalProgress, 1);
  EXPECT_TRUE(run.drops.CalcDropResItemId("Foe", 0).empty());  // it was the last one
}

TEST_F(BattleRunDataTest, AmountsAreRoundedToEven) {
  run.drops.totalNormalEnemies = 100;
  run.drops.expResDropCount = 100;
  run.drops.resDropRateTimesAdpter = 1;
  for (auto [base, times, amount] : {std::tuple{3, 0.f, 3}, {3, 0.5f, 4}, {5, 0.5f, 8}}) {
    GiveEnemy({.ResDropList = {{ResType::Screw, 1}}}, base, base);
    run.drops.DropNumberTimes = times;
    EXPECT_EQ(run.drops.CalcDropResItemId("Foe", 0), (std::vector<ResCountBean>{{ResType::Screw, amount}}));
  }
}
