#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Colliders.h"
#include "framework/FrameLoop.h"
#include "tests/Folders.h"

namespace {
struct Wound : Component {
  int hits = 0;
  void TriggerEntered(Collider&) override { hits++; }
};
}  // namespace

// The content check finds missing sets, but not missing states.
TEST(MotionsTest, EveryStateThatContentLeadsToExists) {
  Content::Open(ContentFolder);
  for (const std::string& name : Content::TreeNames()) {
    const Node* root = Content::Find(name);
    if (!root) continue;
    for (auto* animator : root->GetAllInChildren<Animator>())
      EXPECT_TRUE(AnimationSet::Get(animator->clips)) << name << ": " << animator->clips;
    bool isSet = root->GetInChildren<Clip>() || root->GetInChildren<Transition>();
    auto set = isSet ? AnimationSet::Get(name) : nullptr;
    for (auto* clip : root->GetAllInChildren<Clip>())
      EXPECT_TRUE(clip->next.empty() || set->Find(clip->next) >= 0) << name << ": " << clip->next;
    for (auto* transition : root->GetAllInChildren<Transition>())
      EXPECT_GE(set->Find(transition->to), 0) << name << ": " << transition->to;
  }
}

TEST(MotionsTest, ASwingHitsATargetInsideItOnce) {
  Content::Open(ContentFolder);
  for (double frame : {0.005, 0.02, 0.1}) {
    Node* sword = Content::Spawn("Weapon_Broadsword");
    auto* wound = sword->Add<Wound>();
    auto* animator = sword->Get<Animator>();
    Node* pillow = World::Create("pillow");
    pillow->layer = static_cast<int>(Layer::targetable);
    pillow->Add<SphereCollider>();
    for (int swings = 1; swings <= 2; swings++) {
      animator->Play("Swing");
      for (double time = 0; time < 0.6; time += frame) FrameLoop::Run(frame), FrameLoop::End();
      EXPECT_EQ(wound->hits, swings) << "frames of " << frame;
    }
    FrameLoop::Reset();
  }
}
