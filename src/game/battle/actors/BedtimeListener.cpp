// For a boss that only wants a bedtime story: each hit by a weapon of `stories` (Story Lamp, card) reads it a page, and
// after `pages` of them it is stunned for a while. Then the count begins anew.
#include <algorithm>

#include "base/Contains.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "ui/WorldText.h"

namespace {
class BedtimeListener : public Component {
 public:
  std::vector<std::string> stories;  // weapons whose hits count as pages
  int pages = 24;                    // of a whole story
  float sleep = 5;                   // seconds
  Ref<WorldText> yawn;               // grows with the story
  RECORD(BedtimeListener, stories, pages, sleep, yawn)

  void Created() override {
    actor = GetNode().Get<EntityTargetable>();
    OnHurtEvent.Add(this, [this](DamageInfo* const& hit) {
      if (hit->Targetter == actor && IsRunning() && !isAsleep && IsStory(*hit)) Hear();
    });
  }
  void Enabled() override { Wake(); }

 private:
  bool IsStory(const DamageInfo& hit) const {
    return hit.attackWeapon && Contains(stories, hit.attackWeapon->AssetName());
  }
  void Hear() {
    heard++;
    constexpr std::string_view Yawns[] = {"", "z", "z z", "z z z"};
    if (yawn) yawn->text = Yawns[static_cast<size_t>(std::min(3, 4 * heard / pages))];
    if (heard >= pages) Sleep();
  }
  Task<> Sleep() {
    isAsleep = true;
    if (yawn) {
      yawn->text = "Z z z";
      yawn->scale = 1.5f;
    }
    if (BattleEntityWeaponBase* weapon = actor->AttachedWeapon.Get()) {
      weapon->CancelAttack();
      weapon->nextFireTime = Time.game + sleep;
    }
    const Ref<EntityActorStateInfo> state = actor->stateInfo;  // of this life: the next one begins awake
    if (state) state->AddControlType(ControlType::Stun);
    if (actor->modelTrans) Animator::PlayOn(actor->modelTrans.Get(), "Asleep");
    co_await Delay(sleep);
    if (!state || state != actor->stateInfo) co_return;
    state->RemoveControlType(ControlType::Stun);
    Wake();
  }
  void Wake() {
    isAsleep = false;
    heard = 0;
    if (yawn) {
      yawn->text = "";
      yawn->scale = 1;
    }
  }

  Ref<EntityTargetable> actor;
  int heard = 0;
  bool isAsleep = false;
};
REGISTER(Component, BedtimeListener);
}  // namespace
