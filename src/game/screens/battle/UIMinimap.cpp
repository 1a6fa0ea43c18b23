// The stage's map, whose picture is part of the layout, the current wave, and the health of the camp's lamp.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"

namespace {
class UIMinimap : public Window {
 public:
  void OnCreate() override {
    BattleWaveEnd.Add<&UIMinimap::ShowWave>(this);
    ShowWave();
  }

  void OnUpdate() override {
    const EntityTargetable* lamp = BattleControl::Instance ? BattleControl::Instance->baseCamp.Get() : nullptr;
    m_goLamp->SetActive(lamp);
    if (!lamp) return;
    const float before = std::exchange(m_imgLampBar->fill, std::max(0.f, lamp->HpRatio()));
    if (m_imgLampBar->fill < before) Animator::PlayOn(m_goLamp, "Hit");
  }

 private:
  void ShowWave() {
    const BattleRunData& run = Run();
    m_tmpWaveCount->SetText(FormatText(Localization::GetString("UIMinimap:WaveCount"),
                                       std::min(run.CurrentWave, run.TotalWave), run.TotalWave));
  }

  Bound<Node> m_goLamp{this, "safeTop/m_goLamp"};
  Bound<Image> m_imgLampBar{this, "safeTop/m_goLamp/m_imgLampBar"};
  Bound<Node> m_goMask{this, "safeTop/m_goMask"};
  Bound<RawImage> m_rimgMinimap{this, "safeTop/m_goMask/m_rimgMinimap"};
  Bound<Label> m_tmpWaveCount{this, "safeTop/m_tmpWaveCount"};
};
REGISTER(Window, UIMinimap);
}  // namespace
