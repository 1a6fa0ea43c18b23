#pragma once
// Animations of a window or world object that a designer puts together, each a line on its node:
//
//   - title
//     TweenSequence m_PlayWhenEnabled=true m_Loops=-1 m_LoopType=BackAndForth
//     SequenceAnimation AnimationType=AnchorPosY Target=. ToValue=40 DurationOrSpeed=0.3 Ease=OutBack
//     SequenceAnimation AddType=Join AnimationType=Fade Target=title/text UseFromValue=true FromValue=0 ToValue=1
//
// It can also be played backwards. Every target jumps to its start when the sequence is built, not when its turn comes.
#include "base/CallbackList.h"
#include "engine/animation/Tween.h"

ENUM(AddType, Append, Join)  // after everything before it, or together with the entry before it
// The animated property. Those that are one number take the first of the given values.
ENUM(TweenType, Move, MoveX, MoveY, MoveZ, LocalMove, LocalMoveX, LocalMoveY, LocalMoveZ, Scale, ScaleX, ScaleY, ScaleZ,
     Rotate, LocalRotate, AnchorPos, AnchorPosX, AnchorPosY, AnchorPosZ, AnchorPos3D, Color, Fade, CanvasGroupFade,
     FillAmount, FlexibleSize, MinSize, PreferredSize, SizeDelta, Value)

class SequenceAnimation : public Component {
 public:
  ::AddType AddType{};
  TweenType AnimationType{};
  Ref<Node> Target, ToTarget;  // ends at the value of ToTarget if UseToTarget, else at ToValue
  AnyValue ToValue, FromValue;
  bool UseToTarget = false, UseFromValue = false;  // without FromValue: from the current value
  bool SpeedBased = false;
  float DurationOrSpeed = 1;  // seconds, or units a second
  float Delay = 0;
  TweenClock UpdateType{};  // a sequence's clock applies to all its entries
  ::Ease Ease = Ease::OutQuad;
  Curve EaseCurve;  // in place of Ease, from 0 to 1
  bool CustomEase = false;
  int Loops = 1;  // -1: without end
  TweenLoop LoopType{};
  bool Snapping = false;  // whole numbers only, for places and sizes
  RECORD(SequenceAnimation, AddType, AnimationType, Target, ToTarget, ToValue, FromValue, UseToTarget, UseFromValue,
         SpeedBased, DurationOrSpeed, Delay, UpdateType, Ease, EaseCurve, CustomEase, Loops, LoopType, Snapping)
  CallbackList<> OnPlay, OnUpdate, OnComplete;

  void PlaceAtFromValue();
  Tween* CreateTween(bool reverse);                        // null without a target
  static float GetEulerAnglesAngle(Vec3 start, Vec3 end);  // degrees, the shorter way on each axis
};

class TweenSequence : public Component {
 public:
  bool m_PlayOnCreate = false, m_PlayWhenEnabled = false;
  float m_Delay = 0;
  Ease m_Ease = Ease::OutQuad;
  int m_Loops = 1;  // -1: without end
  TweenLoop m_LoopType{};
  TweenClock m_UpdateType{};
  bool m_IgnoreTimeScale = false;  // on real time: for windows, some of which pause the game
  RECORD(TweenSequence, m_PlayOnCreate, m_PlayWhenEnabled, m_Delay, m_Ease, m_Loops, m_LoopType, m_UpdateType,
         m_IgnoreTimeScale)
  CallbackList<> m_OnPlay, m_OnUpdate, m_OnComplete;

  void InitTween();    // applies FromValue of the entries that use it
  Tween* PlayTween();  // the one that plays already, if any; null without entries
  void Play() { PlayTween(); }
  Tween* RewindTween();                            // plays it backwards: last entry first, each from its end
  void CompleteTween(bool withCallbacks = false);  // jumps to the end
  void KillTween();                                // stops where it is

  void Created() override;
  void Enabled() override;

 private:
  std::vector<SequenceAnimation*> Entries() const;
  Tween* CreateTween(bool reverse);
  Ref<Tween> m_Tween;
};
