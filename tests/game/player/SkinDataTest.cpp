#include "tests/game/player/BagFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using SkinDataTest = BagFixture;
}

TEST_F(SkinDataTest, OnlyUnlockedSkinsCanBeWornAndWearingOneClearsItsMark) {
  SkinData& skins = Profile().skinData;
  EXPECT_THAT(skins.unlockSkinList, ElementsAre(Skin));
  EXPECT_FALSE(skins.HasAnyNewSkin());
  std::vector<std::string> told;
  Subscription heard = OnSkinRedDotStateChange.Add([&](const std::string& kind) { told.push_back(kind); });
  skins.UnlockSkins({NewSkin, Skin, NewSkin});
  EXPECT_THAT(skins.GetNewSkinList(ItemType::Skin), ElementsAre(NewSkin));
  struct {
    ItemType kind;
    int itemId, worn;
  } cases[] = {{ItemType::Skin, 0, Skin},
               {ItemType::Title, Title, 0},
               {ItemType::Res, Skin, 0},
               {ItemType::Skin, NewSkin, NewSkin}};
  for (auto [kind, itemId, worn] : cases) {
    skins.SaveSkin(kind, itemId);
    EXPECT_EQ(skins.GetEquipSkinId(kind), worn) << itemId;
  }
  EXPECT_FALSE(skins.HasAnyNewSkin());
  skins.UnlockSkin(Title, true);
  skins.ClearNewSkins(ItemType::Title, true);
  EXPECT_FALSE(skins.HasAnyNewSkin());
  skins.SaveSkin(ItemType::Title, Title);
  skins.SaveSkin(ItemType::Title, 0);
  EXPECT_EQ(skins.GetEquipSkinId(ItemType::Title), 0);
  EXPECT_THAT(told, ElementsAre("Skin", "Skin", "Title", "Title", "Title", "Title"));
  EXPECT_EQ(SkinData::GetSkinShowPic(Skin), "fox_show");
  EXPECT_THAT(SkinData::GetSkinShowPic(999), IsEmpty());
}

TEST_F(SkinDataTest, LooksThatTheTablesLackAreReplacedByTheFirstOnes) {
  SkinData& skins = Profile().skinData;
  skins.EquippedSkins = {{ItemType::Skin, 999}, {ItemType::Title, 998}};  // an update removed them
  EXPECT_EQ(skins.GetEquipSkinId(ItemType::Skin), Skin) << "the hero would be invisible";
  EXPECT_EQ(skins.GetEquipSkinId(ItemType::Title), 0);
}
