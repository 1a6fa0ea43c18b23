// The modes beside the main quest, with the game's own tables and no battle around them.
#include <numeric>
#include <set>

#include "game/battle/stage/TowerBattleLogic.h"
#include "game/config/Endless.h"
#include "game/config/Equip.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/SecretRealm.h"
#include "game/config/Shop.h"
#include "tests/game/player/ShopFixture.h"

namespace {
struct ModesTest : ShopFixture {
  ModesTest() { StartUp(); }
  static std::unique_ptr<BattleModeLogicBase> Prepared(const StageInfo& stage) {
    auto mode = BattleModeLogicBase::CreateBattleModeLogic(stage.StageType);
    mode->Initialize(nullptr, stage, 0, 0);
    mode->InitializeRunData();
    return mode;
  }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
  static int Pieces(const BattleControl::Loot& loot) {
    return std::accumulate(loot.resources.begin(), loot.resources.end(), static_cast<int>(loot.equipment.size()),
                           [](int sum, const auto& entry) { return sum + entry.second; });
  }
};
}  // namespace

TEST_F(ModesTest, EnemiesOfAFloorShareItsExperience) {
  for (int number : {1, 5, 20}) {
    const auto mode = Prepared({number, 1, StageType::Endless});
    const Config::EndlessStageInfo& floor = *Tables::TbEndlessStageInfo.Get(0, number);
    float sum = 0;
    for (const auto& [name, count, row] : floor.Enemys) sum += mode->GetExpByEnemyId(name) * static_cast<float>(count);
    EXPECT_NEAR(sum, floor.TotalExp, 0.1f) << number;
  }
}

TEST_F(ModesTest, EnemiesOfTheTowerGrowByAShareAndEachWaveHasItsOwnDrops) {
  const auto mode = Prepared({98, 1, StageType::Tower});
  Run().HpTimes = 0.5f;
  Run().CurrentWave = 30;
  Run().drops.EquipDropCount = 3;
  mode->OnWaveStart();
  EXPECT_EQ(Run().drops.EquipDropCount, 0);
  EXPECT_FLOAT_EQ(mode->CalcHpRatio(), 0.5f * (Run().GetWaveInfo(30)->WaveHpTimes + 1));
  EXPECT_FALSE(mode->GetBattleWinRewards().empty());
}

TEST_F(ModesTest, ASweepGivesWhatARunWouldAndLeavesTheBattleAlone) {
  Profile().stageData.maxTowerEndlessFinishWaveV2 = 12;
  const int one = Pieces(TowerSweepDropLogic::SweepDrop(1, 1));
  const int twelve = Pieces(TowerBattleLogic::ExecuteSweep(TowerBattleLogic::GetMaxSweepLevel(), 1));
  EXPECT_GT(one, 0);
  EXPECT_GT(twelve, 6 * one);
  EXPECT_LT(Pieces(TowerSweepDropLogic::SweepDrop(60, 1)), 2 * twelve);  // no further than the player has been
  EXPECT_LT(Pieces(TowerSweepDropLogic::SweepDrop(12, 0.3f)), 0.6f * static_cast<float>(twelve));
  EXPECT_EQ(Pieces(TowerSweepDropLogic::SweepDrop(0, 1)), 0);
  for (int i = 0; i < 100; i++) TowerSweepDropLogic::SweepDrop(12, 1);
  ActivityData& season = Profile().activityData;
  EXPECT_EQ(season.GetCurrentRuntimeInfo(GameMode::TOWER)->dailyDropResCount,
            season.GetCurrentActivityInfo(GameMode::TOWER)->MaxDropCountLimit);

  // After the tower's counter has stood at wave 13, which a secret realm does not have.
  const BattleControl::Loot loot = SecretRealmSweepDropLogic::SweepDrop(1, 1, 1);
  EXPECT_GT(loot.equipment.size(), 0u);
  EXPECT_GT(loot.resources.size(), 0u);
  EXPECT_TRUE(Run().LootItemIdList.empty() && Run().LootResDict.empty());
  EXPECT_THROW(SecretRealmSweepDropLogic::SweepDrop(1, 99, 1), KeyNotFound);
}

TEST_F(ModesTest, ASweepOfTheTowerForgetsTheBoostedPoolOfASecretRealm) {
  Profile().stageData.maxTowerEndlessFinishWaveV2 = 1;
  SecretRealmSweepDropLogic::SweepDrop(1, 1, 27);
  ASSERT_GT(Run().drops.upDropRate, 0);
  TowerSweepDropLogic::SweepDrop(1, 1);
  EXPECT_EQ(Run().drops.upDropRate, 0);
}

TEST_F(ModesTest, StarsRaiseTheSecretDropsAsMuchAsTheWindowTells) {
  auto finds = [](int chapter, int star) {
    constexpr int Trips = 1000;
    double pieces = 0, rare = 0;
    for (int i = 0; i < Trips; i++)
      for (int id : SecretRealmSweepDropLogic::SweepDrop(chapter, 4, star).equipment)
        pieces++, rare += Tables::TbItemBaseInfo.Get(id).Tire >= Tire::Rare;
    return std::pair(pieces / Trips, rare / Trips);
  };
  for (int chapter : {1, 7}) {
    const auto [pieces, rare] = finds(chapter, 0);
    for (int star : {1, 9, 27}) {
      const auto [morePieces, moreRare] = finds(chapter, star);
      const Config::SecretStageStar& shown = *Tables::TbSecretStageStar.Get(chapter, star);
      EXPECT_NEAR(morePieces / pieces - 1, shown.ShowDropRate, 0.01) << star;
      EXPECT_NEAR(moreRare / rare - 1, shown.ShowRareRate, 0.25) << star;
    }
  }
}

TEST_F(ModesTest, EveryStepOfEquipmentCanBePaidByPlaying) {
  std::set<int> found;
  for (int chapter = 1; chapter <= 7; chapter++)
    for (int i = 0; i < 40; i++)
      for (const auto& [itemId, count] : SecretRealmSweepDropLogic::SweepDrop(chapter, 1, 0).resources)
        found.insert(itemId);
  for (const Config::ResExchange& swap : Tables::TbResExchange.DataList())
    if (found.contains(swap.ExchangeFrom.ItemId)) found.insert(swap.ExchangeTo.ItemId);
  for (const auto& step : Tables::TbEquipBreakThroughConfig.DataList())
    EXPECT_TRUE(found.contains(Tables::TbResMap.Get(step.BreakResType).Id)) << EnumName(step.BreakResType);
}
