#include "game/battle/actors/BossEntrance.h"

#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/visual/VirtualCamera.h"
#include "game/battle/actors/ShowsFace.h"
#include "game/battle/entity/EntityImpulseSource.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/entity/SlowMotion.h"

REGISTER(Component, BossEntrance);

namespace {
// The figure moves on while the battle stands still, and looks at the player. Another boss may use it later.
struct Posing {
  Ref<Node> figure;
  explicit Posing(Ref<Node> figure) : figure(std::move(figure)) { Set(true); }
  ~Posing() { Set(false); }
  Posing(const Posing&) = delete;

 private:
  void Set(bool isPosing) const {
    if (auto* animator = figure ? figure->Get<Animator>() : nullptr) animator->unscaled = isPosing;
    if (auto* face = figure ? figure->Get<ShowsFace>() : nullptr) face->isPosing = isPosing;
  }
};
}  // namespace

void BossEntrance::Show(EntityTargetable& boss) {
  for (Component* entrance : World::Running<BossEntrance>()) static_cast<BossEntrance*>(entrance)->GlideTo(&boss);
}

Task<> BossEntrance::GlideTo(Ref<EntityTargetable> boss) {
  constexpr double Leap = 0.95, Look = 0.6, WayBack = 0.6;  // seconds of real time; Leap: until it lands
  constexpr int AboveOthers = 30;
  auto* view = GetNode().Get<VirtualCamera>();
  if (!view) co_return;
  const SlowMotion still(0);
  const Posing pose(boss->modelTrans);
  GetNode().SetWorldPosition(boss->FootPos());
  view->Cut();
  view->priority = AboveOthers;
  Animator::PlayOn(boss->modelTrans.Get(), "Entrance");
  co_await DelayReal(Leap);
  if (boss) ShowEffectOnce("fx_once_boss_lands", boss->FootPos(), nullptr);
  if (const EntityImpulseSource* source = EntityImpulseSource::Current.Get()) source->GenerateImpulse({0, 4, 0});
  Audio::PlayInterface("sfx_boss_lands");
  co_await DelayReal(Look);
  view->priority = -1;
  co_await DelayReal(WayBack);
}
