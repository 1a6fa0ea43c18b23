#include "ScreenFixture.h"
#include "game/config/Item.h"
#include "game/player/SkinData.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"
#include "ui/Graphics.h"

namespace {
constexpr int Pyjamas = 1300001, LampKeeper = 1400002;
const std::string Wardrobe = "UISkinChoosePanel/", Wear = Wardrobe + "m_btnSave",
                  Skin = Wardrobe + "m_goChoose/m_goSkinChoose/Viewport/m_itemSkinContent/",
                  Title = Wardrobe + "m_goChoose/m_goTitleChoose/Viewport/m_itemTitleContent/";

struct WardrobeTest : ScreenFixture {
  int told = 0;
  Subscription heard = OnSkinChange.Add([this] { told++; });
  WardrobeTest() {
    StartUp();
    Skins().UnlockSkins({Pyjamas, LampKeeper});
    Show("UISkinChoosePanel");
  }
  static bool Shows(const std::string& path) { return At(path).IsActiveInTree(); }
  static void ShowTab(const char* tab) { Tap(Wardrobe + "tab/" + tab + "/m_btnType"); }
};
}  // namespace

TEST_F(WardrobeTest, ASkinTriedOnIsWornOnceItIsSaved) {
  EXPECT_TRUE(Shows(Skin + "2/m_btnItem/m_goRed"));
  Tap(Skin + "2/m_btnItem");
  EXPECT_FALSE(Shows(Skin + "2/m_btnItem/m_goRed"));
  EXPECT_EQ(At(Wardrobe + "m_goShow/m_imgSkinShow").Get<Image>()->sprite, SkinData::GetSkinShowPic(Pyjamas));
  ShowTab("m_itemBtnTitle");  // which puts it back
  ShowTab("m_itemBtnSkin");
  EXPECT_TRUE(Shows(Skin + "1/m_btnItem/m_goSelected"));
  EXPECT_FALSE(Shows(Wear));
  Tap(Skin + "2/m_btnItem");
  Tap(Wear);
  EXPECT_EQ(Skins().GetEquipSkinId(ItemType::Skin), Pyjamas);
  EXPECT_TRUE(Shows(Skin + "2/m_btnItem/m_goEquipped"));
  EXPECT_EQ(told, 0);
  Tap(Wardrobe + "m_goCloseGrp/m_btnClose");
  EXPECT_EQ(told, 1);
  Show("UISkinChoosePanel");
  Tap(Wardrobe + "m_goCloseGrp/m_btnClose");
  EXPECT_EQ(told, 1);
}

TEST_F(WardrobeTest, TitlesCanBeTakenOffAndOthersOnlyLookedAt) {
  ShowTab("m_itemBtnTitle");
  Tap(Title + "2/m_btnItem");  // not the player's
  EXPECT_TRUE(Shows(Title + "2/m_btnItem/m_goLock"));
  EXPECT_FALSE(Shows(Wear));
  Tap(Title + "3/m_btnItem");
  Tap(Wear);
  EXPECT_EQ(Skins().GetEquipSkinId(ItemType::Title), LampKeeper);
  Tap(Title + "1/m_btnItem");  // none
  Tap(Wear);
  EXPECT_EQ(Skins().GetEquipSkinId(ItemType::Title), 0);
  EXPECT_FALSE(Shows(Title + "3/m_btnItem/m_goEquipped"));
}

TEST_F(WardrobeTest, ASkinUnknownToThisGameIsShownAsTheDefaultOne) {
  Windows::Show("UIRankingEquipmentDetail", 1, 0, true);
  RunFrames(2);
  Node& place = At("UIRankingEquipmentDetail/bg/playerInfo/m_itemSkinItem");
  auto* player = Windows::Find(Windows::Named("UIRankingEquipmentDetail"))->CreateWidget<UIWidgetSkinShowItem>(&place);
  player->InitDataByItemId(Pyjamas);
  player->InitDataByItemId(1399999);  // the next player of a list
  EXPECT_EQ(place.Find("m_btnBg/m_imgItemIcon")->Get<Image>()->sprite,
            SkinData::GetSkinShowPic(SkinData::defaultSkinId));
}
