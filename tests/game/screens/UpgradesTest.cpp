#include "ScreenFixture.h"
#include "game/config/AttributeType.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"

namespace {
const std::string Board =
    "UIUpgradeSystemPanel/m_itemTalent/talentGrp/TalentItemList/ItemScrollView/Viewport/m_itemContent/";
const std::string Attack = "UIUpgradeSystemPanel/m_itemTower/m_itemAtkUpgrade/";

struct UpgradesTest : ScreenFixture {
  UpgradesTest() { StartUp(); }
  static std::string Cell(int cell, const char* path) { return Board + std::to_string(cell) + "/" + path; }
  static bool Shows(const std::string& path) { return At(path).IsActiveInTree(); }
  void OpenTowers() {
    Profile().unlockData.unlockedPhaseIDs = {"towerUpgradeSystem"};
    Show("UIUpgradeSystemPanel");
    Tap("UIUpgradeSystemPanel/tabGrp/button02/m_btnTabTower");
  }
};
}  // namespace

TEST_F(UpgradesTest, TalentsUnlockTheirNeighboursAndReachTheHeroOnClosing) {
  int told = 0, gene = 9;
  OnTalentRefresh.Add(&Wallet(), [&] { told++; });
  Show("UIUpgradeSystemPanel");
  Tap("UIUpgradeSystemPanel/m_btnClose");
  EXPECT_EQ(told, 0);

  Wallet().AddRes(ResType::Gene, gene - Wallet().GetRes(ResType::Gene));
  Show("UIUpgradeSystemPanel");
  EXPECT_TRUE(Shows(Cell(8, "stateLayer/m_goLocked")));
  EXPECT_EQ(At(Cell(13, "stateLayer/m_tmpTalentName")).Get<Label>()->Text(), "亮片 +3");
  Tap(Cell(13, "stateLayer/m_btnTireBg"));
  Tap(Cell(13, "btnLayer/m_btnUnLock"));
  EXPECT_TRUE(Shows(Cell(13, "stateLayer/m_goUsed")));
  EXPECT_TRUE(Shows(Cell(8, "stateLayer/m_goUnLock")));  // above it
  EXPECT_TRUE(Shows(Cell(7, "stateLayer/m_goLocked")));  // only across a corner
  EXPECT_TRUE(Shows(Cell(9, "stateLayer/m_goLocked")));  // a wall, and across a corner too
  Tap(Cell(8, "stateLayer/m_btnTireBg"));
  EXPECT_FALSE(Shows(Cell(8, "btnLayer/m_btnUnLock")));
  Tap(Cell(8, "btnLayer/m_btnNotEnough"));
  EXPECT_FALSE(Profile().talentData.IsTalentBought(108));

  Tap("UIUpgradeSystemPanel/m_itemTalent/talentGrp/Progressbar/m_btnReset");
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), gene);
  EXPECT_TRUE(Shows(Cell(8, "stateLayer/m_goLocked")));
  Tap("UIUpgradeSystemPanel/m_btnClose");
  EXPECT_EQ(told, 1);
}

TEST_F(UpgradesTest, TheLastTalentOfAGridOpensTheNextOneAtOnce) {
  const std::string second =
      "UIUpgradeSystemPanel/m_itemTalent/talentGrp/pageLayer/pageLayerGrp/SmallTalentGridList/Viewport/"
      "m_itemTalentGridContent/2/";
  Wallet().AddRes(ResType::Gene, 1000);
  Show("UIUpgradeSystemPanel");
  for (int cell : {13, 8, 3, 18, 23, 12, 11, 14, 15, 19}) {
    EXPECT_TRUE(Shows(second + "m_goLock"));
    Tap(Cell(cell, "stateLayer/m_btnTireBg"));
    Tap(Cell(cell, "btnLayer/m_btnUnLock"));
  }
  EXPECT_FALSE(Shows(second + "m_goLock"));
  Tap(second + "m_btnBg");
  EXPECT_TRUE(Shows(second + "m_goCurrentGrid"));
}

TEST_F(UpgradesTest, TowersStopAtTheirLastLevel) {
  OrderedMap<AttributeType, int>& levels = Profile().towerData.attrLevelDict;
  const int last = static_cast<int>(Tables::TbTowerUpgradeInfo.DataList().size()) / 2;
  levels[AttributeType::atk] = last - 1;
  const int price = Tables::TbTowerUpgradeInfo.Get(AttributeType::atk, last)->Price, left = 5;
  Wallet().ClearRes(ResType::Hammer);
  Wallet().AddRes(ResType::Hammer, price + left);
  OpenTowers();
  Tap(Attack + "m_btnUpgrade");
  Tap(Attack + "m_btnUpgrade");  // too soon, and nothing is left to buy
  EXPECT_EQ(levels[AttributeType::atk], last);
  EXPECT_EQ(Wallet().GetRes(ResType::Hammer), left);
  // The row is hidden before it is refreshed with its new level.
  Tap("UIUpgradeSystemPanel/tabGrp/button01/m_btnTabTalent");
  Seconds(1);
  Tap("UIUpgradeSystemPanel/tabGrp/button02/m_btnTabTower");
  EXPECT_TRUE(Shows(Attack + "m_goMax"));
  EXPECT_FALSE(Shows(Attack + "m_btnUpgrade"));
}

TEST_F(UpgradesTest, ALockedTabSaysWhy) {
  Show("UIUpgradeSystemPanel");
  Tap("UIUpgradeSystemPanel/tabGrp/button02/m_btnTabTower");
  EXPECT_NE(Toast(), "");
  EXPECT_TRUE(Shows(Cell(13, "stateLayer/m_goUnLock")));
}
