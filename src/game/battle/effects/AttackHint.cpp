// A mark that pops up on an attacked actor of the player's side, but not for every hit. Its component is on a
// descendant node of the actor.
#include "base/Time.h"
#include "engine/animation/Tween.h"
#include "game/battle/entity/EntityTargetable.h"

namespace {
class AttackHint : public Component {
 public:
  float showHintInterval = 2;  // seconds of real time
  Ref<Node> hintObj;           // modelled an eighth of its size
  RECORD(AttackHint, showHintInterval, hintObj)

  void Created() override {
    if (auto* actor = GetNode().GetInParents<EntityTargetable>()) actor->OnAttacked.Add<&AttackHint::ShowHint>(this);
  }
  void Enabled() override {
    if (hintObj) hintObj->SetActive(false);
  }

 private:
  void ShowHint() {
    if (!hintObj || Time.real - lastShowHintTime <= showHintInterval) return;
    lastShowHintTime = Time.real;
    hintObj->SetScale({});
    hintObj->SetActive(true);
    Tween::To({*hintObj, "scale"}, 8, 0.5f).SetEase(Ease::Linear).OnDone([this] { hintObj->SetActive(false); });
  }
  double lastShowHintTime = -1e9;
};
REGISTER(Component, AttackHint);
}  // namespace
