#include "ui/ScrollView.h"

#include "base/Time.h"
#include "ui/DrawList.h"
#include "ui/Slider.h"

REGISTER(Component, ScrollView);

namespace {
constexpr float Stretch = 0.5f;        // of the finger's way, once the content is past its end
constexpr float SpringTime = 0.1f;     // seconds, about, to come back from there
constexpr float KeptPerSecond = 0.1f;  // share of the speed that is left after a second of gliding
constexpr float Slowest = 20;          // units a second; slower content stands still
constexpr double BarTime = 0.8;        // seconds that the bar stays after the last move

float Beyond(float offset, float room) { return offset < 0 ? offset : std::max(offset - room, 0.f); }
}  // namespace

RectTransform& ScrollView::View() const { return viewport ? *viewport : GetRect(); }
Vec2 ScrollView::ViewSize() { return View().Size(); }

Vec2 ScrollView::Room() {
  if (!content) return {};
  Vec2 room = content->Size() - ViewSize();
  return {horizontal ? std::max(room.x, 0.f) : 0, vertical ? std::max(room.y, 0.f) : 0};
}

Vec2 ScrollView::Offset() {
  if (!content) return {};
  Rect view = View().LocalRect(), inner = content->LocalRect();
  Vec3 at = content->GetNode().Position();
  return {view.x - inner.x - at.x, view.y - inner.y - at.y};
}

void ScrollView::SetOffset(Vec2 offset) {
  Vec2 change = Offset() - offset;
  if (!content || change == Vec2{}) return;
  content->SetAt(content->At() + change);
  lastMoved = Time.real;
  if (bar) ShowBar();
}

Vec2 ScrollView::NormalizedPosition() {
  Vec2 offset = Offset(), room = Room();
  return {room.x ? offset.x / room.x : 0, room.y ? 1 - offset.y / room.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 p) {
  Stop();
  SetOffset(Vec2{p.x, 1 - p.y} * Room());
}

void ScrollView::ShowBar() {
  Vec2 room = Room(), size = ViewSize(), p = NormalizedPosition();
  if (bar->vertical)
    bar->SetPlace(1 - p.y, size.y / std::max(size.y + room.y, 1.f));
  else
    bar->SetPlace(p.x, size.x / std::max(size.x + room.x, 1.f));
}

void ScrollView::DragBegan(const Touch&) {
  isDragged = true;
  velocity = dragged = {};
}

void ScrollView::Dragged(const Touch& touch) {
  Vec2 step = touch.step, offset = Offset(), room = Room();
  if (Beyond(offset.x, room.x)) step.x *= Stretch;
  if (Beyond(offset.y, room.y)) step.y *= Stretch;
  if (!horizontal) step.x = 0;
  if (!vertical) step.y = 0;
  dragged += step;
  SetOffset(offset - step);
}

void ScrollView::DragEnded(const Touch&) { isDragged = false; }

// Real time: some windows stop the game.
void ScrollView::Update() {
  float dt = std::min(Time.realDelta, Time.LongestDelta);
  if (bar) {
    bool isSeen = Time.real - lastMoved < BarTime;
    if (isSeen && !bar->GetNode().IsActive()) bar->GetNode().SetSiblingIndex(SIZE_MAX);  // above the content
    bar->GetNode().SetActive(isSeen);
  }
  if (dt <= 0 || !content) return;
  if (isDragged) {
    velocity = Lerp(velocity, dragged * (-1 / dt), std::min(1.f, 15 * dt));
    dragged = {};
    return;
  }
  Vec2 offset = Offset(), room = Room();
  Vec2 next{Glide(offset.x, room.x, velocity.x, dt), Glide(offset.y, room.y, velocity.y, dt)};
  if (next != offset) SetOffset(next);
}

// Where the content goes on it fades towards the edge, so that a text does not seem to end in the middle of a line.
void ScrollView::Shape(struct View&, struct View& inside) {
  if (!vertical) return;
  const float above = Offset().y, below = Room().y - above;
  const Rect seen = View().ScreenRect();
  inside.fade = {seen.y - std::max(DrawItem::FadeLength - above, 0.f),
                 seen.Bottom() + std::max(DrawItem::FadeLength - below, 0.f)};
}

float ScrollView::Glide(float offset, float room, float& speed, float dt) {
  if (float beyond = Beyond(offset, room)) {
    float goal = offset - beyond, next = SmoothDamp(offset, goal, speed, SpringTime, 1e6f, dt);
    return std::fabs(next - goal) < 0.5f ? (speed = 0, goal) : next;
  }
  speed *= std::pow(KeptPerSecond, dt);
  if (std::fabs(speed) < Slowest) speed = 0;
  return offset + speed * dt;
}
