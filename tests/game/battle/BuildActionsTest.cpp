#include "game/battle/stage/BuildActions.h"
#include "game/config/Card.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct BuildActionsTest : StageFixture {
  BuildOffers Offers(const char* slot) { return BuildActions::OffersAt(Slot(slot)); }

  const Config::CardDataBase Bow{.Id = 1, .CardType = CardType::Building};
  BuildActionsTest() {
    tables.Set(Tables::TbCardDataBase, std::vector{Bow});
    tables.Set(Tables::TbCardDataDetailBuilding,
               std::vector<Config::CardDataDetail_Building>{{.Id = 1, .BuildingName = "Bow_1"}});
  }
};
}  // namespace

TEST_F(BuildActionsTest, DiscountedPricesRoundHalfToEvenButNotToZero) {
  Enter();
  const struct {
    float discount;
    int price, paid;
  } cases[] = {{1, 4, 4}, {0.5f, 3, 2}, {0.5f, 1, 1}, {0.5f, 5, 2}, {0.1f, 4, 1}, {0.5f, 0, 0}};
  for (const auto& c : cases) {
    tables.Set(Tables::TbBuildingBaseInfo,
               std::vector<Config::BuildingBaseInfo>{
                   {.BuildingType = PlaceHolderType::Tower, .BuildBean = {{"Bow_1", c.price, 1}}}});
    Run().BuildingUpgradeCostDiscount = c.discount;
    EXPECT_EQ(Offers("Tower_1").build, c.paid) << c.discount << " of " << c.price;
  }
}

TEST_F(BuildActionsTest, FreeBuildingDoesNotApplyToTheCamp) {
  Enter();
  Build("Camp", "Camp_1");
  Run().IsFreeUpgradeBuilding = true;
  EXPECT_EQ(Offers("Camp").upgrade, 8);
  EXPECT_EQ(Offers("Fence").build, 0);
  int free = 0;
  auto listener = OnBuildingCardChoose.Add([&](bool isFree) { free += isFree; });
  EXPECT_TRUE(BuildActions::Build(Slot("Fence"), 0));
  EXPECT_EQ(free, 1);
}

TEST_F(BuildActionsTest, ATowerDrawsItsCardsThenRisesAsFarAsTheCampAllows) {
  Enter();
  tables.Set(Tables::TbBuildingBaseInfo,
             std::vector<Config::BuildingBaseInfo>{{.BuildingType = PlaceHolderType::Tower,
                                                    .CanChooseCard = true,
                                                    .BuildBean = {{"Bow_1", 4, 1}},
                                                    .BuildDraw = {{2, 2, 7, 1}, {1, 3, 12, 2}, {0, 0, 0, 9}}}});
  Run().CurrentCampLevel = 1;
  Run().Gold = 20;
  Build("Tower_1", "Bow_1");
  BattleEntityPlaceHolder& tower = Slot("Tower_1");
  tower.buildingBase->hp = 1;
  EXPECT_EQ(Offers("Tower_1").repair, 2);
  for (int left = 2; left > 0; left--) {
    const BuildOffers offers = Offers("Tower_1");
    EXPECT_EQ(offers.cardsLeft, left);
    EXPECT_EQ(offers.campNeeded, 2);
    EXPECT_FALSE(offers.promotion);
    EXPECT_TRUE(BuildActions::ChooseCard(tower, offers.chooseCard.value()));
  }
  EXPECT_TRUE(tower.IsHpFull());              // a card mends it
  EXPECT_FALSE(BuildActions::Repair(tower));  // and nothing is left to pay for
  EXPECT_EQ(Offers("Tower_1").promotion, 7);
  EXPECT_EQ(Offers("Tower_1").campNeeded, 2);
  Run().CurrentCampLevel = 2;
  EXPECT_EQ(Offers("Tower_1").campNeeded, 0);
  EXPECT_TRUE(BuildActions::Promote(tower, 7));
  EXPECT_EQ(Run().Gold, 20 - 2 * 2 - 7);
  EXPECT_EQ(tower.TotalCoinUse, 11);

  tower.ActorLevel = 2;  // the last one: the third row is never reached
  EXPECT_EQ(Offers("Tower_1").chooseCard, 3);
  EXPECT_FALSE(Offers("Tower_1").hasNextLevel);
  tower.TheLevelChooseCardCount = 1;
  EXPECT_FALSE(Offers("Tower_1").promotion);
}

TEST_F(BuildActionsTest, AnUnaffordableStepChangesNothing) {
  Enter();
  Run().Gold = 1;
  BattleEntityPlaceHolder& fence = Slot("Fence");
  EXPECT_FALSE(BuildActions::Build(fence, 2));
  EXPECT_FALSE(fence.IsInBuildingProgress());
  EXPECT_EQ(fence.TotalCoinUse, 0);
  Run().Gold = 9;
  EXPECT_TRUE(BuildActions::Build(fence, 2));
  EXPECT_FALSE(BuildActions::Build(fence, 2));  // it is on its way
  EXPECT_EQ(Run().Gold, 7);
}

TEST_F(BuildActionsTest, ATowerLostForGoodCanBeRebuiltOrReplaced) {
  Enter();
  Run().Gold = 50;
  Run().CurrentCampLevel = 1;
  Build("Tower_1", "Bow_1");
  BattleEntityPlaceHolder& tower = Slot("Tower_1");
  tower.TotalCoinUse = 11;
  const auto fall = [&](bool isTotal) {
    EntityTargetable* building = tower.buildingBase.Get();
    tower.BuildingBreak(isTotal);
    GameEntities().HideEntity(building);
    Play(0.1);
  };
  fall(false);
  EXPECT_FALSE(Offers("Tower_1").build);  // it comes back by itself
  BattleWaveEnd.Send();
  Play(0.2);
  fall(true);
  EXPECT_EQ(Offers("Tower_1").build, 4);
  EXPECT_EQ(Offers("Tower_1").rebuild, 11);
  EXPECT_TRUE(BuildActions::Rebuild(tower));
  EXPECT_FALSE(BuildActions::Rebuild(tower));  // it is on its way
  Play(0.2);
  EXPECT_TRUE(tower.buildingBase);
  EXPECT_FALSE(BuildActions::Rebuild(tower));  // it stands
  fall(true);
  EXPECT_TRUE(BuildActions::Build(tower, 4));
  EXPECT_EQ(Offers("Tower_1").rebuild, 11);  // until another one is chosen
  BuildActions::TakeCard(tower, Bow);
  EXPECT_EQ(tower.ActorLevel, 0);
  EXPECT_EQ(tower.TotalCoinUse, 4);
  EXPECT_EQ(Run().Gold, 50 - 11 - 4);
}

TEST_F(BuildActionsTest, ATowerIsCountedOnceItIsChosen) {
  Enter();
  Run().Gold = 50;
  int steps = 0;
  auto listener = OnBuildingCardChoose.Add([&](bool) { steps++; });
  for (const bool isChosen : {false, true}) {
    if (isChosen)
      BuildActions::TakeCard(Slot("Tower_1"), Bow);
    else
      EXPECT_TRUE(BuildActions::Build(Slot("Tower_1"), 4));
    EXPECT_EQ(Slot("Tower_1").TotalCoinUse, isChosen ? 4 : 0);
    EXPECT_EQ(steps, isChosen);
  }
}
