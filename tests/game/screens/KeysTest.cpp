// A battle played with keys: one press is one step, however long it is held.
#include "BattleScreenFixture.h"
#include "base/Time.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"

namespace {
struct KeysTest : BattleScreenFixture {
  static BattleEntityPlaceHolder& StandAt(const std::string& name) {
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (slot->holderName == name) {
        BattleControl::Instance->Hero()->GetNode().SetWorldPosition(slot->GetNode().WorldPosition());
        Seconds(1);
        return *slot;
      }
    throw std::runtime_error("no slot " + name);
  }
  // Presses Escape in a window, and tells whether it is still open.
  static bool StaysOpen(const char* window) {
    Seconds(2);
    EXPECT_EQ(KeysOfTwoButtons(), "") << window;
    PressKey("Escape");
    Seconds(1);
    return IsOpen(window);
  }
  static void Hold(const char* key, double seconds) {
    for (int i = 0; i < 60 * seconds; i++) {
      Keyboard::Press(key);
      RunFrames(1);
    }
    Keyboard::Release(key);
  }
};
}  // namespace

TEST_F(KeysTest, BuildOnceChooseACardAndBegin) {
  Run().Gold = 100;
  StandAt("BaseCamp");
  Hold("E", 3);
  EXPECT_TRUE(control->baseCamp);
  EXPECT_EQ(Run().Gold, 100);  // the lamp is free, its next level is not

  BattleEntityPlaceHolder& tower = StandAt("Tower_1");
  const int before = Run().Gold;
  Hold("E", 0.1);
  Hold("1", 0.1);  // still being dealt
  Seconds(1);
  EXPECT_TRUE(IsOpen("UICardChoose"));
  EXPECT_EQ(Run().Gold, before - 4);
  Hold("R", 2);
  const int afterRefresh = Run().Gold;
  EXPECT_EQ(afterRefresh, before - 4 - 2);
  Hold("E", 0.1);  // covered
  Hold("Enter", 0.1);
  Hold("2", 0.1);
  Seconds(1.5);
  EXPECT_FALSE(IsOpen("UICardChoose"));
  EXPECT_TRUE(tower.buildingBase);
  EXPECT_EQ(Run().Gold, afterRefresh);
  StandAt("BaseCamp");
  Hold("E", 0.1);
  EXPECT_LT(Run().Gold, afterRefresh);

  EXPECT_EQ(control->BattleStatusType, BattleStatusType::Prepare);
  Hold("Enter", 0.1);
  Seconds(0.2);
  EXPECT_EQ(control->BattleStatusType, BattleStatusType::InBattle);
}

TEST_F(KeysTest, EscapeGivesNothingAway) {
  Run().Gold = 10;
  BattleEntityPlaceHolder& tower = StandAt("Tower_1");
  EXPECT_EQ(KeysOfTwoButtons(), "");
  PressKey("E");
  EXPECT_FALSE(StaysOpen("UICardChoose"));
  EXPECT_EQ(Run().Gold, 10);

  for (const char* window : {"UISkillCardChoose", "UIContractCardChoose", "UIStageGuideChoosePanel"}) {
    Windows::Show(window, &tower, CardType::Relic);
    EXPECT_TRUE(StaysOpen(window)) << window;
    Windows::Close(window);
    Seconds(0.5);
  }
  PressKey("Escape");
  EXPECT_FALSE(IsOpen("UIBattlePausePanel"));  // it comes with the next frame
  EXPECT_FALSE(StaysOpen("UIBattlePausePanel"));
  EXPECT_FALSE(Time.paused);
  EXPECT_FALSE(Run().IsBattleFinish);

  // On the way home: the defeat, then the finds.
  Windows::Show("UIGameoverPanel");
  EXPECT_FALSE(StaysOpen("UIGameoverPanel"));
  int ways = 0;
  auto home = IBattleLogicEvent::BackToMainMap.Add([&] { ways++; });
  StaysOpen("UIPackUpPanel");
  EXPECT_EQ(ways, 1);
}
