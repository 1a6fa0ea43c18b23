#pragma once
// Plays the states of an animation set (Clip.h) on its node and those below. All that rules depend on (places, switched
// colliders, events) moves in fixed steps, also in headless runs; poses of figures are computed only for rendering.
//
// A state holds its last pose until another one begins. When its node is hidden and shown again, the animator restarts;
// one that was only disabled goes on where it was.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/animation/AnimationSet.h"
#include "engine/animation/Property.h"
#include "engine/visual/Model.h"

class Animator : public Component {
 public:
  std::string clips;  // the animation set
  float speed = 1;
  bool unscaled = false;  // on real time: for windows, some of which pause the game
  RECORD(Animator, clips, speed, unscaled)

  std::string Missing() const override;

  // Set by the renderer. Without it no figure is posed.
  static inline bool hasRenderer = false;

  // A state that does not exist changes nothing and is logged once.
  void Play(std::string_view state);           // from its start, also when it plays already
  void EnsurePlaying(std::string_view state);  // the same, but leaves it alone when it plays already
  void Hold(std::string_view state);           // as Play, but no transition ends it before a parameter changes
  std::string_view State() const;              // "" without a set
  // The node may be null or have no animator.
  static void PlayOn(Node* node, std::string_view state);
  // Restarts at the first state with everything at rest. Finds nodes and models again: call it after replacing them.
  void Rebind();

  // Transitions test these. A trigger is reset by the first transition that it causes.
  void SetBool(std::string_view name, bool value) { Set(name, value ? 1.f : 0.f, false); }
  void SetFloat(std::string_view name, float value) { Set(name, value, false); }
  void SetTrigger(std::string_view name) { Set(name, 1, true); }
  float GetFloat(std::string_view name) const;  // 0 when it was never set
  bool GetBool(std::string_view name) const { return GetFloat(name) >= 0.5f; }

  void Enabled() override;
  void Disabled() override;
  void FixedUpdate() override;
  void Update() override;

 private:
  struct Parameter {
    std::string name;
    float value = 0;
    bool isTrigger = false;
  };
  struct BoundTrack {
    const Track* track;
    Property property;
    AnyValue rest;
  };
  struct BoundPose {
    const PoseTrack* track;
    Ref<Model> model;
    std::string figure;
    const Pose* poses;  // all of the model's
    Pose* pose;
    Pose rest;
    // Null once the model shows another figure.
    Pose* Get() const { return model && model->figure == figure && model->Poses().data() == poses ? pose : nullptr; }
  };
  // What one state moves on this node.
  struct BoundState {
    std::vector<BoundTrack> tracks;
    std::vector<BoundPose> poses;
  };

  void Set(std::string_view name, float value, bool isTrigger);
  Parameter* Find(std::string_view name);
  bool IsTrue(const Condition& condition) const;
  const Transition* NextTransition() const;
  void FollowTransitions();

  int Index(std::string_view state);
  void Bind();
  void BindPoses();
  void BindPose(const PoseTrack& track, const std::string& group, BoundState& to);
  void Enter(int next);
  void RestoreRestPose(int next);
  void Advance(float seconds);
  bool AdvanceInState(float& seconds);
  bool SendEvents(float from, float to);
  void Move(float from, float to);
  void ShowPoses();

  std::shared_ptr<const AnimationSet> set;
  std::vector<BoundState> bound;  // one for each state of the set
  std::vector<Parameter> parameters;
  int state = -1;
  int entries = 0;  // states begun so far: tells whether an event has changed the state
  float time = 0;   // in the state
  bool isOver = false, beginsAnew = true, areTransitionsDue = false, arePosesBound = false;
};
