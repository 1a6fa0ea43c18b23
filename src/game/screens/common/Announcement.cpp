#include "game/screens/common/Announcement.h"

#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "game/battle/stage/BattleControl.h"

REGISTER(Component, Announcement);

namespace {
// Whether the lamp, with its health and its plinth, is seen at the height of this part of the screen. Between waves it
// is safe, and the lower edge belongs to the build slots.
bool IsLampBeside(const Rect& room) {
  const BattleControl* battle = BattleControl::Instance.Get();
  const EntityTargetable* lamp = battle ? battle->baseCamp.Get() : nullptr;
  const Camera* camera = Camera::Main();
  if (!lamp || !camera || battle->BattleStatusType != BattleStatusType::InBattle) return false;
  constexpr Vec3 Top{0, 5.5f, 0}, Foot{0, -1.5f, 0};  // metres
  const Vec3 place = lamp->GetNode().WorldPosition();
  return camera->ToScreen(place + Top).y < room.Bottom() && camera->ToScreen(place + Foot).y > room.y;
}
// Where it lies on the screen without the scale of its animation.
Rect RoomOf(RectTransform& rect) {
  RectTransform* outer = rect.Parent();
  return outer ? rect.PlaceIn(RoomOf(*outer)) : Rect{0, 0, Camera::Screen.x, Camera::Screen.y};
}
}  // namespace

const Announcement* Announcement::FindCovered(const Rect& room) const {
  for (const Component* c : World::Running<Announcement>()) {
    const auto* other = static_cast<const Announcement*>(c);
    if (other != this && RoomOf(other->GetRect()).Intersection(room).h > 0) return other;
  }
  return nullptr;
}

void Announcement::FindRoom() {
  constexpr float Margin = 40, Gap = 12;
  GetRect().SetAt(place);
  Rect room = RoomOf(GetRect());
  if (!IsLampBeside(room) && !FindCovered(room)) return;
  const float top = room.y;
  room.y = Camera::Screen.y - Margin - room.h;
  while (const Announcement* other = FindCovered(room)) room.y = RoomOf(other->GetRect()).y - Gap - room.h;
  GetRect().SetAt(place + Vec2{0, room.y - top});
}
