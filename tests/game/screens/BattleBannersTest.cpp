#include "BattleScreenFixture.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/common/GameEvents.h"
#include "ui/Button.h"

namespace {
struct WaveTipsTest : BattleScreenFixture {
  static std::string Words() { return At("UIWaveTips/Animation/text/m_tmpWavetips").Get<Label>()->Text(); }
};

struct TrapButtonTest : BattleScreenFixture {
  TrapButtonTest() : BattleScreenFixture(3) {}
  static BattleEntityBuildingStageTrap& Trap() { return *World::FindAll<BattleEntityBuildingStageTrap>().at(0); }
  static bool IsShown(const std::string& path) {
    const Node* node = World::Find("UITrapTrigger/root/m_btnTrap" + path);
    return node && node->IsActiveInTree();
  }
};
}  // namespace

TEST_F(WaveTipsTest, TellTheWaveAndTheResultOfTheBattle) {
  Localization::SetLanguage(Language::English);
  struct Limited : BattleModeLogicBase {
    void InitializeRunData() override {}
    bool IsFailed() const override { return isTimeUp; }
    bool isTimeUp = false;
  };
  auto* mode = new Limited;
  control->BattleModeLogic.reset(mode);
  const struct {
    int wave;
    BattleStatusType status;
    bool isWon, isTimeUp;
    const char* words;
  } cases[] = {
      {3, BattleStatusType::InBattle, false, false, "Wave 3"},
      {3, BattleStatusType::Prepare, false, false, "Wave 3 is asleep"},
      {-1, BattleStatusType::InBattle, true, false, "All asleep!"},
      {-1, BattleStatusType::InBattle, false, true, "Time is up"},
      {-1, BattleStatusType::InBattle, false, false, "The lamp is out"},
  };
  for (const auto& c : cases) {
    Run().IsGameWin = c.isWon;
    mode->isTimeUp = c.isTimeUp;
    Windows::Show("UIWaveTips", c.wave, c.status);
    Seconds(0.1);
    EXPECT_EQ(Words(), c.words);
  }
}

TEST_F(WaveTipsTest, CloseAfterTheLastTextButNotWhileTheGameIsPaused) {
  Windows::Show("UIWaveTips", 1, BattleStatusType::InBattle);
  Seconds(1);
  Windows::Show("UIWaveTips", 2, BattleStatusType::InBattle);
  Seconds(1);
  EXPECT_TRUE(IsOpen("UIWaveTips"));
  Time.paused = true;
  Seconds(2);
  Time.paused = false;
  EXPECT_TRUE(IsOpen("UIWaveTips"));
  Seconds(0.5);
  EXPECT_FALSE(IsOpen("UIWaveTips"));
}

TEST_F(TrapButtonTest, ChargesIsFiredOnceAndChargesAgain) {
  EXPECT_FALSE(IsShown(""));
  ::BattleWaveStart.Send();
  Seconds(Trap().RealTriggerTime() / 2);
  EXPECT_TRUE(IsShown("/m_goCharge"));
  EXPECT_EQ(At("UITrapTrigger/root/m_btnTrap/m_goCharge/m_tmpProgress").Get<Label>()->Text(), "50 %");
  Tap("UITrapTrigger/root/m_btnTrap");
  EXPECT_FALSE(At("UITrapTrigger/root/m_btnTrap").Get<Button>()->IsInteractable());
  EXPECT_FALSE(IsOpen("UITrapStart"));

  Seconds(Trap().RealTriggerTime() / 2 + 0.2);
  EXPECT_TRUE(IsShown("/m_goReady"));
  Tap("UITrapTrigger/root/m_btnTrap");
  EXPECT_TRUE(Trap().IsTrapActive);
  EXPECT_TRUE(IsShown("/m_goActivating"));
  EXPECT_TRUE(IsOpen("UITrapStart"));
  for (int i = 0; i < 100 && Trap().IsTrapActive; i++) Seconds(0.1);
  Seconds(0.1);
  EXPECT_TRUE(IsShown("/m_goCharge"));
  Seconds(1.5);
  EXPECT_FALSE(IsOpen("UITrapStart"));
}

TEST_F(TrapButtonTest, IsHiddenBetweenWavesAndWhileTheHeroIsDead) {
  ::BattleWaveStart.Send();
  Seconds(0.1);
  EXPECT_TRUE(IsShown(""));
  control->playerHero->IsDead = true;
  Seconds(0.1);
  EXPECT_FALSE(IsShown(""));
  control->playerHero->IsDead = false;
  Seconds(0.1);
  EXPECT_TRUE(IsShown(""));
  control->BattleStatusType = BattleStatusType::Prepare;
  Seconds(0.1);
  EXPECT_FALSE(IsShown(""));
}

TEST_F(TrapButtonTest, ItsMessageAndAWarningStandBesideEachOther) {
  BuildCamp();
  control->BattleStatusType = BattleStatusType::InBattle;
  const Vec3 lamp = control->baseCamp->GetNode().WorldPosition();
  for (const float aside : {-7.f, 0.f, 7.f})  // the camera follows the hero
    for (const auto& [first, second] : {std::pair{"UITrapStart", "UIBaseWarning"}, {"UIBaseWarning", "UITrapStart"}}) {
      control->Hero()->GetNode().SetWorldPosition(lamp + Vec3{0, 0, aside});
      Seconds(3);
      Windows::Show(first);
      Seconds(0.3);
      Windows::Show(second);
      Seconds(0.3);
      const Rect warning = RectTransform::Of(At("UIBaseWarning/Animation")).ScreenRect();
      const Rect message = RectTransform::Of(At("UITrapStart/Animation")).ScreenRect();
      EXPECT_EQ(warning.Intersection(message).h, 0) << aside << " " << first;
    }
}
