#pragma once
// What an Animator plays: a tree in content/animations. Its first node is the set, the children are the states, and
// their components define what happens. A set can start from another one, like any tree.
//
//   - Guard
//     Transition to=Hit when=Hurt                     # from any state
//     - Idle                                          # the first state is where it begins
//       Clip loop=true
//       Transition to=Walk when=IsMove
//       PoseTrack scale=[0 1, .8 (.97,1.05,.97), 1.6 1]
//     - Attack
//       Clip next=Idle
//       Track node=blade component=SphereCollider field=enabled to=[0 false, .15 true, .22 false]
//       ClipEvent at=.15 name=FireEvent text=Swing
//
// Times are seconds from the beginning of the state. Properties return to rest when the next state does not move them.
#include "engine/Component.h"
#include "engine/animation/Curve.h"

class Animator;

class Clip : public Component {
 public:
  float length = 0;  // 0: up to the last key or event
  // Begins again at its end. It starts at the part of its length that the parameter "CycleOffset" gives, so that a
  // crowd does not move as one.
  bool loop = false;
  std::string next;  // the state that follows; none: it holds its last pose
  RECORD(Clip, length, loop, next)
  std::string Missing() const override;
};

// Moves a node, or a field of a component: everything that rules and windows depend on. Runs headless too.
class Track : public Component {
 public:
  std::string node;       // path below the animator; empty for its own node
  std::string component;  // empty for the node's own at, turn, scale, active
  std::string field;
  AnyCurve to;  // the value itself
  AnyCurve by;  // or what is added to the value at rest
  RECORD(Track, node, component, field, to, by)
  std::string Missing() const override;
};

// Moves groups of a Model, on top of their rest poses. Only visual: headless runs skip it.
class PoseTrack : public Component {
 public:
  std::string node;                 // whose Model; empty: the first one at or below the animator
  std::vector<std::string> groups;  // missing ones are skipped; empty: the whole figure
  Curve3 move, turn, scale;         // metres, degrees, factor
  RECORD(PoseTrack, node, groups, move, turn, scale)
};

// Calls AnimationEvent of all components on the animator's node.
class ClipEvent : public Component {
 public:
  float at = 0;
  std::string name, text;
  RECORD(ClipEvent, at, name, text)
};

// `IsMove`, `!IsMove`, `MoveSpeed>0.5`, `MoveSpeed<0.5`
struct Condition {
  std::string parameter;
  float limit = 0.5f;
  bool isBelow = false;
  static bool FromText(std::string_view text, Condition& condition);
  std::string ToText() const;
};

class Transition : public Component {
 public:
  std::string to;
  Condition when;
  RECORD(Transition, to, when)
  std::string Missing() const override;
};

// Code that runs when a state begins.
class StateBehavior : public Component {
 public:
  virtual void StateEntered(Animator& animator) const = 0;
};
