// The button that begins the next wave. It draws attention when the gold suffices for no further step on any
// build slot; discounts are not considered.
#include "engine/animation/Animator.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "ui/Graphics.h"

namespace {
class UIBattleLevelStart : public Window {
 public:
  void RegisterEvent() override {
    ::OnPlaceHolderCanBuildChange.Add<&UIBattleLevelStart::OnPlaceHolderCanBuildChange>(this);
  }
  void OnCreate() override {
    if (BattleControl::Instance) OnPlaceHolderCanBuildChange(BattleControl::Instance->IsAnyCanBuild());
  }

 private:
  void OnPlaceHolderCanBuildChange(const bool& isAnyCanBuild) {
    buttonGround->SetStyle(isAnyCanBuild ? "plain" : "sun");
    if (!isAnyCanBuild) Animator::PlayOn(m_goRoot, "Play");
  }
  void OnClickStartWaveBtn() { BattleWaveStart.Send(); }

  Bound<Node> m_goRoot{this, "m_goRoot"};
  Bound<Button> m_btnStartWave{this, "m_goRoot/m_btnStartWave", &UIBattleLevelStart::OnClickStartWaveBtn};
  Bound<Box> buttonGround{this, "m_goRoot/m_btnStartWave"};
  Bound<Node> m_goCanbuild{this, "m_goRoot/m_btnStartWave/root/m_goCanbuild"};
};
REGISTER(Window, UIBattleLevelStart);
}  // namespace
