#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/Greenery.h"
#include "engine/visual/Ground.h"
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

TEST_F(EffectsTest, ClumpsOfFlowersStandApartAndBesideTheRoad) {
  Node* road = World::Create("road");
  road->Add<Road>()->points = {{-20, 0}, {20, 0}};
  Node* meadow = World::Create("meadow");
  auto* greenery = meadow->Add<Greenery>();
  greenery->figures = {"flower"};
  greenery->count = 90;
  greenery->radius = 14;
  greenery->clumps = 3;
  greenery->spread = 1.5f;
  Run(0.04);
  std::vector<Vec3> clumps;  // a flower of each
  for (const auto& flower : meadow->Children()) {
    const Vec3 at = flower->WorldPosition();
    EXPECT_FALSE(road->Get<Road>()->Covers(at, 0));
    if (std::ranges::none_of(clumps, [&](Vec3 c) { return Distance(c, at) <= 2 * greenery->spread; }))
      clumps.push_back(at);
  }
  EXPECT_GT(meadow->Children().size(), 30u);
  EXPECT_LE(clumps.size(), 3u);
}
