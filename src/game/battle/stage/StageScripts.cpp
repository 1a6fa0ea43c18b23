// Components of stage scenes: zones that throw the hero back, animations between waves, the camera of a wave.
#include "engine/animation/Animator.h"
#include "engine/visual/VirtualCamera.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/DeadZoneTrigger.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"

REGISTER(Component, DeadZoneTrigger);

void DeadZoneTrigger::TriggerEntered(Collider& other) {
  if (!BattleControl::IsHero(other) || !Util::GameUtil::CanClick("DeadZoneTrigger", 0.1f)) return;
  const BattleControl& battle = *BattleControl::Instance;
  const Vec3 to = jumpToTrans ? jumpToTrans->WorldPosition() : battle.CampBasePos;
  if (auto* hero = dynamic_cast<IHero*>(battle.playerHero.Get()))
    hero->ForceMove(to, {triggerParticle, isJump, enableEmoji, speed});
}

namespace {
// Plays the scene's animation for the next wave (a gate opens, a bridge falls) as its start button appears.
class StageWaveAniControl : public Component {
 public:
  void Started() override {
    ::BattleWaveEnd.Add<&StageWaveAniControl::OnWaveEnd>(this);
    CheckWaveAni();
  }

 private:
  void OnWaveEnd() { CheckWaveAni(); }
  Task<> CheckWaveAni() {
    co_await Delay(3);
    if (!BattleControl::Instance || BattleControl::Instance->IsBattleFinish()) co_return;
    const BattleRunData& run = Run();
    const Config::WaveBean* wave = run.GetWaveInfo(run.CurrentWave);
    if (wave && !wave->WaveAnimation.empty()) Animator::PlayOn(&GetNode(), wave->WaveAnimation);
  }
};
REGISTER(Component, StageWaveAniControl);

// Takes over the view from the hero's camera while a wave runs, and keeps it after the last one.
class BattleCamera : public Component {
 public:
  void Started() override {
    SetPriority(0);
    ::BattleWaveStart.Add(this, [this] { SetPriority(20); });
    ::BattleWaveEnd.Add(this, [this] { SetPriority(0); });
  }

 private:
  void SetPriority(int priority) {
    if (auto* camera = GetNode().Get<VirtualCamera>()) camera->priority = priority;
  }
};
REGISTER(Component, BattleCamera);
}  // namespace
