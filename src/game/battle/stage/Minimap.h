#pragma once
// The map in the corner of a battle: a camera above the stage looks at the walkable ground.
// content/objects/Minimap.tree puts the parts together.
#include "base/Hook.h"
#include "base/Task.h"
#include "engine/Node.h"
#include "engine/visual/Ground.h"

namespace Config {
struct WaveBean;
}

// The current wave, or the next one between waves; null without a battle, or when it is decided. Set by BattleControl.
inline Hook<const Config::WaveBean*()> RunningWave;

// Draws the ground of the scene on the map, and again when the animation of a new wave has changed it.
class MinimapNavMeshGenerator : public Component {
 public:
  bool autoHeightRange = true;  // else the two heights below, in metres
  float manualMinHeight = 0, manualMaxHeight = 10;
  RECORD(MinimapNavMeshGenerator, autoHeightRange, manualMinHeight, manualMaxHeight)

  void GenerateNavMeshVisualization();
  void UpdateHeightRange();

  void Created() override;
  void Started() override;

 private:
  Task<> CheckWaveAni();
  GroundMap& Map() { return *GetNode().GetOrAdd<GroundMap>(); }
};

// Limits the frame rate of the camera on its node: a map need not be smooth.
class MinimapFrameController : public Component {
 public:
  int targetFPS = 15;  // a second of game time
  RECORD(MinimapFrameController, targetFPS)
  void Started() override { Update(); }
  void Update() override;
};
