#pragma once
// The map in the corner of a battle: a camera above the stage looks at the ground on which one can walk.
// content/objects/Minimap.tree puts the parts together.
#include "base/Hook.h"
#include "base/Task.h"
#include "engine/Node.h"
#include "engine/visual/Camera.h"
#include "engine/visual/Ground.h"

namespace Config {
struct WaveBean;
}

// The wave that is being fought; null while no battle runs, or when it is decided. The battle gives it.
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

// Lets the camera beside it draw only so often: a map need not be smooth.
class MinimapFrameController : public Component {
 public:
  int targetFPS = 15;  // a second of game time
  RECORD(MinimapFrameController, targetFPS)
  void Started() override { Update(); }
  void Update() override;
};
