#pragma once
// The floating stick under the player's thumb: a touch on its area that no button takes puts the stick there, dragging
// gives a direction and a strength, lifting the finger ends both. On a computer arrow keys and WASD push it, unseen.
// Hero movement reads it each step.
#include "base/CallbackList.h"
#include "base/Task.h"
#include "ui/CanvasPart.h"
#include "ui/Graphics.h"

class JoystickControl : public CanvasPart {
 public:
  // Set in the template. The knob moves this far from the middle of the ring, in layout units.
  int MovementRange = 100;
  bool IsStickBgMove = false;  // the ring follows a finger that has left it
  Ref<Graphic> joystickBgImage, joystickImage;
  RECORD(JoystickControl, MovementRange, IsStickBgMove, joystickBgImage, joystickImage)

  // Null until it has been loaded; the first call starts loading. Without it the hero is not steered.
  static JoystickControl* Instance();
  static void DestroyJoystick();

  bool IsDrag() const { return IsTouching && !IsCancel; }
  Vec2 mDirection;      // x to the right, y away from the player; its length is mValue
  Vec3 mDirectionIn3D;  // the same as an angle on the ground, in y: 0 degrees to the right, 90 away from the player
  float mValue = 0;     // 0 to 1
  bool ShowJoystick = true;

  void CancelTouch();  // until the finger comes down again
  void CancelTouchOnly() { ResetToInit(); }
  void ResetJoystickState();
  void DisableJoystick();
  void EnableJoystick() { IsDisabled = false; }
  bool CanProcessTouch() const { return !IsDisabled; }
  bool IsCovered() const;  // by a window that leaves no place for a thumb

  CallbackList<> OnTouchDown, OnTouchUp;

  void Created() override;
  void Update() override;
  bool TakesTaps(Vec2) override { return true; }
  bool TakesDrags() const override { return true; }
  void Pressed(const Touch& touch) override;
  void Dragged(const Touch& touch) override;
  void Released(const Touch& touch) override;

 private:
  static Task<> InitJoystick();
  void ResetToInit();
  void PlaceStick(Vec2 ring, Vec2 knob);
  Vec2 ToStick(Vec2 screen) const;
  float& Opacity();

  Vec2 initPos, startPos, ringPos;
  int finger = 0;  // the one that holds it; another takes it by coming down, unless this one pushes
  Vec2 wayOfKeys;
  bool IsTouching = false, IsCancel = false, IsDisabled = false;
};
