// Announces that a wave begins or is over, how the battle has ended, and a boss. Arguments: the wave, or -1 for the end
// of the battle, and whether it begins (InBattle) or is over (Prepare); or the boss's name in TbActorBaseInfo. Card
// windows cover it, and it does not wait for them.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/Res.h"
#include "game/config/Actor.h"
#include "game/screens/common/Announcement.h"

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
  void OnRefresh() override {
    const Config::ActorBaseInfo* boss = Tables::TbActorBaseInfo.GetOrDefault(Argument<std::string>(0).value_or(""));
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
    const Config::EnemyExpWeight* row = Tables::TbEnemyExpWeight.GetOrDefault(boss.ActorName);
    if (row && row->IsBoss)
      band->FindRoomLow();  // the view leads to the boss, who fills the middle
    else
      band->FindRoom();
    m_tmpWavetips->GetRect().SetAt({advice->GetRect().At().x, 0});
    Animator::PlayOn(&GetNode(), "Boss");
    m_tmpWavetips->SetText(Localization::GetString(boss.ActorShowName));
    advice->SetText(Localization::GetString(boss.ActorShowDesc));
    Util::Res::LoadSprite(*portrait, "Indicator_" + boss.ActorName);
  }
  void ShowWave() {
    band->TakePlace();
    m_tmpWavetips->GetRect().SetAt({});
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
  Bound<Announcement> band{this, "Animation"};
  Bound<Label> m_tmpWavetips{this, "Animation/text/m_tmpWavetips"};
  Bound<Node> waveBand{this, "Animation/band/wave"};
  Bound<Node> bossBand{this, "Animation/band/boss"};
  Bound<Image> portrait{this, "Animation/text/portrait"};
  Bound<Label> advice{this, "Animation/text/advice"};
};
REGISTER(Window, UIWaveTips);
}  // namespace
