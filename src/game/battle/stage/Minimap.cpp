#include "game/battle/stage/Minimap.h"

#include <algorithm>
#include <cmath>

#include "base/Time.h"
#include "engine/navigation/Walkers.h"
#include "engine/visual/Camera.h"
#include "game/common/GameEvents.h"
#include "game/config/Wave.h"

REGISTER(Component, MinimapNavMeshGenerator);
REGISTER(Component, MinimapFrameController);

void MinimapNavMeshGenerator::Created() {
  GetNode().layer = static_cast<int>(Layer::minimap);
  BattleWaveEnd.Add(this, [this] { CheckWaveAni(); });
}

void MinimapNavMeshGenerator::Started() {
  GenerateNavMeshVisualization();
  UpdateHeightRange();
}

void MinimapNavMeshGenerator::GenerateNavMeshVisualization() {
  GroundMap& map = Map();
  map.triangles = SceneNavigation::Ground().Triangles();
  map.Changed();
}

void MinimapNavMeshGenerator::UpdateHeightRange() {
  GroundMap& map = Map();
  map.lowest = manualMinHeight;
  map.highest = manualMaxHeight;
  if (autoHeightRange && !map.triangles.vertices.empty()) {
    auto [lowest, highest] = std::ranges::minmax_element(map.triangles.vertices, {}, &Vec3::y);
    map.lowest = lowest->y;
    map.highest = highest->y;
  }
  map.Changed();
}

// The next wave may come with an animation of the stage, which moves ground.
Task<> MinimapNavMeshGenerator::CheckWaveAni() {
  constexpr double UntilWave = 3, UntilMoved = 1.5;  // seconds
  co_await Delay(UntilWave);
  if (const Config::WaveBean* wave = RunningWave(); !wave || wave->WaveAnimation.empty()) co_return;
  co_await Delay(UntilMoved);
  if (RunningWave()) GenerateNavMeshVisualization();
}

// Draws in the first frame of each interval; never while the game is paused.
void MinimapFrameController::Update() {
  bool isDue = Time.delta > std::fmod(Time.game, 1. / targetFPS);
  if (auto* camera = GetNode().Get<Camera>()) camera->SetEnabled(isDue);
}
