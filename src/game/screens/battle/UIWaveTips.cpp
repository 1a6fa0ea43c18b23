// Announces that a wave begins or is over, how the battle has ended, and a boss. Arguments: the wave, or -1 for the end
// of the battle, and whether it begins (InBattle) or is over (Prepare); or the boss's name in TbActorBaseInfo. Card
// windows cover it, and it does not wait for them.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Camera.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/Res.h"
#include "game/config/Actor.h"
#include "game/screens/common/LampOnScreen.h"

namespace {
const char* KeyOfEnd() {
  if (Run().IsGameWin) return "UIWaveTips:Stageend";
  // Sleepwalk has a time limit; the lamp can go out there too.
  const bool isTimeUp = BattleControl::Instance && BattleControl::Instance->BattleModeLogic->IsFailed();
  return isTimeUp ? "UIWaveTips:Timeover" : "UIWaveTips:Basefailed";
}

class UIWaveTips : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1};
  void OnCreate() override { place = RectTransform::Of(*content).At(); }
  void OnRefresh() override {
    const Config::ActorBaseInfo* boss = Tables::TbActorBaseInfo.GetOrDefault(Argument<std::string>(0, ""));
    waveBand->SetActive(!boss);
    for (Node* part : {&*bossBand, &portrait->GetNode(), &advice->GetNode()}) part->SetActive(boss);
    if (boss)
      ShowBoss(*boss);
    else
      ShowWave();
    timer.Cancel();
    CloseLater(boss ? 2.2 : 1.333);
  }

 private:
  void ShowBoss(const Config::ActorBaseInfo& boss) {
    LeaveLampFree(boss.ActorName);
    Animator::PlayOn(&GetNode(), "Boss");
    m_tmpWavetips->SetText(Localization::GetString(boss.ActorShowName));
    advice->SetText(Localization::GetString(boss.ActorShowDesc));
    Util::Res::LoadSprite(*portrait, "Indicator_" + boss.ActorName);
  }
  // Moves below the hero while the lamp stands where the layout has the band: an elite comes when it is in danger. For
  // a boss the battle stands still, and the view leads to it.
  void LeaveLampFree(const std::string& enemy) {
    constexpr float BelowHero = 270;  // from the screen's middle
    const Config::EnemyExpWeight* row = Tables::TbEnemyExpWeight.GetOrDefault(enemy);
    const RectTransform& band = RectTransform::Of(*bossBand);
    const float middle = Camera::Screen.y / 2 + place.y + band.At().y, half = band.SizeDelta().y / 2;
    const bool isTaken = !(row && row->IsBoss) && IsLampBetween(middle - half, middle + half);
    RectTransform::Of(*content).SetAt({0, isTaken ? BelowHero : place.y});
  }
  void ShowWave() {
    RectTransform::Of(*content).SetAt(place);
    Animator::PlayOn(&GetNode(), "Show");
    const int wave = Argument(0, -1);
    const bool isOver = Argument(1, BattleStatusType::InBattle) == BattleStatusType::Prepare;
    const char* key = wave < 0 ? KeyOfEnd() : isOver ? "UIWaveTips:Wavesend" : "UIWaveTips:Wavestart";
    m_tmpWavetips->SetText(FormatText(Localization::GetString(key), wave));
  }
  Task<> CloseLater(double seconds) {  // as long as the animation
    co_await CancelWith(&timer);
    co_await DelayReal(seconds);
    Close();
  }
  Cancellation timer;  // of the last text
  Bound<Node> content{this, "Animation"};
  Vec2 place;  // of the content, as the layout has it
  Bound<Label> m_tmpWavetips{this, "Animation/text/m_tmpWavetips"};
  Bound<Node> waveBand{this, "Animation/band/wave"};
  Bound<Node> bossBand{this, "Animation/band/boss"};
  Bound<Image> portrait{this, "Animation/text/portrait"};
  Bound<Label> advice{this, "Animation/text/advice"};
};
REGISTER(Window, UIWaveTips);
}  // namespace
