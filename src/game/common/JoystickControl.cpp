#include "game/common/JoystickControl.h"

#include "base/Preferences.h"
#include "engine/Content.h"
#include "framework/DebugConsole.h"
#include "ui/Canvas.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"

REGISTER(Component, JoystickControl);

namespace {
constexpr float RestBelow = 400;  // layout units under the middle: where the hidden stick waits
constexpr int KeysFinger = 100;   // keys, as one more finger
Ref<JoystickControl> instance;
bool isLoading = false;
}  // namespace

JoystickControl* JoystickControl::Instance() {
  if (!instance && !isLoading) InitJoystick();
  return instance.Get();
}

// Under all windows, so that it gets only the touches that no control takes.
Task<> JoystickControl::InitJoystick() {
  constexpr float UntilNextTry = 1;  // seconds, when there is no such template
  struct Loading {                   // over with the task, even when the game ends meanwhile
    Loading() { isLoading = true; }
    ~Loading() { isLoading = false; }
  } loading;
  co_await NextFrame();
  Node* node = Content::Spawn("JoystickCanvas", &Canvas::LayerNode(CanvasLayer::Bottom));
  if (!node) {
    co_await DelayReal(UntilNextTry);
    co_return;
  }
  node->SetSiblingIndex(0);
  instance = node->Get<JoystickControl>();
}

void JoystickControl::DestroyJoystick() {
  if (instance) instance->GetNode().Destroy();
}

void JoystickControl::Created() {
  initPos = {0, RestBelow};
  ShowJoystick = !Settings.Get("Setting.JoystickHide", false);
  ResetToInit();
}

float& JoystickControl::Opacity() { return GetNode().GetOrAdd<CanvasGroup>()->alpha; }

Vec2 JoystickControl::ToStick(Vec2 screen) const { return GetRect().ToLocal(screen) - GetRect().LocalRect().Center(); }

void JoystickControl::PlaceStick(Vec2 ring, Vec2 knob) {
  ringPos = ring;
  if (joystickBgImage) joystickBgImage->GetRect().SetAt(ring);
  if (joystickImage) joystickImage->GetRect().SetAt(knob);
}

void JoystickControl::ResetToInit() {
  PlaceStick(initPos, initPos);
  mDirection = {};
  mDirectionIn3D = {};
  mValue = 0;
  Opacity() = 0;
  OnTouchUp.Call();
}

void JoystickControl::CancelTouch() {
  if (!IsDrag()) return;
  IsTouching = false;
  IsCancel = true;
  ResetToInit();
}

void JoystickControl::ResetJoystickState() {
  IsTouching = IsCancel = false;
  ResetToInit();
}

void JoystickControl::DisableJoystick() {
  IsDisabled = true;
  CancelTouch();
}

void JoystickControl::Pressed(const Touch& touch) {
  constexpr float Resting = 0.2f;  // at most: the hand that holds the phone, or a thumb that waits
  const bool isTaken = IsDrag() && touch.finger != finger && mValue > Resting;
  if (!CanProcessTouch() || isTaken) return;
  finger = touch.finger;
  IsTouching = true;
  IsCancel = false;
  mDirection = {};
  mValue = 0;
  Opacity() = ShowJoystick && finger != KeysFinger ? 1.f : 0.f;
  startPos = ToStick(touch.at);
  PlaceStick(startPos, startPos);
  OnTouchDown.Call();
}

void JoystickControl::Dragged(const Touch& touch) {
  if (!IsDrag() || touch.finger != finger) return;
  Vec2 place = ToStick(touch.at), ring = startPos;
  float range = static_cast<float>(MovementRange);
  if (IsStickBgMove) {
    Vec2 away = place - ringPos;
    ring = away.Length() > range ? place - away * (range / away.Length()) : ringPos;
  }
  Vec2 offset = place - ring;
  float length = offset.Length();
  if (length > range) offset = offset * (range / length);
  PlaceStick(ring, ring + offset);
  length = offset.Length();
  mValue = Clamp01(length / range);
  Vec2 unit = length > 0.00001f ? offset / length : Vec2{};
  mDirection = Vec2{unit.x, -unit.y} * mValue;  // the canvas counts downwards, the world away from the player
  float bearing = Atan2(mDirection.x, mDirection.y) / DegreesToRadians;
  mDirectionIn3D = {0, 90 - bearing, 0};
}

void JoystickControl::Released(const Touch& touch) {
  if (!IsTouching || touch.finger != finger) return;
  ResetToInit();
  IsTouching = false;
}

// ---- Keys hold the stick in the corner where a thumb would lie

namespace {
struct WalkKey {
  std::string_view arrow, letter;
  Vec2 way;  // on the screen
};
constexpr WalkKey WalkKeys[] = {
    {"Left", "A", {-1, 0}}, {"Right", "D", {1, 0}}, {"Up", "W", {0, -1}}, {"Down", "S", {0, 1}}};

// Letters are ignored while the developer console is visible.
Vec2 WayOfKeys() {
  Vec2 way;
  for (const auto& [arrow, letter, step] : WalkKeys)
    if (Keyboard::IsDown(arrow) || (!DebugConsole::IsVisible() && Keyboard::IsDown(letter))) way += step;
  return way;
}
}  // namespace

void JoystickControl::Update() {
  if (CanProcessTouch()) Pointer::GiveTo(GetNode());
  const Vec2 way = WayOfKeys();
  // Keys have no effect under a window; one that is still down when it closes begins then.
  if (wayOfKeys != Vec2{} && !IsDrag() && IsCovered()) wayOfKeys = {};
  if (way == wayOfKeys) return;
  // One more key after CancelTouch is a new push, though the last one may still be held.
  const bool isMore = (way.x != 0 && way.x != wayOfKeys.x) || (way.y != 0 && way.y != wayOfKeys.y);
  const bool begins = wayOfKeys == Vec2{} || (isMore && !IsDrag());
  if (begins && IsCovered()) return;
  wayOfKeys = way;
  const Vec2 corner{300, Canvas::Size().y - 230};
  const Touch touch{KeysFinger, corner + way * static_cast<float>(MovementRange), corner, {}};
  if (begins) Pressed({KeysFinger, corner, corner, {}});
  way == Vec2{} ? Released(touch) : Dragged(touch);
}

bool JoystickControl::IsCovered() const {
  std::vector<Node*> under;
  for (Vec2 share : {Vec2{0.15f, 0.7f}, {0.5f, 0.4f}, {0.85f, 0.5f}, {0.5f, 0.2f}}) {
    Canvas::FindUnder(Canvas::Size() * share, under);
    if (!under.empty() && under.front()->IsAtOrBelow(GetNode())) return false;
  }
  return true;
}
