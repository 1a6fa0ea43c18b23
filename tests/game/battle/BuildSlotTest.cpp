#include "engine/physics/Colliders.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct BuildSlotTest : StageFixture {
  void Walk(Vec3 to) {
    control->playerHero->GetNode().SetWorldPosition(to);
    Play(0.2);
  }
  void Fall(BattleEntityPlaceHolder& slot, bool isTotal) {
    EntityTargetable* building = slot.buildingBase.Get();
    slot.BuildingBreak(isTotal);
    GameEntities().HideEntity(building);
    Play(0.1);
  }
};
}  // namespace

TEST_F(BuildSlotTest, TheCampOffersTheFirstWaveAndItsNextLevelOpensASlot) {
  Enter();
  EXPECT_TRUE(AlmostEqual(control->CampBasePos, {-10, 0, 0}));
  EXPECT_FALSE(IsOpen("UIBattleLevelStart"));
  EXPECT_FALSE(Slot("Tower_2").affixHolder);
  Build("Camp", "Camp_1");
  EXPECT_EQ(Run().CurrentCampLevel, 1);
  EXPECT_TRUE(control->baseCamp);
  EXPECT_TRUE(IsOpen("UIBattleLevelStart"));
  Slot("Camp").ChangeBuildingByName("Camp_2", 0.1f);
  Play(0.3);
  EXPECT_EQ(Run().CurrentCampLevel, 2);
  EXPECT_EQ(Slot("Camp").buildingBase->ActorName, "Camp_2");
  EXPECT_EQ(control->TowerDicts().size(), 1u);
  EXPECT_TRUE(Slot("Tower_2").affixHolder);
}

TEST_F(BuildSlotTest, ASlotIsMarkedWhileItsNextStepIsAffordable) {
  Enter();
  BattleEntityPlaceHolder& tower = Slot("Tower_1");
  auto canBuildWith = [&](int gold) {
    Run().Gold = gold;
    PlaceHolderRefresh.Send();
    Play(0.04);
    return tower.CanBuild;
  };
  EXPECT_TRUE(canBuildWith(4));
  EXPECT_FALSE(canBuildWith(3));
  Run().IsFreeUpgradeBuilding = true;
  EXPECT_TRUE(canBuildWith(0));
  Run().IsFreeUpgradeBuilding = false;

  Run().CurrentCampLevel = 1;
  Build("Tower_1", "Bow_1");
  EXPECT_TRUE(canBuildWith(2));  // a card
  tower.TheLevelChooseCardCount = 1;
  EXPECT_FALSE(canBuildWith(6));
  EXPECT_TRUE(canBuildWith(7));  // the next level
  tower.ActorLevel = 2;          // its last one: the third row of the table is never reached
  EXPECT_FALSE(canBuildWith(100));
}

TEST_F(BuildSlotTest, TheArrowLeadsToTheLampWhileItsNextStepCanBePaid) {
  bool isShown = false;
  const Subscription arrow = OnPlayerArrowTipChange.Add([&](Vec3, bool isNow) { isShown = isNow; });
  Enter();
  EXPECT_TRUE(isShown);
  Build("Camp", "Camp_1");
  for (const int gold : {30, 0}) {
    Run().Gold = gold;
    CoinChangeEvent.Send();
    Play(0.1);
    EXPECT_EQ(isShown, gold > 0);
  }
}

TEST_F(BuildSlotTest, SlotsNoticeTheHeroBetweenWavesOnly) {
  Enter();
  BattleEntityPlaceHolder& fence = Slot("Fence");
  Walk({0, 0, -6});
  EXPECT_TRUE(fence.IsBuilderTrigger);
  Walk({0, 0, 20});
  EXPECT_FALSE(fence.IsBuilderTrigger);
  Build("Fence", "Fence_1");
  Walk({0, 0, -6});
  EXPECT_FALSE(fence.IsBuilderTrigger);  // a fence has nothing more to offer
  StartWave();
  Walk({0, 0, 0});
  EXPECT_FALSE(Slot("Tower_1").IsBuilderTrigger);
  Play(1);
  control->Hero()->IsDead = true;
  control->TestKillAllEnemy();
  Play(0.2);
  EXPECT_TRUE(Slot("Tower_1").IsBuilderTrigger);  // the hero stood there, and is revived
}

TEST_F(BuildSlotTest, ASlotLetsGoOfAHeroWhoRevivesAndWalksOn) {
  Enter();
  StartWave();
  Walk({0, 0, 0});
  Node& body = control->playerHero->GetNode().GetInChildren<CapsuleCollider>()->GetNode();
  body.SetActive(false);  // as while the hero is dead
  control->EndWave();
  control->playerHero->GetNode().SetWorldPosition({0, 0, 20});
  body.SetActive(true);
  Play(0.2);
  EXPECT_FALSE(Slot("Tower_1").IsBuilderTrigger);
}

TEST_F(BuildSlotTest, ASlotNoticesAHeroWhoComesWhileItIsBuilt) {
  Enter();
  Walk({0, 0, 20});
  Slot("Tower_1").CreateBuildingByName("Bow_1", 0.5f);
  Walk({0, 0, 0});
  EXPECT_TRUE(Slot("Tower_1").IsInBuildingProgress());
  Play(0.5);
  EXPECT_TRUE(Slot("Tower_1").buildingBase);
  EXPECT_TRUE(Slot("Tower_1").IsBuilderTrigger);
}

TEST_F(BuildSlotTest, BuildingFromTheEdgeOfASlotKeepsTheHeroOnIt) {
  Enter();
  BattleEntityPlaceHolder& slot = Slot("Tower_1");
  Walk(slot.GetNode().WorldPosition() + Vec3{slot.holderCollider->radius + 0.4f, 0, 0});
  Build("Tower_1", "Bow_1");
  Play(0.2);
  EXPECT_TRUE(slot.IsBuilderTrigger);
}

TEST_F(BuildSlotTest, TheMarksOfALargeBuildingBelongToItsSlot) {
  content.Write("Camp_1.tree", "- Camp_1 : Tower\n  - body\n    CapsuleCollider radius=2\n");
  Enter();
  Build("Camp", "Camp_1");
  const Vec3 middle = Slot("Camp").GetNode().WorldPosition();
  const float touching = 2 * 1.45f + control->Hero()->ActorRadius;
  Walk(middle + Vec3{0, 0, touching + 0.1f});
  EXPECT_FALSE(Slot("Camp").IsBuilderTrigger);
  Walk(middle + Vec3{0, 0, touching - 0.1f});
  EXPECT_TRUE(Slot("Camp").IsBuilderTrigger);
}

TEST_F(BuildSlotTest, AFallenTowerIsBackAfterTheWaveWithItsLevelAndCards) {
  Enter();
  Build("Tower_1", "Bow_1", 2);
  BattleEntityPlaceHolder& slot = Slot("Tower_1");
  const EntityAffixHolderInfo* cards = slot.affixHolder.get();
  StartWave();
  Fall(slot, false);
  EXPECT_FALSE(slot.buildingBase);
  EXPECT_TRUE(World::Find("Ruin"));
  BattleWaveEnd.Send();
  Play(0.2);
  ASSERT_TRUE(slot.buildingBase);
  EXPECT_EQ(slot.buildingBase->ActorName, "Bow_1");
  EXPECT_EQ(slot.ActorLevel, 2);
  EXPECT_EQ(slot.affixHolder.get(), cards);
  EXPECT_FALSE(World::Find("Ruin"));

  Fall(slot, true);  // as in the tower mode, where it does not come back
  BattleWaveEnd.Send();
  Play(0.2);
  EXPECT_FALSE(slot.buildingBase);
  slot.BuildingRemove();
  EXPECT_TRUE(slot.isEmpty());
  EXPECT_EQ(slot.ActorLevel, 0);
}

// Other actors stagger before such a blow removes them. A building must go at once: only removed ones are rebuilt for
// the next wave.
TEST_F(BuildSlotTest, ATowerThatFallsWithTheLastEnemyIsBackForTheNextWave) {
  content.Write("Bow_1.tree", "- Bow_1 : TestActor\n  BattleEntityBuildingTower defenderType=Tower\n");
  content.Write("Camp_1.tree", "- Camp_1 : TestActor\n  BattleEntityBuildingBaseCamp defenderType=Base\n");
  Content::Open(content.path);
  details[0].WaveData.pop_back();
  Enter();
  Build("Camp", "Camp_1");
  Build("Tower_1", "Bow_1");
  Slot("Tower_1").TheLevelChooseCardCount = 1;
  Run().Gold = 5;  // enough for a new tower, but not for the next level
  StartWave();
  Hit(*Slot("Tower_1").buildingBase, {.Damage = 5000, .Impact = 60});
  control->TestKillAllEnemy();
  Play(0.3);
  ASSERT_EQ(Run().CurrentWave, 2);
  ASSERT_TRUE(Slot("Tower_1").buildingBase);
  EXPECT_GT(Slot("Tower_1").buildingBase->hp, 0);
  EXPECT_FALSE(Slot("Tower_1").CanBuild);

  StartWave();
  Hit(*control->baseCamp, {.Damage = 5000, .Impact = 60});
  control->TestKillAllEnemy();
  Play(0.1);
  EXPECT_TRUE(Run().IsBattleFinish);
  EXPECT_FALSE(Run().IsGameWin);
}

TEST_F(BuildSlotTest, ABuildingThatDoesNotExistLeavesTheSlotFree) {
  Enter();
  Build("Tower_1", "Castle");
  EXPECT_FALSE(Slot("Tower_1").IsInBuildingProgress());
  Build("Tower_1", "Bow_1");
  EXPECT_TRUE(Slot("Tower_1").buildingBase);
}

TEST_F(BuildSlotTest, PrebuiltBuildingsStandWhenAStageBegins) {
  preBuilt = {{.PlaceHolderName = "Camp", .TargetLevel = 2}, {.PlaceHolderName = "Fence"}};
  Enter();
  Play(0.3);
  EXPECT_EQ(Slot("Camp").buildingBase->ActorName, "Camp_2");
  EXPECT_EQ(Slot("Camp").ActorLevel, 2);
  EXPECT_EQ(Run().CurrentCampLevel, 2);
  EXPECT_EQ(Slot("Fence").TotalCoinUse, 2);
  EXPECT_TRUE(Slot("Fence").buildingBase);
}
