#include "game/config/TaskConditionType.h"
#include "tests/game/player/BagFixture.h"

using testing::ElementsAre;

namespace {
struct BagDataTest : BagFixture {
  static std::vector<int> Ids(const std::vector<EquipData*>& items) {
    std::vector<int> ids;
    for (const EquipData* item : items) ids.push_back(item->refItemId);
    return ids;
  }
};
}  // namespace

TEST_F(BagDataTest, ANewPlayerGetsTheFirstItemsOnceAndWearsTheBestWeapon) {
  AddEquip(21600110, 2, 1, Tire::Common);
  AddEquip(22100110, 3, 1, Tire::Common);
  AddEquip(23100110, 4, 1, Tire::Common);
  AddEquip(24100110, 2, 1, Tire::Uncommon);
  AddEquip(24100120, 2, 1, Tire::Common);
  GiveTables();
  EXPECT_EQ(Bag().itemGenerateId, 5);
  EXPECT_EQ(Bag().GetCurrentWeaponData()->refItemId, 24100110);
  EXPECT_FALSE(Bag().GetCurrentWeaponData()->isNew);
  EXPECT_EQ(Bag().nestDataDict.size(), 5);
  Bag().DeleteItemById(1);
  Save();
  Quit();
  Start();
  EXPECT_EQ(Bag().equipDataList.size(), 4);
}

TEST_F(BagDataTest, CollectedItemsCountAndPreciousOnesAreProtected) {
  EXPECT_TRUE(Make(LegendaryNecklace).isLocked);
  EXPECT_FALSE(MakePet(LegendaryEgg).isLocked);
  EXPECT_FALSE(Make(RareSword).isLocked);
  Make(MythSword);
  Make(MythSword);
  EXPECT_EQ(Count(TaskConditionType::MythWeaponAllTypeCollect), 0);
  Make(MythBow);
  EXPECT_EQ(Count(TaskConditionType::MythWeaponAllTypeCollect), 1);
  using enum TaskConditionType;
  for (auto [condition, count] : {std::pair(EquipCollect, 5),
                                  {MythEquipCollect, 3},
                                  {LegendaryEquipCollect, 1},
                                  {RareEquipCollect, 1},
                                  {PetCollect, 1},
                                  {LegendaryPetCollect, 1},
                                  {RarePetCollect, 0}})
    EXPECT_EQ(Count(condition), count) << EnumName(condition);
}

TEST_F(BagDataTest, ItemsAreMadeByTheNameOfTheirEquipment) {
  const EquipData& bow = *Bag().GetEquipData(Bag().CreateEquipByWeaponName("24"));
  EXPECT_EQ(bow.refItemId, MythBow);
  EXPECT_FALSE(bow.isNew || bow.isLocked);
  EXPECT_EQ(Count(TaskConditionType::EquipCollect), 0);
  EXPECT_FALSE(Bag().GetEquipData(Bag().CreateEquipByWeaponName("unknown")));
  EXPECT_EQ(PetData::CreatePetData(1, "51", ItemSource::Default)->refItemId, Egg);
}

TEST_F(BagDataTest, SortsByEachKeyInTurn) {
  Make(Ring);
  Make(Sword).lv = 9;
  Make(MythSword).lv = 2;
  Make(RareSword);
  Make(Sword);
  EXPECT_THAT(Ids(Bag().GetAllEquipList(SortType::None)), ElementsAre(Ring, Sword, MythSword, RareSword, Sword));
  EXPECT_THAT(Ids(Bag().GetAllEquipList(EquipType::Weapon, SortType::Rank)),
              ElementsAre(RareSword, MythSword, Sword, Sword));
  EXPECT_THAT(Ids(Bag().GetAllEquipList(SortType::Tire)), ElementsAre(MythSword, RareSword, Sword, Sword, Ring));
  auto byLevel = Bag().GetAllEquipList(SortType::Level);
  EXPECT_THAT(Ids(byLevel), ElementsAre(Sword, MythSword, RareSword, Sword, Ring));
  EXPECT_EQ(byLevel[0]->lv, 9);
}

TEST_F(BagDataTest, DeletedItemsAreUnequipped) {
  int sword = Make(Sword).itemId, egg = MakePet(Egg).itemId;
  std::vector<std::pair<EquipType, int>> told;
  Subscription onEquip = EquipChangeEvent.Add([&](EquipType slot, int id) { told.emplace_back(slot, id); });
  Bag().EquipItem(sword);
  Bag().EquipItem(999);
  Bag().EquipItem(egg);
  EXPECT_THAT(told, ElementsAre(std::pair(EquipType::Weapon, sword), std::pair(EquipType::Pet, egg)));
  EXPECT_EQ(Bag().GetAllEquippedItems().size(), 2);

  Ref<EquipData> kept = Bag().GetEquipData(sword);
  EXPECT_TRUE(Bag().DeleteItemById(sword));
  EXPECT_FALSE(Bag().DeleteItemById(sword));
  EXPECT_FALSE(Bag().DeleteItemById(0));
  EXPECT_TRUE(Bag().DeleteItemById(egg));
  EXPECT_FALSE(kept);
  EXPECT_EQ(Bag().GetAllEquippedItems().size(), 0);
  EXPECT_EQ(Count(TaskConditionType::Recycle), 2);
  EXPECT_EQ(Count(TaskConditionType::EquipRecycleCount), 1);
  EXPECT_EQ(Count(TaskConditionType::PetRecycleCount), 1);
}

TEST_F(BagDataTest, ShownLootIsMovedIntoTheBagAndNotCopied) {
  std::vector<std::unique_ptr<ItemData>> loot;
  loot.push_back(Bag().MakeEquipOnlyByItemId(Sword, ItemSource::Loot));
  loot.push_back(Bag().MakeEquipOnlyByItemId(999, ItemSource::Loot));
  loot.push_back(Bag().MakeEquipOnlyByItemId(Egg, ItemSource::Loot));
  Ref<ItemData> shown = loot[0].get();
  EXPECT_TRUE(Bag().equipDataList.empty());
  Make(Ring);
  Bag().SaveEquipsToBag(std::move(loot));
  EXPECT_THAT(Ids(Bag().GetAllEquipList(SortType::None)), ElementsAre(Ring, Sword));  // as they came, not as made
  EXPECT_EQ(shown, Bag().GetItemBaseData(shown->itemId));
  EXPECT_EQ(Bag().petDataList.size(), 1);
}

TEST_F(BagDataTest, NewMarksAreSavedWhenTheWindowCloses) {
  int ring = Make(Ring).itemId;
  Save();
  Bag().SetEquipOld(ring);
  RunFrames();
  EXPECT_FALSE(GameSaveStore::IsDirty());
  Bag().SaveDataIfDirty();
  Save();
  Kill();
  Start();
  EXPECT_FALSE(Bag().GetEquipData(ring)->isNew);
}

TEST_F(BagDataTest, EachTypeHasRoomOfItsOwn) {
  auto fill = [](auto& list, int refItemId) {
    for (int i = 0; i < BagData::MaxEquipCount; i++) list.emplace_back().refItemId = refItemId;
  };
  fill(Bag().petDataList, Egg);
  EXPECT_EQ(Bag().GetFullEquip(), EquipType::None);
  EXPECT_TRUE(Bag().CheckIsEggFull());
  for (PetData& egg : Bag().petDataList) egg.IsEgg = false;
  EXPECT_EQ(Bag().GetFullEquip(), EquipType::Pet);
  fill(Bag().equipDataList, Ring);
  EXPECT_EQ(Bag().GetFullEquip(), EquipType::Ring);
}

TEST_F(BagDataTest, DropsFollowWeightsRanksAndTiers) {
  using Weights = std::vector<Config::ItemDropWeightBean>;
  tables.Set(Tables::TbItemDropPool,
             std::vector<Config::ItemDropPool>{{"few", 1, Weights{{Sword, 1, 0}, {MythSword, 0, 1}, {RareSword, 9, 9}}},
                                               {"many", 3, Weights{{Ring, 1, 1}}},
                                               {"never", 0, Weights{{Egg, 1, 1}}}});
  int rings = 0;
  for (int i = 0; i < 4000; i++) {
    int drop = BagData::ChooseEquipByDropPoolList({"few", "many", "never", "unknown"}, {1});
    ASSERT_TRUE(drop == Ring || drop == Sword);
    rings += drop == Ring;
  }
  EXPECT_NEAR(rings, 3000, 150);
  EXPECT_EQ(BagData::ChooseEquipByDropPool("few", {1}, BagData::RareTireList), MythSword);
  EXPECT_EQ(BagData::ChooseEquipByDropPool("few", {1}, {Tire::Myth, Tire::Rare}), 0);  // not the rare list: weight 0
  EXPECT_EQ(BagData::ChooseEquipByDropPool("few", {3}, {}), 0);
  EXPECT_EQ(BagData::ChooseEquipByDropPoolList({"never"}, {1}), 0);
}

TEST_F(BagDataTest, ItemsThatTheTablesLackWaitUnseenUntilTheyAreBack) {
  Make(Sword);
  const int worn = Make(MythSword).itemId, egg = MakePet(Egg).itemId;
  Bag().EquipItem(worn);
  ASSERT_TRUE(Bag().GetNestData(1)->StartHatchingEgg(egg));
  const auto startWith = [this](const std::vector<Config::ItemBaseInfo>& rows) {
    Save();
    Quit();
    tables.Set(Tables::TbItemBaseInfo, rows);
    Start();
  };
  std::vector<Config::ItemBaseInfo> left = itemRows;
  std::erase_if(left, [](const auto& row) { return row.Id == MythSword || row.Id == Egg; });
  startWith(left);
  EXPECT_EQ(Bag().GetCurrentWeaponData()->refItemId, Sword);
  EXPECT_THAT(Ids(Bag().GetAllEquipList(SortType::Rank)), ElementsAre(Sword));
  EXPECT_TRUE(Bag().GetAllEggList(SortType::Rank).empty());
  Bag().GetNestData(1)->StopHatchingEgg();  // as its window does when it sees no egg
  startWith(itemRows);
  EXPECT_TRUE(Bag().GetEquipData(worn));
  EXPECT_TRUE(Bag().GetNestData(1)->StartHatchingEgg(egg));
}
