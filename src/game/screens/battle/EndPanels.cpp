// The pause menu, and the windows between a battle and its loot: a countdown after a win, comfort after a loss. No
// battle opens UIGameLoseCountdown or UIGamewinPanel.
#include "base/Format.h"
#include "base/Time.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Camera.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameUtil.h"

namespace {
// Opens the loot when it ends.
class Countdown : public Window {
 public:
  explicit Countdown(float seconds) : left(seconds) {}
  void OnCreate() override { Show(); }
  void OnUpdate() override {
    if (left <= 0) {
      Close();
      Windows::Show("UIPackUpPanel");
      return;
    }
    left -= Time.delta;
    Show();
  }

 private:
  void Show() {
    const int seconds = std::max(1, CeilToInt(left));
    if (std::exchange(shown, seconds) != seconds)
      m_tmpCountDown->SetText(FormatText(Localization::GetString("UICountdown:Hint"), seconds));
  }
  float left;  // seconds of game time
  int shown = 0;
  Bound<Label> m_tmpCountDown{this, "safeTop/bg/m_tmpCountDown"};
};
struct UIGameWinCountdown : Countdown {
  UIGameWinCountdown() : Countdown(1.4f) {}
  void OnCreate() override {
    Countdown::OnCreate();
    GetNode().SetSiblingIndex(0);  // its rays shine behind the text of the victory
    EntityParticleOnce::CreateUIParticle("fx_once_victory", {Camera::Screen.x / 2, Camera::Screen.y / 2 - 285});
  }
};
REGISTER(Window, UIGameWinCountdown);
struct UIGameLoseCountdown : Countdown {
  UIGameLoseCountdown() : Countdown(2.1f) {}
};
REGISTER(Window, UIGameLoseCountdown);

// Waves and levels reached.
class UIGamewinPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1, .stopsGame = true};
  void OnCreate() override {
    const BattleRunData& run = Run();
    m_textWaves->SetText(std::to_string(run.CurrentWave));
    m_textHeroLevel->SetText(std::to_string(run.CurrentHeroLevel));
    m_textBaseLevel->SetText(std::to_string(run.CurrentCampLevel));
  }

 private:
  void OnClickContinueBtn() {
    Windows::Show("UIPackUpPanel");
    Close();
  }
  Bound<Label> m_textWaves{this, "safeTop/line1/m_textWaves"};
  Bound<Label> m_textHeroLevel{this, "safeTop/line2/m_textHeroLevel"};
  Bound<Label> m_textBaseLevel{this, "safeTop/line3/m_textBaseLevel"};
  Bound<Button> m_btnContinue{this, "safeTop/m_btnContinue", &UIGamewinPanel::OnClickContinueBtn};
};
REGISTER(Window, UIGamewinPanel);

class UIGameoverPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1, .stopsGame = true};

 private:
  // The game stays paused until the player leaves the loot.
  void OnClickMaskBtn() {
    Windows::Show("UIPackUpPanel");
    Close();
  }
  Bound<Button> m_btnMask{this, "m_btnMask", &UIGameoverPanel::OnClickMaskBtn};
};
REGISTER(Window, UIGameoverPanel);

class UIBattlePausePanel : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.5f, .stopsGame = true};
  void OnRefresh() override { Animator::PlayOn(&GetNode(), "Show"); }

 private:
  void OnClickResumeBtn() {
    if (Util::GameUtil::CanClick("OnClickResumeBtn")) Windows::Hide<UIBattlePausePanel>();
  }
  void OnClickGiveUpBtn() {
    if (!Util::GameUtil::CanClick("OnClickGiveUpBtn")) return;
    Windows::Hide<UIBattlePausePanel>();
    if (!BattleControl::Instance) return;
    if (BattleControl::Instance->baseCamp)
      BattleControl::Instance->baseCamp->DirectDead();  // which begins the defeat
    else
      BattleControl::Instance->BattleLose();
  }
  // The layout does not show these two.
  void OnClickStatusBtn() {}
  void OnClickSettingBtn() {}

  Bound<Button> m_btnStatus{this, "ani/state_button/m_btnStatus", &UIBattlePausePanel::OnClickStatusBtn};
  Bound<Button> m_btnSetting{this, "ani/setUp_button/m_btnSetting", &UIBattlePausePanel::OnClickSettingBtn};
  Bound<Button> m_btnGiveUp{this, "ani/giveUp_button/m_btnGiveUp", &UIBattlePausePanel::OnClickGiveUpBtn};
  Bound<Button> m_btnResume{this, "ani/resumeGame_button/m_btnResume", &UIBattlePausePanel::OnClickResumeBtn};
};
REGISTER(Window, UIBattlePausePanel);
}  // namespace
