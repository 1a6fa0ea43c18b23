#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/navigation/Walkers.h"
#include "engine/visual/Camera.h"
#include "framework/FrameLoop.h"
#include "game/battle/stage/Minimap.h"
#include "game/common/GameEvents.h"
#include "game/config/Wave.h"

namespace {
Config::WaveBean wave;
bool isBattleRunning;

struct MinimapTest : testing::Test {
  MinimapTest() {
    FrameLoop::Reset();
    wave = {};
    isBattleRunning = true;
    RunningWave = []() -> const Config::WaveBean* { return isBattleRunning ? &wave : nullptr; };
    AddGround({0, 0, 0});
    map = World::Create("map")->Add<MinimapNavMeshGenerator>();
    Run(0.1);
  }
  ~MinimapTest() override {
    RunningWave = []() -> const Config::WaveBean* { return nullptr; };
    FrameLoop::Reset();
  }
  static void AddGround(Vec3 at) {
    Node* node = World::Create("ground");
    node->SetPosition(at);
    node->Add<WalkableGround>();
  }
  static void Run(double seconds) {
    for (int i = 0; i < seconds * 60; i++) {
      FrameLoop::Run(1 / 60.0);
      FrameLoop::End();
    }
  }
  size_t Corners() const { return map->GetNode().Get<GroundMap>()->triangles.vertices.size(); }
  MinimapNavMeshGenerator* map;
};
}  // namespace

TEST_F(MinimapTest, GroundThatAWaveHasMovedAppearsOnTheMap) {
  size_t before = Corners();
  EXPECT_GT(before, 0u);
  AddGround({20, 4, 0});
  BattleWaveEnd.Send();
  Run(5);
  EXPECT_EQ(Corners(), before);  // the next wave brings no animation
  wave.WaveAnimation = "BridgeFalls";
  BattleWaveEnd.Send();
  Run(4);
  EXPECT_EQ(Corners(), before);
  isBattleRunning = false;
  Run(1);
  EXPECT_EQ(Corners(), before);  // decided meanwhile
  isBattleRunning = true;
  BattleWaveEnd.Send();
  Run(4.7);
  EXPECT_GT(Corners(), before);
}

TEST_F(MinimapTest, ColoursRunFromTheLowestToTheHighestGround) {
  auto* painted = map->GetNode().Get<GroundMap>();
  AddGround({20, 4, 0});
  map->GenerateNavMeshVisualization();
  map->UpdateHeightRange();
  EXPECT_EQ(painted->highest - painted->lowest, 4);
  map->autoHeightRange = false;
  map->UpdateHeightRange();
  EXPECT_EQ(painted->lowest, 0);
  EXPECT_EQ(painted->highest, 10);
}

TEST_F(MinimapTest, ItsCameraDrawsFifteenTimesASecond) {
  Node* eye = World::Create("eye");
  auto* camera = eye->Add<Camera>();
  eye->Add<MinimapFrameController>();
  auto count = [&] {
    int drawn = 0;
    for (int i = 0; i < 120; i++) {
      Run(1 / 60.0);
      drawn += camera->IsRunning();
    }
    return drawn;
  };
  EXPECT_NEAR(count(), 30, 1);
  Time.paused = true;
  EXPECT_EQ(count(), 0);
}
