#include "game/battle/effects/ParticleRadiusChange.h"

#include "engine/Node.h"

REGISTER(Component, ParticleRadiusChange);

void ParticleRadiusChange::Created() {
  pa = GetNode().Get<ParticleSystem>();
  if (!pa) return;
  saveRateOverTime = pa->rate;
  saveStartSize = pa->size;
}

void ParticleRadiusChange::ChangeSize(float size) {
  if (ChangeByScale) return GetNode().SetScale({size, size, size});
  if (!pa) return;
  if (changeParticleSize) pa->size = {saveStartSize.min * size, saveStartSize.max * size};
  pa->radius = size / 2;
  pa->rate = saveRateOverTime * size;
}
