#pragma once
// Optional sounds and movements for the press of a button, in addition to the sinking of every Button.
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "ui/Button.h"

// Sets a flag of an animator while the button is pressed.
class ButtonAnimatorOnClick : public CanvasPart {
 public:
  Ref<Animator> animator;  // null: no sound either
  std::string ClickAnimationName = "Click";
  bool playClickSound = true;
  std::string clickSoundName = "sfx_ui_Click";
  RECORD(ButtonAnimatorOnClick, animator, ClickAnimationName, playClickSound, clickSoundName)
  void Pressed(const Touch&) override;
  void Released(const Touch&) override;
};

// A short wobble after a click.
class ButtonRotateOnClick : public CanvasPart {
 public:
  float rotationAnimationDuration = 0.16f;  // seconds of real time
  bool playRotateAni = true;
  bool playClickSound = true;
  std::string clickSoundName = "sfx_ui_Click";
  RECORD(ButtonRotateOnClick, rotationAnimationDuration, playRotateAni, playClickSound, clickSoundName)
  void Created() override { originalRotation = GetNode().Rotation(); }
  void Clicked(const Touch&) override;

 private:
  Quat originalRotation;
  Ref<Tween> currentRotationTween;
};

// Stays smaller while it is pressed.
class ButtonScaleOnPress : public CanvasPart {
 public:
  float pressedScaleFactor = 0.9f;
  float animationDuration = 0.2f;  // seconds of real time, down and up together
  Ease easeDown = Ease::OutQuad, easeUp = Ease::InQuad;
  RECORD(ButtonScaleOnPress, pressedScaleFactor, animationDuration, easeDown, easeUp)
  void Created() override { originalScale = GetNode().Scale(); }
  void Pressed(const Touch&) override { ScaleTo(originalScale * pressedScaleFactor, easeDown); }
  void Released(const Touch&) override { ScaleTo(originalScale, easeUp); }

 private:
  void ScaleTo(Vec3 scale, Ease ease);
  Vec3 originalScale;
  Ref<Tween> currentTween;
};

// For a node that lies on a button but is not its child: sinks with it.
class SinkWithButton : public CanvasPart {
 public:
  Ref<Button> button;
  RECORD(SinkWithButton, button)
  void Shape(View& own, View& inside) override;
};

// For a box that shows the press of a larger button around it, such as the bright part of a row that is one button.
class PressWithButton : public CanvasPart {
 public:
  void Shape(View& own, View& inside) override;
};
