#include "game/console/Thumb.h"

#include <algorithm>
#include <utility>

#include "ui/Pointer.h"

static constexpr Vec2 Stick{300, 800};  // its middle, where it appears under the thumb

void Thumb::Push(Vec3 way) {
  constexpr float Far = 200;  // units from the middle: at full speed
  if (!std::exchange(isDown, true)) Pointer::Down(0, Stick);
  Pointer::Move(0, Stick + Vec2{way.x, -way.z} * (Far / std::max(way.Length(), 0.01f)));
}

void Thumb::Release() {
  if (std::exchange(isDown, false)) Pointer::Up(0, Stick);
}
