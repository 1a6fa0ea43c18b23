// What stands between a battle and its loot: a short count after a win, a word of comfort after a loss, and the pause
// with its way out.
#include "base/Format.h"
#include "base/Time.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameUtil.h"
#include "game/screens/battle/CardWindow.h"

namespace {
class UIGameWinCountdown : public Window {
 public:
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
  float left = 1.4f;  // seconds of game time
  int shown = 0;
  Bound<Label> m_tmpCountDown{this, "safeTop/bg/m_tmpCountDown"};
};
REGISTER(Window, UIGameWinCountdown);

class UIGameoverPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1};
  void OnCreate() override {
    Time.paused = true;
    Windows::Close("UIWaveTips");  // it would stand still over all that follows
  }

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
  static constexpr WindowSettings Settings{.closeDelay = 0.5f};
  void OnCreate() override { Time.paused = true; }
  // While it leaves it still counts as open: a choice that was made meanwhile has found the game held still.
  void OnDestroy() override { Time.paused = IsHeldStill(ClassName()); }

 private:
  void OnClickResumeBtn() {
    if (Util::GameUtil::CanClick("OnClickResumeBtn")) Hide();
  }
  void OnClickGiveUpBtn() {
    if (!Util::GameUtil::CanClick("OnClickGiveUpBtn")) return;
    Hide();
    if (BattleControl::Instance) BattleControl::Instance->BattleLose();
  }
  Task<> Hide() {
    Time.paused = false;
    Animator::PlayOn(&GetNode(), "Hide");
    co_await DelayReal(Settings.closeDelay);
    Close();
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
