// Announces that a wave begins or is over, and how the battle has ended. Arguments: the wave, or -1 for the end of the
// battle, and whether it begins (InBattle) or is over (Prepare). It waits while a window stops the game.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"

namespace {
const char* KeyOfEnd() {
  if (Run().IsGameWin) return "UIWaveTips:Stageend";
  // Sleepwalk has a time limit; the lamp can go out there too.
  const bool isTimeUp = BattleControl::Instance && BattleControl::Instance->BattleModeLogic->IsFailed();
  return isTimeUp ? "UIWaveTips:Timeover" : "UIWaveTips:Basefailed";
}

class UIWaveTips : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1};
  void OnRefresh() override {
    Animator::PlayOn(&GetNode(), "Show");
    const int wave = Argument(0, -1);
    const bool isOver = Argument(1, BattleStatusType::InBattle) == BattleStatusType::Prepare;
    const char* key = wave < 0 ? KeyOfEnd() : isOver ? "UIWaveTips:Wavesend" : "UIWaveTips:Wavestart";
    m_tmpWavetips->SetText(FormatText(Localization::GetString(key), wave));
    timer.Cancel();
    CloseLater();
  }

 private:
  Task<> CloseLater() {
    co_await CancelWith(&timer);
    co_await Delay(1.333);  // as long as the animation
    Close();
  }
  Cancellation timer;  // of the last text
  Bound<Label> m_tmpWavetips{this, "Animation/text/m_tmpWavetips"};
};
REGISTER(Window, UIWaveTips);
}  // namespace
