#include "engine/visual/Daylight.h"

#include "engine/World.h"

REGISTER(Component, Daylight);
REGISTER(Component, Lamplight);
REGISTER(Component, LightPool);

void Lamplight::Started() {
  const auto& running = World::Running<Daylight>();
  bool isLit = !running.empty() && static_cast<const Daylight*>(running.front())->areLampsLit;
  GetNode().SetActive(isLit);
}
