// Talents and tower upgrades.
#include "game/config/AttributeType.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/ShopFixture.h"

using GrowthTest = ShopFixture;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
bool BuyWhatIsOpen(int grid) {
  for (int id = 100 * grid + 1; id <= 100 * grid + 25; id++)
    if (Talents().PayAndBuy(id)) return true;
  return false;
}
}  // namespace

TEST_F(GrowthTest, EveryGridCanBeCompletedAndOpensTheNext) {
  Wallet().AddRes(ResType::Gene, 1'000'000);
  for (const Config::TalentGridInfo& grid : Tables::TbTalentGridInfo.DataList()) {
    std::string next = "talentGrid_" + std::to_string(grid.Id + 1);
    bool isLast = grid.Id == static_cast<int>(Tables::TbTalentGridInfo.DataList().size());
    for (int step = 0; step < grid.Step; step++) {
      EXPECT_FALSE(Talents().IsCompleteGrid(grid.Id));
      EXPECT_EQ(Profile().unlockData.IsUseUnlock(next), isLast) << next;
      ASSERT_TRUE(BuyWhatIsOpen(grid.Id)) << "grid " << grid.Id << " ends after " << step;
    }
    EXPECT_TRUE(Talents().IsCompleteGrid(grid.Id));
    EXPECT_TRUE(Profile().unlockData.IsUseUnlock(next));
  }
  for (const Config::AchievementTask& goal : Tables::TbAchievementTask.DataList())
    if (goal.ConditionType == TaskConditionType::TalentCount)
      EXPECT_GE(Count(TaskConditionType::TalentCount), goal.ConditionParam);
}

TEST_F(GrowthTest, AResetRefundsTalentsAndKeepsTheGridComplete) {
  Wallet().AddRes(ResType::Gene, 1000);
  int before = Wallet().GetRes(ResType::Gene);
  while (!Talents().IsCompleteGrid(1)) ASSERT_TRUE(BuyWhatIsOpen(1));
  Talents().BuyTalent(213);
  EXPECT_LT(Wallet().GetRes(ResType::Gene), before);
  int changes = 0;
  Subscription heard = OnTalentChange.Add([&] { changes++; });
  Talents().ResetTalentGrid(1);
  Talents().ResetTalentGrid(1);
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), before);
  EXPECT_THAT(Talents().boughtTalentList, ElementsAre(213));
  EXPECT_EQ(Talents().GetUnlockCountByGrid(1), 0);
  EXPECT_FALSE(Talents().IsTalentUnlock(112));
  EXPECT_TRUE(Talents().IsCompleteGrid(1));
  EXPECT_EQ(Count(TaskConditionType::TalentCount), 11);
}

TEST_F(GrowthTest, WhatIsTooExpensiveOrNotForSaleCostsNothing) {
  constexpr int Start = 113, Corner = 101;
  const int price = Tables::TbTalentBaseInfo.Get(Start).Price;
  Wallet().ClearRes(ResType::Gene);
  Wallet().AddRes(ResType::Gene, price - 1);
  EXPECT_FALSE(Talents().PayAndBuy(Start));
  Wallet().AddRes(ResType::Gene, 1);
  EXPECT_TRUE(Talents().PayAndBuy(Start));
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), 0);
  Wallet().AddRes(ResType::Gene, 1000);
  for (int id : {Start, Corner, 213}) EXPECT_FALSE(Talents().PayAndBuy(id)) << id;
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), 1000);

  Wallet().ClearRes(ResType::Hammer);
  EXPECT_FALSE(TowerUpgrades().PayAndUpgrade(AttributeType::atk));
  EXPECT_EQ(TowerUpgrades().GetAttrLevel(AttributeType::atk), 1);
}

TEST_F(GrowthTest, ACellOpensBesideABoughtOne) {
  struct {
    int bought;
    std::vector<int> open;
  } cases[] = {{13, {8, 12, 14, 18}}, {1, {2, 6}}, {5, {4, 10}}, {25, {20, 24}}, {6, {1, 7, 11}}};
  for (auto& [bought, open] : cases) {
    Talents().ResetTalentGrid(1);
    Talents().BuyTalent(100 + bought);
    std::vector<int> found;
    for (int cell = 1; cell <= 25; cell++)
      if (Talents().IsTalentUnlock(100 + cell)) found.push_back(cell);
    EXPECT_EQ(found, open) << bought;
  }
}

TEST_F(GrowthTest, TalentsThatTheTablesLackDoNoHarm) {
  Restart("talent", R"({"talentDict": {"1": [true, true], "9": [true]}, "talentGridStepDict": {"9": 1},
                        "boughtTalentList": [101, 102, 901], "completeGridIdList": [9]})");
  EXPECT_THROW(Talents().BuyTalent(913), KeyNotFound);
  EXPECT_EQ(Talents().boughtTalentList.size(), 3u);
  EXPECT_TRUE(Talents().IsTalentUnlock(107));
  Errors errors;
  Talents().ResetTalentGrid(9);
  EXPECT_THAT(errors.lines, ElementsAre(HasSubstr("901")));
  EXPECT_THAT(Talents().boughtTalentList, ElementsAre(101, 102));
}

TEST_F(GrowthTest, AGridThatAnUpdateHasShortenedIsComplete) {
  Restart("talent", R"({"talentGridStepDict": {"1": 11}})");
  EXPECT_TRUE(Profile().unlockData.IsUseUnlock("talentGrid_2"));
}

TEST_F(GrowthTest, TowersGrowToTheLastLevel) {
  Wallet().AddRes(ResType::Hammer, 1'000'000);
  EXPECT_FALSE(TowerUpgrades().HasAnyUpgradable());  // the feature is locked
  Profile().stageData.SetStageState(1, 3, StageType::Normal, StageState::Unlocked, true);
  Profile().stageData.StageWin(1, 3, StageType::Normal);
  Errors errors;
  EXPECT_EQ(TowerUpgrades().GetAttrTimesValue(AttributeType::critRate), 0);
  for (AttributeType attribute : {AttributeType::atk, AttributeType::hp}) {
    EXPECT_TRUE(TowerUpgrades().HasAnyUpgradable());
    EXPECT_EQ(TowerUpgrades().GetAttrLevel(attribute), 1);
    float last = -1;
    while (!TowerUpgrades().IsMaxLevel(attribute)) {
      EXPECT_GT(TowerUpgrades().GetAttrTimesValue(attribute), last);
      last = TowerUpgrades().GetAttrTimesValue(attribute);
      ASSERT_TRUE(TowerUpgrades().PayAndUpgrade(attribute));
    }
    EXPECT_FALSE(TowerUpgrades().PayAndUpgrade(attribute));
    EXPECT_EQ(TowerUpgrades().GetAttrLevel(attribute), 40);
  }
  EXPECT_FALSE(TowerUpgrades().HasAnyUpgradable());
  const float last = TowerUpgrades().GetAttrTimesValue(AttributeType::atk);
  TowerUpgrades().UpgradeAttrLevel(AttributeType::atk);  // a save from a game with more levels
  EXPECT_EQ(TowerUpgrades().GetAttrTimesValue(AttributeType::atk), last);
  EXPECT_TRUE(errors.lines.empty());
}
