// Eggs, nests and pets.
#include "game/config/Shop.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/BagFixture.h"

using testing::ElementsAre;

namespace {
struct PetDataTest : BagFixture {
  PetDataTest() {
    tables.Set(Tables::TbVipFeature, std::vector<Config::VipFeature>{{"hatch_speed", "", 0.2f}});
    Config::UnlockConfig closed{"nest_1", "nest_1", FeatureLockPhaseType::Usability};
    closed.UnlockData = {FeatureLockType::VipFeature, R"({"VipFeatureKey":"nest_1"})"};
    tables.Set(Tables::TbUnlockConfig, std::vector{closed});
  }
  static void Wait(int64_t seconds) { Calendar::Skip({seconds * TimeSpan::PerSecond}); }
};
}  // namespace

TEST_F(PetDataTest, AnEggHatchesInItsTimeAndComesOutWhenTheNestIsOpened) {
  PetData &egg = MakePet(Egg), &other = MakePet(Egg);
  ASSERT_EQ(Bag().GetOneEmptyNestNo(), 2);  // the first is closed
  NestData& nest = *Bag().GetNestData(2);
  ASSERT_TRUE(nest.StartHatchingEgg(egg.itemId));
  EXPECT_FALSE(nest.StartHatchingEgg(other.itemId));
  EXPECT_FALSE(Bag().GetNestData(3)->StartHatchingEgg(egg.itemId));
  EXPECT_EQ(Bag().GetOneEmptyNestNo(), 3);
  Wait(1800);
  EXPECT_EQ(egg.GetHatchingProgress(), 0.5f);
  EXPECT_EQ(egg.GetSmartLeftTime(), "30:00");
  nest.StopHatchingEgg();  // too early: all is lost
  EXPECT_TRUE(egg.IsEgg);
  EXPECT_TRUE(nest.IsNestEmpty());

  Profile().playerFeatureData.AddFeature("hatch_speed", "card");
  ASSERT_TRUE(nest.StartHatchingEgg(egg.itemId));
  EXPECT_EQ(TimeSpan{egg.TotalSpeedUpTicks}.TotalSeconds(), 720);
  egg.SpeedUp(10);
  Wait(3600 - 720 - 600 - 5);
  EXPECT_FALSE(Bag().HaveHatchingFinishEgg());
  int id = egg.itemId;
  egg.isNew = false;
  Save();
  Kill();
  Start();
  Wait(6);
  EXPECT_TRUE(Bag().HaveHatchingFinishEgg());
  Bag().GetNestData(2)->StopHatchingEgg();
  PetData& pet = *Bag().GetPetData(id);
  EXPECT_FALSE(pet.IsEgg);
  EXPECT_TRUE(pet.isNew);
  EXPECT_TRUE(pet.isLocked);  // a rare one
  EXPECT_FALSE(Bag().HaveHatchingFinishEgg());
  EXPECT_FALSE(Bag().GetNestData(2)->StartHatchingEgg(id));
  EXPECT_EQ(Count(TaskConditionType::HatchEgg), 1);
}

TEST_F(PetDataTest, AnEggThatWasLaidWhileTheClockWasAheadBeginsAnew) {
  const int id = MakePet(Egg).itemId;
  ASSERT_TRUE(Bag().GetNestData(2)->StartHatchingEgg(id));
  Save();
  Kill();
  Start();
  Wait(-240 * 3600);
  EXPECT_FALSE(Bag().HaveHatchingFinishEgg());
  Save();
  Bag().GetPetData(id)->SpeedUp(30);
  Save();
  Kill();
  Start();
  Wait(1801);
  EXPECT_TRUE(Bag().HaveHatchingFinishEgg());
}

TEST_F(PetDataTest, TheBestPetsComeFirstAndOfEqualOnesTheNewest) {
  tables.Set(Tables::TbAffixBaseInfo,
             std::vector<Config::AffixBaseInfo>{{.AffixResName = "fine", .AffixData = {{.AffixTire = Tire::Rare}}}});
  itemRows.push_back({53, 5, 1, Tire::Myth, "51"});
  GiveTables();
  int plain = MakePet(Egg).itemId, newer = MakePet(Egg).itemId, fine = MakePet(Egg).itemId;
  int high = MakePet(LegendaryEgg).itemId, myth = MakePet(53).itemId, egg = MakePet(Egg).itemId;
  for (PetData& pet : Bag().petDataList) pet.IsEgg = pet.itemId == egg;
  Bag().GetPetData(fine)->randomAffixes = {{"fine", {}}, {"unknown", {}}};
  auto ids = [](const std::vector<PetData*>& pets) {
    std::vector<int> list;
    for (const PetData* pet : pets) list.push_back(pet->itemId);
    return list;
  };
  EXPECT_THAT(ids(Bag().GetAllPetList(SortType::Level)), ElementsAre(high, myth, fine, newer, plain));
  EXPECT_THAT(ids(Bag().GetAllPetList(SortType::Tire)), ElementsAre(myth, high, fine, newer, plain));
  EXPECT_THAT(ids(Bag().GetAllEggList(SortType::None)), ElementsAre(egg));
}

TEST_F(PetDataTest, PetsExchangeRandomAffixesOnly) {
  PetData &a = MakePet(Egg), &b = MakePet(Egg);
  a.fixedAffixes = {{"born", {}}};
  a.randomAffixes = {{"fast", {1}}, {"strong", {2}}};
  a.randomPools = {"body", "attack"};
  b.randomAffixes = {{"hot", {3, 4}}};
  b.randomPools = {"elements"};
  for (auto [mine, others] : {std::pair(0, 0), {3, 0}, {1, 1}, {-1, 0}}) a.SwapAffix(mine, b, others);
  EXPECT_EQ(b.randomAffixes[0].name, "hot");
  Bag().RemixPetAffix(a.itemId, 2, 999, 0);
  EXPECT_EQ(Count(TaskConditionType::MergePet), 0);
  Bag().RemixPetAffix(a.itemId, 2, b.itemId, 0);
  EXPECT_EQ(a.randomAffixes[1], (AffixEntry{"hot", {3, 4}}));
  EXPECT_EQ(b.randomAffixes[0], (AffixEntry{"strong", {2}}));
  EXPECT_THAT(a.randomPools, ElementsAre("body", "elements"));
  EXPECT_EQ(Count(TaskConditionType::MergePet), 1);
}
