#include "ui/ButtonFeedback.h"

#include "engine/audio/Audio.h"
#include "ui/Graphics.h"

REGISTER(Component, ButtonAnimatorOnClick);
REGISTER(Component, ButtonRotateOnClick);
REGISTER(Component, ButtonScaleOnPress);
REGISTER(Component, SinkWithButton);
REGISTER(Component, PressWithButton);

void ButtonAnimatorOnClick::Pressed(const Touch&) {
  if (!animator) return;
  animator->SetBool(ClickAnimationName, true);
  if (playClickSound) Audio::PlayInterface(clickSoundName);
}
void ButtonAnimatorOnClick::Released(const Touch&) {
  if (animator) animator->SetBool(ClickAnimationName, false);
}

void ButtonRotateOnClick::Clicked(const Touch&) {
  if (playClickSound) Audio::PlayInterface(clickSoundName);
  if (!playRotateAni) return;
  if (currentRotationTween) currentRotationTween->Kill();
  float quarter = rotationAnimationDuration / 4;
  Tween& wobble = Tween::Sequence(GetNode()).SetClock(Tween::Real);
  wobble.Append(Tween::To({GetNode(), "turn"}, Vec3{0, 0, 2.5f}, quarter))
      .Append(Tween::To({GetNode(), "turn"}, Vec3{0, 0, -2.5f}, quarter * 2))
      .Append(Tween::To({GetNode(), "turn"}, originalRotation.Euler(), quarter));
  currentRotationTween = &wobble;
}

void ButtonScaleOnPress::ScaleTo(Vec3 scale, Ease ease) {
  if (currentTween) currentTween->Kill();
  currentTween = &Tween::To({GetNode(), "scale"}, scale, animationDuration / 2).SetEase(ease).SetClock(Tween::Real);
}

void SinkWithButton::Shape(View& own, View& inside) {
  auto* face = button ? button->GetNode().Get<Graphic>() : nullptr;
  if (!face) return;
  Vec2 sunk = own.down * face->Sink(button->Depth());
  own.origin += sunk;
  inside.origin += sunk;
}

void PressWithButton::Shape(View& own, View& inside) {
  auto* button = GetNode().GetInParents<Button>();
  auto* face = GetNode().Get<Graphic>();
  if (!button || !face) return;
  own.depth = button->Depth();
  inside.origin += own.down * face->Sink(own.depth);
}
