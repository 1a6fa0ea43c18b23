#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/Paint.h"
#include "engine/visual/SaturationController.h"
#include "engine/visual/Turning.h"
#include "framework/FrameLoop.h"

namespace {
struct EffectsTest : testing::Test {
  ~EffectsTest() override { FrameLoop::Reset(); }
  static void Run(double seconds) {
    for (int i = 0; i < seconds * 50; i++) {
      FrameLoop::Run(0.02);
      FrameLoop::End();
    }
  }
};
}  // namespace

TEST_F(EffectsTest, ColoursFadeAtDeathAndReturnFromTheirCurrentValue) {
  Node* eye = World::Create("eye");
  auto* camera = eye->Add<Camera>();
  auto* colours = eye->Add<SaturationController>();
  Run(0.1);
  colours->TriggerDeathEffect();
  Run(0.4);
  float fading = camera->saturation;
  EXPECT_LT(fading, 0.7f);
  EXPECT_GT(fading, 0.1f);
  colours->TriggerRespawnEffect();
  Run(0.02);
  EXPECT_GT(camera->saturation, fading);
  Run(0.5);
  EXPECT_EQ(camera->saturation, 1);
  colours->TriggerDeathEffect();
  Run(1.1);
  EXPECT_NEAR(camera->saturation, 0.1f, 1e-4f);
}

// A battle may stay paused for hours, and looks the same afterwards.
TEST_F(EffectsTest, ATrailDoesNotGrowWhileTheGameIsPaused) {
  auto* trail = World::Create("arrow")->Add<Trail>();
  Run(1);
  const size_t points = trail->Points().size();
  EXPECT_GT(points, 5u);
  Time.paused = true;
  Run(10);
  EXPECT_EQ(trail->Points().size(), points);
}

TEST_F(EffectsTest, ALockedRotationIgnoresItsRotatingParent) {
  Node* wheel = World::Create("wheel");
  auto* spin = wheel->Add<AutoRotate>();
  spin->rotationSpeed = 90;
  Node* loose = World::Create("loose", wheel);
  Node* held = World::Create("held", wheel);
  held->Add<TransformLock>()->LockRotation = true;  // after its creation: unturned
  Run(1);
  EXPECT_NEAR(AngleBetween(loose->WorldRotation(), Quat::FromEuler({0, 90, 0})), 0, 0.1f);
  EXPECT_NEAR(AngleBetween(held->WorldRotation(), Quat()), 0, 0.1f);
}
