// The button of the trap that a stage may have: it fills while the trap charges, and fires it. Argument: the trap.
// Hidden between two waves and while the hero is down.
#include <algorithm>

#include "base/Format.h"
#include "base/Time.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/Res.h"
#include "game/config/Actor.h"
#include "game/screens/common/Announcement.h"

namespace {
std::string TrapName() {
  const BattleControl* battle = BattleControl::Instance.Get();
  return battle && battle->BattleModeLogic ? battle->BattleModeLogic->GetStageTrapName() : "";
}
std::string ShownTrapName() {
  const Config::ActorBaseInfo* trap = Tables::TbActorBaseInfo.GetOrDefault(TrapName());
  return trap ? Localization::GetString(trap->ActorShowName) : "";
}

class UITrapTrigger : public Window {
 public:
  void OnCreate() override {
    _trap = Argument<Ref<BattleEntityBuildingStageTrap>>(0, {});
    if (TrapName().empty()) return Close();
    m_tmpTrapName->SetText(ShownTrapName());
    for (Image* icon : {&*m_imgTrapIcon, &*m_imgTrapIcon2}) Util::Res::LoadSprite(*icon, "Trapicon_" + TrapName());
    Enter(Charging);
  }

  void OnUpdate() override {
    const BattleControl* battle = BattleControl::Instance.Get();
    if (Time.paused || !battle || !battle->playerHero || !_trap) return;
    const bool isShown = !battle->playerHero->IsDead && battle->BattleStatusType != BattleStatusType::Prepare;
    m_btnTrap->GetNode().SetActive(isShown);
    if (!isShown) return;
    Enter(_trap->IsTrapActive ? Firing : _trap->IsTrapTriggerActive ? Ready : Charging);
    if (state == Charging) ShowCharge();
  }

 private:
  enum State { None, Charging, Ready, Firing };

  void Enter(State next) {
    if (std::exchange(state, next) != next) {
      m_goCharge->SetActive(next == Charging);
      m_goReady->SetActive(next == Ready);
      m_goActivating->SetActive(next == Firing);
      touch->interactable = next == Ready;
      if (next == Firing) Windows::Show("UITrapStart");
    }
    // The animator restarts when the button reappears.
    if (auto* animator = m_btnTrap->GetNode().Get<Animator>()) animator->SetBool("Prepared", next == Ready);
  }

  // Each picture is a fifth of the ring: its fill is a share of the whole circle.
  void ShowCharge() {
    const float whole = _trap->RealTriggerTime();
    const float progress = whole > 0 ? Clamp01(1 - _trap->LeftTriggerTime() / whole) : 1;
    constexpr float Share = 0.2f;
    float rest = progress;
    for (Image* part : {&*m_imgProgress1, &*m_imgProgress2, &*m_imgProgress3, &*m_imgProgress4, &*m_imgProgress5}) {
      part->fill = std::clamp(rest, 0.f, Share);
      rest -= Share;
    }
    m_tmpProgress->SetText(FormatText("{0:P0}", progress));
  }

  void OnClickTrapBtn() {
    const BattleControl* battle = BattleControl::Instance.Get();
    if (!_trap || !battle || !battle->playerHero || battle->playerHero->IsDead) return;
    _trap->ActiveTrap();
    if (_trap && _trap->IsTrapActive) Enter(Firing);
  }

  Ref<BattleEntityBuildingStageTrap> _trap;
  State state = None;
  // Disabled instead of the button, which would turn pale: the charge must stay readable.
  Bound<CanvasGroup> touch{this, "root"};
  Bound<Button> m_btnTrap{this, "root/m_btnTrap", &UITrapTrigger::OnClickTrapBtn};
  Bound<Node> m_goCharge{this, "root/m_btnTrap/m_goCharge"};
  Bound<Image> m_imgProgress1{this, "root/m_btnTrap/m_goCharge/progress_bg/progressBg01/m_imgProgress1"};
  Bound<Image> m_imgProgress2{this, "root/m_btnTrap/m_goCharge/progress_bg/progressBg02/m_imgProgress2"};
  Bound<Image> m_imgProgress3{this, "root/m_btnTrap/m_goCharge/progress_bg/progressBg03/m_imgProgress3"};
  Bound<Image> m_imgProgress4{this, "root/m_btnTrap/m_goCharge/progress_bg/progressBg04/m_imgProgress4"};
  Bound<Image> m_imgProgress5{this, "root/m_btnTrap/m_goCharge/progress_bg/progressBg05/m_imgProgress5"};
  Bound<Label> m_tmpProgress{this, "root/m_btnTrap/m_goCharge/m_tmpProgress"};
  Bound<Node> m_goReady{this, "root/m_btnTrap/m_goReady"};
  Bound<Image> m_imgTrapIcon{this, "root/m_btnTrap/m_goReady/m_imgTrapIcon"};
  Bound<Node> m_goActivating{this, "root/m_btnTrap/m_goActivating"};
  Bound<Image> m_imgTrapIcon2{this, "root/m_btnTrap/m_goActivating/m_imgTrapIcon2"};
  Bound<Label> m_tmpTrapName{this, "root/m_btnTrap/m_tmpTrapName"};
};
REGISTER(Window, UITrapTrigger);

// Says that the trap fires; closes itself.
class UITrapStart : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1.5f};
  void OnCreate() override {
    m_textTrapNameStart->SetText(FormatText(Localization::GetString("UIQuickTips:StageTrapStart"), ShownTrapName()));
    Util::Res::LoadSprite(*m_imgTrapIcon, "Trapicon_" + TrapName());
    plate->FindRoom();
    CloseLater();
  }

 private:
  Task<> CloseLater() {
    co_await Delay(Settings.closeDelay);
    Close();
  }
  Bound<Announcement> plate{this, "Animation"};
  Bound<Image> m_imgTrapIcon{this, "Animation/m_imgTrapIcon"};
  Bound<Label> m_textTrapNameStart{this, "Animation/m_textTrapNameStart"};
};
REGISTER(Window, UITrapStart);
}  // namespace
