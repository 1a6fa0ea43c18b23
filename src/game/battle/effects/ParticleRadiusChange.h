#pragma once
// Fits the particle system beside it to the size that its effect is shown with, so that a wide pool of fire has more
// flames in place of giant ones. Each layer of an effect may have one; without it a looping effect stays as modelled.
#include "engine/visual/ParticleSystem.h"

class ParticleRadiusChange : public Component {
 public:
  bool ChangeByScale = false;      // scales the node with its children; the number of particles stays
  bool changeParticleSize = true;  // particles grow too
  float testSize = 1;              // for TestRadius
  RECORD(ParticleRadiusChange, ChangeByScale, changeParticleSize, testSize)

  void ChangeSize(float size);                 // a diameter in metres; the last one counts
  void TestRadius() { ChangeSize(testSize); }  // to try sizes on an effect that is being made

  void Created() override;

 private:
  Ref<ParticleSystem> pa;
  float saveRateOverTime = 0;  // as modelled
  Range saveStartSize;
};
