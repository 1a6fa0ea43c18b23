#include "ui/Pointer.h"

#include <fmt/format.h>

#include <array>
#include <optional>
#include <ranges>
#include <vector>

#include "base/Log.h"
#include "base/Time.h"
#include "ui/Button.h"
#include "ui/Canvas.h"

namespace {
constexpr int KeyFinger = Pointer::Mouse + 1, ScriptFinger = KeyFinger + 1;

struct Finger {
  bool isDown = false, isDragging = false;
  Touch touch;
  Ref<Node> press, drag;  // receiving nodes
};
std::array<Finger, ScriptFinger + 1> fingers;
int64_t pressFrame = -1;
Vec2 position;

// The last tap. Another control may appear below a finger that taps twice: the second tap was not meant for it, and
// could close a window. Players also tap on fast, through rows of announcements or gifts, so the pause is short. Only
// costly buttons wait until the player must have seen them. Keys press buttons at any place, but players choose the
// key: only costly buttons ignore a key, and only when the last tap was one too.
struct {
  Ref<Node> node;
  Vec2 at;
  bool isKey = false;
  double time = -1;  // in Time.real
} lastTap;
bool IsSecondTap(int finger, const Node* node, Vec2 at) {
  constexpr double Pause = 0.3, UntilSeen = 1;  // seconds
  constexpr float Reach = 80;                   // units
  if (finger == ScriptFinger) return false;
  const auto* button = node ? node->Get<Button>() : nullptr;
  const bool isCostly = button && button->costly, isKey = finger == KeyFinger;
  const double pause = isCostly ? UntilSeen : isKey ? 0 : Pause;
  return Time.real - lastTap.time < pause && (isKey ? lastTap.isKey : (at - lastTap.at).Length() < Reach) &&
         lastTap.node.Get() != node;
}

Finger* FindFinger(int finger) {
  return finger >= 0 && finger < static_cast<int>(fingers.size()) ? &fingers[static_cast<size_t>(finger)] : nullptr;
}

// Notifies all parts of the node; any of them may change or destroy it.
template <class F>
void Notify(const Ref<Node>& node, const F& event) {
  for (size_t i = 0; node; i++) {
    auto& parts = RectTransform::Of(*node).Parts();
    if (i >= parts.size()) return;
    CanvasPart& part = *parts[i];
    if (part.IsEnabled()) Guarded(node->name, [&] { event(part); });
  }
}

// The nearest node from here upwards with a part that wants it.
template <class F>
Node* NearestWhich(Node* node, const F& wants) {
  for (; node; node = node->Parent())
    for (CanvasPart* part : RectTransform::Of(*node).Parts())
      if (part->IsEnabled() && wants(*part)) return node;
  return nullptr;
}

std::vector<Node*> under;  // kept, so that touches allocate nothing
Node* TopAt(Vec2 at) {
  Canvas::FindUnder(at, under);
  return under.empty() ? nullptr : under.front();
}
Node* TapTaker(Node* from, Vec2 at) {
  return NearestWhich(from, [at](CanvasPart& part) { return part.TakesTaps(at); });
}

void Release(Finger& f) {
  Ref<Node> pressed = f.press;
  f.press = nullptr;
  Notify(pressed, [&](CanvasPart& part) { part.Released(f.touch); });
}

// A node that takes press and drag (slider, joystick) follows at once and stays pressed until the finger lifts.
bool IsSteered(const Finger& f) { return f.drag && f.press == f.drag; }

void BeginDrag(Finger& f) {
  f.isDragging = true;
  if (!IsSteered(f)) Release(f);
  Notify(f.drag, [&](CanvasPart& part) { part.DragBegan(f.touch); });
}
}  // namespace

void Pointer::Down(int finger, Vec2 at) {
  Finger* f = FindFinger(finger);
  if (!f) return;
  Cancel(finger);
  if (finger == 0 || finger >= Mouse) pressFrame = Time.frame + 1;
  position = at;
  *f = {true, false, {finger, at, at, {}}, {}, {}};
  Node* top = TopAt(at);
  f->press = TapTaker(top, at);
  f->drag = NearestWhich(top, [](CanvasPart& part) { return part.TakesDrags(); });
  if (!IsSteered(*f) && IsSecondTap(finger, f->press.Get(), at)) f->press = nullptr;
  Notify(f->press, [&](CanvasPart& part) { part.Pressed(f->touch); });
  if (f->drag != f->press) Notify(f->drag, [&](CanvasPart& part) { part.Pressed(f->touch); });
}

void Pointer::Move(int finger, Vec2 at) {
  Finger* f = FindFinger(finger);
  if (!f || !f->isDown) return;
  position = at;
  f->touch.step = at - f->touch.at;
  f->touch.at = at;
  float threshold = IsSteered(*f) ? 0 : DragThreshold;
  if (!f->isDragging && f->drag && (at - f->touch.start).Length() > threshold) BeginDrag(*f);
  if (f->isDragging)
    Notify(f->drag, [&](CanvasPart& part) { part.Dragged(f->touch); });
  else if (f->press && !RectTransform::Of(*f->press).ScreenRect().Grown(DragThreshold).Contains(at))
    Release(*f);
}

void Pointer::Up(int finger, Vec2 at) {
  Finger* f = FindFinger(finger);
  if (!f || !f->isDown) return;
  if (at != f->touch.at) Move(finger, at);
  if (f->isDragging) return Cancel(finger);
  f->isDown = false;
  Ref<Node> pressed = f->press;
  Release(*f);
  if (!pressed || TapTaker(TopAt(at), at) != pressed.Get()) return;
  lastTap = {pressed, at, finger == KeyFinger, Time.real};
  Notify(pressed, [&](CanvasPart& part) { part.Clicked(f->touch); });
}

void Pointer::Cancel(int finger) {
  Finger* f = FindFinger(finger);
  if (!f || !f->isDown) return;
  f->isDown = false;
  if (f->isDragging) Notify(f->drag, [&](CanvasPart& part) { part.DragEnded(f->touch); });
  Release(*f);
}

void Pointer::GiveTo(const Node& node) {
  const auto isGone = [](const Ref<Node>& taker) { return !taker || !taker->IsActiveInTree(); };
  for (const Finger& f : fingers) {
    const Touch touch = f.touch;
    if (!f.isDown || !isGone(f.press) || !isGone(f.drag)) continue;
    if (TapTaker(TopAt(touch.start), touch.start) != &node) continue;
    Down(touch.finger, touch.start);
    Move(touch.finger, touch.at);
  }
}

void Pointer::CancelAll() {
  for (int finger = 0; finger <= ScriptFinger; finger++) Cancel(finger);
}

bool Pointer::IsPressedNow() { return pressFrame == Time.frame; }
Vec2 Pointer::Position() { return position; }

void Pointer::Reset() {
  fingers = {};
  pressFrame = -1;
  position = {};
  lastTap = {};
}

namespace {
// Where a finger reaches the node; none, and `reason` says why.
std::optional<Vec2> ReachablePoint(Node& node, std::string* reason) {
  const Rect whole = RectTransform::Of(node).ScreenRect();
  const Rect onScreen = whole.Intersection({0, 0, Canvas::Size().x, Canvas::Size().y});
  const Node *cover = nullptr, *part = nullptr;
  for (const Rect& rect : {whole, onScreen})
    for (Vec2 share : {Vec2{0.5f, 0.5f}, Vec2{0.2f, 0.2f}, Vec2{0.8f, 0.2f}, Vec2{0.2f, 0.8f}, Vec2{0.8f, 0.8f}}) {
      Vec2 at = Vec2{rect.x, rect.y} + Vec2{rect.w, rect.h} * share;
      Node* top = TopAt(at);
      Node* taker = TapTaker(top, at);
      if (taker && node.IsAtOrBelow(*taker)) return at;
      if (top) cover = top;
      if (taker && taker->IsAtOrBelow(node)) part = taker;
    }
  if (reason && part)
    *reason = "is no button itself; tap " + part->Path();
  else if (reason && cover && cover->IsAtOrBelow(node))
    *reason = "is no button";
  else if (reason)
    *reason = cover ? "is covered by " + cover->Path() : "is outside the screen or its list";
  return std::nullopt;
}
}  // namespace

bool Pointer::CanTap(Node& node) { return node.IsActiveInTree() && ReachablePoint(node, nullptr); }

std::string Pointer::Tap(Node& node) {
  if (!node.IsActiveInTree()) return node.Path() + " is not shown";
  std::string reason;
  const std::optional<Vec2> at = ReachablePoint(node, &reason);
  if (!at) return fmt::format("{} {}", node.Path(), reason);
  if (onTap) onTap(node);
  Down(ScriptFinger, *at);
  Up(ScriptFinger, *at);
  return "";
}

void Pointer::TapButtonOf(std::string_view key) {
  constexpr double UntilSeen = 0.25;  // seconds
  using enum CanvasLayer;
  for (const CanvasLayer layer : {System, Tips, Top, UI, Bottom}) {
    const std::vector<Button*> buttons = Canvas::LayerNode(layer).GetAllInChildren<Button>(false);
    for (Button* button : buttons | std::views::reverse) {
      if (!button->HasKey(key)) continue;
      const std::optional<Vec2> at = ReachablePoint(button->GetNode(), nullptr);
      if (!at) continue;
      if (button->Age() < UntilSeen) return;  // the press was meant for what was there before
      Down(KeyFinger, *at);
      return Up(KeyFinger, *at);
    }
  }
}
