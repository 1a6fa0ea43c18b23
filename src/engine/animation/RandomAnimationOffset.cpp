// On a looping state of an animation set: every figure begins it somewhere else, so that a crowd does not move as one.
#include "base/Random.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Clip.h"

namespace {
class RandomAnimationOffset : public StateBehavior {
 public:
  void StateEntered(Animator& animator) const override { animator.SetFloat("CycleOffset", Util::Looks.Float()); }
};
REGISTER(Component, RandomAnimationOffset);
}  // namespace
