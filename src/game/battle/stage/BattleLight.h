#pragma once
// The light of a battle. It fades a little with every wave until the lamps come on, and goes out with the Camp Lamp.
// Medium is played at dusk, Hard at night.
#include "engine/animation/Tween.h"
#include "engine/visual/Daylight.h"

class BattleLight : public Component {
 public:
  Ref<Node> night;  // has the Daylight that is left without the lamp; inactive
  RECORD(BattleLight, night)

  void Started() override;
  static void GoOut(Vec3 lamp);  // of the running battle, from there on

 private:
  void FadeWithWave();
  void LightLamps();
  void FallDark(Vec3 lamp);
  Task<> PutOut(Ref<Node> light, float seconds);
  Ref<Daylight> light;
  Vec3 sun, sky, bounce;  // before the first wave
};
