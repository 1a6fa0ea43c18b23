// The stage's map, whose picture is part of the layout, and the current wave.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"

namespace {
class UIMinimap : public Window {
 public:
  void OnCreate() override {
    BattleWaveEnd.Add<&UIMinimap::ShowWave>(this);
    ShowWave();
  }

 private:
  void ShowWave() {
    const BattleRunData& run = Run();
    m_tmpWaveCount->SetText(FormatText(Localization::GetString("UIMinimap:WaveCount"),
                                       std::min(run.CurrentWave, run.TotalWave), run.TotalWave));
  }

  Bound<Node> m_goMask{this, "safeTop/m_goMask"};
  Bound<RawImage> m_rimgMinimap{this, "safeTop/m_goMask/m_rimgMinimap"};
  Bound<Label> m_tmpWaveCount{this, "safeTop/m_tmpWaveCount"};
};
REGISTER(Window, UIMinimap);
}  // namespace
