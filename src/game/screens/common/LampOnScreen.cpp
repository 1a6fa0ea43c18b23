#include "game/screens/common/LampOnScreen.h"

#include "engine/visual/Camera.h"
#include "game/battle/stage/BattleControl.h"

bool IsLampBetween(float top, float bottom) {
  const EntityTargetable* lamp = BattleControl::Instance ? BattleControl::Instance->baseCamp.Get() : nullptr;
  const Camera* camera = Camera::Main();
  if (!lamp || !camera) return false;
  constexpr Vec3 Top{0, 5.5f, 0}, Foot{0, -1.5f, 0};  // metres
  const Vec3 place = lamp->GetNode().WorldPosition();
  return camera->ToScreen(place + Top).y < bottom && camera->ToScreen(place + Foot).y > top;
}
