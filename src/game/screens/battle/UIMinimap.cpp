// The stage's map, whose picture is part of the layout, the current wave, and the health of the lamp and of bosses.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BossesOnField.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/config/StageType.h"

namespace {
class UIMinimap : public Window {
 public:
  void OnCreate() override {
    BattleWaveEnd.Add<&UIMinimap::ShowWave>(this);
    ShowWave();
    constexpr float TimeBar = 96;  // the height of that of endless runs, which lies there
    if (BattleControl::Instance && BattleControl::Instance->CurStageType == StageType::Endless)
      bosses->SetAt(bosses->At() + Vec2{0, TimeBar});
  }

  void OnUpdate() override {
    ShowBosses();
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
  void ShowBosses() {
    const std::vector<EntityTargetable*> field = BossesOnField();
    const auto& bars = bosses->GetNode().Children();
    for (size_t i = 0; i < bars.size(); i++) {
      bars[i]->SetActive(i < field.size());
      if (i >= field.size()) continue;
      Util::Res::LoadSprite(*bars[i]->Find("portrait")->Get<Image>(), "Indicator_" + field[i]->ActorName);
      bars[i]->Find("health")->Get<Image>()->fill = std::max(0.f, field[i]->HpRatio());
    }
  }

  Bound<Node> m_goLamp{this, "safeTop/m_goLamp"};
  Bound<Image> m_imgLampBar{this, "safeTop/m_goLamp/m_imgLampBar"};
  Bound<RectTransform> bosses{this, "safeTop/bosses"};
  Bound<Node> m_goMask{this, "safeTop/m_goMask"};
  Bound<RawImage> m_rimgMinimap{this, "safeTop/m_goMask/m_rimgMinimap"};
  Bound<Label> m_tmpWaveCount{this, "safeTop/m_tmpWaveCount"};
};
REGISTER(Window, UIMinimap);
}  // namespace
