#include "ui/Wheel.h"

#include <algorithm>

#include "ui/Canvas.h"
#include "ui/ScrollView.h"

void TurnWheel(Vec2 at, Vec2 notches) {
  constexpr float Step = 120;  // units
  std::vector<Node*> under;
  Canvas::FindUnder(at, under);
  for (Node* node = under.empty() ? nullptr : under.front(); node; node = node->Parent()) {
    auto* view = node->Get<ScrollView>();
    if (!view || !view->IsEnabled() || view->Room() == Vec2{}) continue;
    const Vec2 room = view->Room(), way = view->vertical ? Vec2{notches.x, -notches.y} : Vec2{-notches.y, 0};
    const Vec2 offset = view->Offset() + way * Step;
    view->Stop();
    return view->SetOffset({std::clamp(offset.x, 0.f, room.x), std::clamp(offset.y, 0.f, room.y)});
  }
}
