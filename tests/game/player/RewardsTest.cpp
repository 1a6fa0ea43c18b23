#include "tests/game/player/BagFixture.h"

using testing::ElementsAre;

namespace {
struct RewardsTest : BagFixture {
  // The events of the wallet and the skins, in order.
  std::vector<std::string> told;
  Subscription onRes = GameResChangeEvent.Add([this] { told.push_back("res"); });
  Subscription onType = GameResChangeEventByType.Add([this](ResType t) { told.emplace_back(EnumName(t)); });
  Subscription onSkin = OnSkinRedDotStateChange.Add([this](const std::string& kind) { told.push_back(kind); });
  void Begin() {
    Profile();
    told.clear();
  }
};
}  // namespace

TEST_F(RewardsTest, EveryKindOfRewardGoesToItsCollection) {
  Begin();
  int screw = ItemOf(ResType::Screw), gene = ItemOf(ResType::Gene), ticket = ItemOf(ResType::EndlessTicket);
  auto granted = Bag().GetRewards(std::vector<Config::RewardBean>{
      {screw, 10}, {Sword, 3}, {gene, 1}, {ticket, 5}, {screw, 5}, {NewSkin, 1}, {Title, 1}, {Box, 2}, {999, 1}});
  int sword = Bag().equipDataList.back().itemId;
  EXPECT_EQ(granted, (std::vector<ItemReward>{{screw, 10, ItemType::Res},
                                              {sword, 3, ItemType::Equip},
                                              {gene, 1, ItemType::Res},
                                              {screw, 5, ItemType::Res},
                                              {NewSkin, 1, ItemType::Skin},
                                              {Title, 1, ItemType::Title},
                                              {Box, 2, ItemType::Item}}));
  EXPECT_THAT(told, ElementsAre("res", "Screw", "res", "Gene", "Skin", "Title"));
  EXPECT_EQ(Wallet().GetRes(ResType::Screw), 65);
  EXPECT_EQ(Wallet().GetRes(ResType::EndlessTicket), 0);
  EXPECT_EQ(Bag().equipDataList.size(), 1);
  EXPECT_TRUE(Profile().skinData.HasNewSkin(ItemType::Title));
}

TEST_F(RewardsTest, AnOwnedSkinIsShownAndChangesNothing) {
  Begin();
  const ItemReward skin{NewSkin, 1, ItemType::Skin};
  EXPECT_THAT(Bag().GetRewards(std::vector<Config::RewardBean>{{NewSkin, 1}, {NewSkin, 1}}), ElementsAre(skin, skin));
  EXPECT_THAT(told, ElementsAre("Skin"));
}

TEST_F(RewardsTest, RewardsMadeInTheGameAreGrantedWhateverActivityRuns) {
  Begin();
  ItemReward ticket{ItemOf(ResType::EndlessTicket), 5}, unknown{999, 1};
  EXPECT_THAT(Bag().GetRewards({ticket, unknown}), ElementsAre(ticket));
  EXPECT_EQ(Wallet().GetRes(ResType::EndlessTicket), 5);
  EXPECT_TRUE(Bag().GetRewards(std::vector<ItemReward>{}).empty());
}

TEST_F(RewardsTest, AnItemThatCannotBeMadeDoesNotStopOtherRewards) {
  Begin();
  auto granted = Bag().GetRewards(
      std::vector<Config::RewardBean>{{ItemOf(ResType::Gene), 7}, {Unmakeable, 1}, {Ring, 1}, {NewSkin, 1}});
  EXPECT_EQ(granted.size(), 3);
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), 7);
  EXPECT_EQ(Bag().equipDataList.size(), 1);
  EXPECT_TRUE(Profile().skinData.IsUnlock(NewSkin));
}

TEST_F(RewardsTest, AreThereAfterARestartAndIdsNeverComeAgain) {
  Begin();
  int sword = Make(RareSword).itemId, last = Make(Sword).itemId;
  Bag().GetRewards(std::vector<Config::RewardBean>{{ItemOf(ResType::Gene), 7}});
  Bag().EquipItem(sword);
  EXPECT_TRUE(Bag().DeleteItemById(last));
  Save();
  Kill();
  Start();
  EXPECT_EQ(Bag().GetCurrentWeaponData()->refItemId, RareSword);
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), 7);
  EXPECT_EQ(Wallet().GetRes(ResType::Screw), 50);
  EXPECT_EQ(Make(Sword).itemId, last + 1);
}
