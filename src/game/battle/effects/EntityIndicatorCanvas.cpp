// Marks on the screen over the places where the next wave will land: which enemies, and how many. Those of one place
// stand in a row, at the screen's edge when the place is out of sight. None lies under a button, a panel, or another
// row, nor over the hero.
#include <algorithm>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/Node.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "framework/EntityLogic.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/JoystickControl.h"
#include "game/common/Res.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/Label.h"

namespace {
class EntityIndicator : public Component {
 public:
  Ref<Label> textNumber;
  Ref<Image> actorImage;
  Vec2 offset{1, 0};  // from one mark of a place to the next, in layout units
  RECORD(EntityIndicator, textNumber, actorImage, offset)

  Ref<Node> followTrans;  // the place where they will land
};
REGISTER(Component, EntityIndicator);

bool Overlap(const Rect& a, const Rect& b) {
  constexpr float Touching = 0.5f;  // rounding error
  const Rect common = a.Intersection(b);
  return common.w > Touching && common.h > Touching;
}

// The nearest free place in the frame, which touches the edges of obstacles. Without one the row stays where it is.
Rect NearestFree(const Rect& row, const std::vector<Rect>& taken, const Rect& frame) {
  std::vector<float> columns{row.x}, lines{row.y};
  for (const Rect& r : taken) {
    for (const float x : {r.x - row.w, r.Right()})
      if (x >= frame.x && x + row.w <= frame.Right()) columns.push_back(x);
    for (const float y : {r.y - row.h, r.Bottom()})
      if (y >= frame.y && y + row.h <= frame.Bottom()) lines.push_back(y);
  }
  Rect best = row;
  float least = std::numeric_limits<float>::max();
  for (const float x : columns)
    for (const float y : lines) {
      const float way = std::abs(x - row.x) + std::abs(y - row.y);
      const Rect moved{x, y, row.w, row.h};
      if (way >= least || std::ranges::any_of(taken, [&](const Rect& r) { return Overlap(moved, r); })) continue;
      least = way;
      best = moved;
    }
  return best;
}

class EntityIndicatorCanvas : public EntityLogic, public IIndicatorCanvas {
 public:
  float margin = 0;  // units that stay free around what windows show
  float edge = 0;    // and at the screen's edge
  RECORD(EntityIndicatorCanvas, margin, edge)

  void ShowIndicator(Node& target, const std::string& actorName, int count) override {
    Node* node = Content::Spawn("EntityIndicator", &GetNode());
    auto* mark = node ? node->Get<EntityIndicator>() : nullptr;
    if (!mark) return;
    mark->followTrans = &target;
    if (mark->textNumber) mark->textNumber->SetText(std::to_string(count));
    if (mark->actorImage) Util::Res::LoadSprite(*mark->actorImage, "Indicator_" + actorName);
  }
  void HideIndicator() override {
    while (!GetNode().Children().empty()) GetNode().Children().back()->Destroy();
  }

  void OnUpdate(float, float) override {
    if (Visible() == Time.paused) SetVisible(!Time.paused);
  }
  void OnHide(bool isShutdown) override {
    EntityLogic::OnHide(isShutdown);
    HideIndicator();
  }

  // Marks of one place are adjacent: the battle adds them place by place.
  void LateUpdate() override {
    if (GetNode().Children().empty() || !Camera::Main()) return;
    const auto marks = GetNode().GetAllInChildren<EntityIndicator>();
    FindObstacles();
    for (size_t first = 0, next = 0; first < marks.size(); first = next) {
      while (next < marks.size() && marks[next]->followTrans == marks[first]->followTrans) next++;
      if (marks[first]->followTrans) PlaceRow({marks.begin() + first, marks.begin() + next});
    }
  }

 private:
  // Only lasting obstacles: a row would jump away from passing messages, which let touches through, and from the
  // joystick.
  void FindObstacles() {
    taken.clear();
    const Node &windows = Canvas::LayerNode(CanvasLayer::UI), &below = Canvas::LayerNode(CanvasLayer::Bottom);
    for (Component* box : World::Running<Box>()) {
      const Node* parent = &box->GetNode();
      while (parent && parent != &windows && parent != &below) parent = parent->Parent();
      if (!parent || box->GetNode().GetInParents<JoystickControl>()) continue;
      const auto* group = box->GetNode().GetInParents<CanvasGroup>();
      if (!group || group->blocksTouches) taken.push_back(RectTransform::Of(box->GetNode()).ScreenRect().Grown(margin));
    }
    if (const EntityTargetable* hero = BattleHero()) {
      constexpr float Height = 2.3f;  // metres, with the health bar
      const Vec3 place = hero->GetNode().WorldPosition();
      const Vec3 feet = Camera::Main()->ToScreen(place), head = Camera::Main()->ToScreen(place + Vec3{0, Height, 0});
      const float size = feet.y - head.y;
      const float width = hero->IsDead ? 2.2f * size : size;  // with the words that count down to its return
      taken.push_back({head.x - width / 2, head.y, width, size});
    }
  }

  void PlaceRow(const std::vector<EntityIndicator*>& marks) {
    const Vec3 point = Camera::Main()->ToScreen(marks[0]->followTrans->WorldPosition());
    const Vec2 screen = Camera::Screen, half = RectTransform::Of(marks[0]->GetNode()).SizeDelta() / 2;
    const Vec2 at =
        point.z < 0 ? screen - Vec2{point.x, point.y} : Vec2{point.x, point.y};  // mirrored behind the camera
    const Vec2 length = marks[0]->offset * static_cast<float>(marks.size() - 1);
    const bool isLeft = at.x < screen.x / 2;  // the row grows outwards, over the bed: towers stand on the other side
    const Rect frame = Rect{0, 0, screen.x, screen.y}.Grown(-edge);
    Rect row{at.x - half.x - (isLeft ? length.x : 0), at.y - half.y, 2 * half.x + length.x, 2 * half.y + length.y};
    row.x = std::clamp(row.x, frame.x, std::max(frame.x, frame.Right() - row.w));
    row.y = std::clamp(row.y, frame.y, std::max(frame.y, frame.Bottom() - row.h));
    row = NearestFree(row, taken, frame);
    taken.push_back(row);
    for (size_t i = 0; i < marks.size(); i++) {
      const size_t place = isLeft ? marks.size() - 1 - i : i;
      RectTransform::Of(marks[i]->GetNode())
          .PlaceAt(Vec2{row.x, row.y} + half + marks[0]->offset * static_cast<float>(place));
    }
  }

  std::vector<Rect> taken;  // by what windows show, and by rows
};
REGISTER(Component, EntityIndicatorCanvas);
}  // namespace
