#include "engine/animation/Animator.h"

#include <utility>

#include "base/Contains.h"
#include "base/Log.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/Node.h"

REGISTER(Component, Animator);

namespace {
constexpr Ease Usual = Ease::OutQuad;  // movements arrive softly unless a key says otherwise

void LogOnce(const std::string& text) {
  static std::vector<std::string> told;
  if (!Contains(told, text)) Log::Warning("{}", told.emplace_back(text));
}

Node* Below(Node& node, const std::string& path) { return path.empty() ? &node : node.Find(path); }

// A switch that was on for only a part of the step counts as on, or a fast swing would miss.
bool WasOn(const AnyCurve& curve, float from, float to) {
  return std::ranges::any_of(curve.keys,
                             [&](auto& key) { return key.time > from && key.time <= to && key.value.IsOn(); });
}
}  // namespace

std::string Animator::Missing() const {
  return clips.empty() || Content::Has(clips) ? "" : "animation set '" + clips + "'";
}

// ---- States

int Animator::Index(std::string_view name) {
  if (!set) Bind();
  int found = set ? set->Find(name) : -1;
  if (found < 0) LogOnce(fmt::format("{}: there is no animation state '{}' in '{}'", GetNode().Path(), name, clips));
  return found;
}

void Animator::Play(std::string_view name) {
  int next = Index(name);
  if (next < 0) return;
  beginsAnew = false;
  Enter(next);
}

void Animator::EnsurePlaying(std::string_view name) {
  if (State() != name || beginsAnew) Play(name);
}

void Animator::Hold(std::string_view name) {
  Play(name);
  areTransitionsDue = false;
}

void Animator::PlayOn(Node* node, std::string_view state) {
  if (auto* animator = node ? node->Get<Animator>() : nullptr) animator->Play(state);
}

std::string_view Animator::State() const {
  return state < 0 ? std::string_view{} : set->states[static_cast<size_t>(state)].name;
}

void Animator::Enter(int next) {
  RestoreRestPose(next);
  state = next;
  entries++;
  isOver = false;
  areTransitionsDue = true;
  auto& now = set->states[static_cast<size_t>(state)];
  for (auto* behavior : now.behaviors) behavior->StateEntered(*this);
  time = now.loops ? GetFloat("CycleOffset") * now.length : 0;
  Move(time, time);
  if (hasRenderer && arePosesBound) ShowPoses();  // tasks run after Update: the frame would show the rest pose
}

// Skips properties that the next state moves too: switching them off and on again would be visible.
void Animator::RestoreRestPose(int next) {
  if (state < 0) return;
  BoundState& old = bound[static_cast<size_t>(state)];
  auto isMovedNext = [&](const Property& property) {
    if (next < 0) return false;
    auto& coming = bound[static_cast<size_t>(next)].tracks;
    return Contains(coming, property, &BoundTrack::property);
  };
  for (BoundTrack& track : old.tracks)
    if (track.property.IsAlive() && !isMovedNext(track.property)) track.property.Set(track.rest);
  for (BoundPose& pose : old.poses)
    if (Pose* now = pose.Get()) *now = pose.rest;
}

// ---- Binding

void Animator::Rebind() {
  RestoreRestPose(-1);
  Bind();
  if (set && !set->states.empty()) Enter(0);
}

void Animator::Bind() {
  state = -1;
  arePosesBound = false;
  bound.clear();
  set = clips.empty() ? nullptr : AnimationSet::Get(clips);
  if (!set) return;
  bound.resize(set->states.size());
  for (size_t i = 0; i < bound.size(); i++)
    for (const Track* track : set->states[i].tracks) {
      Node* node = Below(GetNode(), track->node);
      Property property = node ? Property(*node, track->component, track->field) : Property();
      if (property.IsAlive()) bound[i].tracks.push_back({track, property, property.Get()});
    }
}

void Animator::BindPoses() {
  arePosesBound = true;
  RestoreRestPose(state);  // before binding, which takes the current poses as rest poses
  for (size_t i = 0; i < bound.size(); i++) {
    bound[i].poses.clear();
    for (const PoseTrack* track : set->states[i].poses) {
      if (track->groups.empty()) BindPose(*track, "", bound[i]);
      for (const std::string& group : track->groups) BindPose(*track, group, bound[i]);
    }
  }
}

void Animator::BindPose(const PoseTrack& track, const std::string& group, BoundState& to) {
  Node* node = Below(GetNode(), track.node);
  Model* model = node ? node->GetInChildren<Model>() : nullptr;
  if (Pose* pose = model ? model->Group(group) : nullptr)
    to.poses.push_back({&track, model, model->figure, model->Poses().data(), pose, *pose});
}

// ---- Time

void Animator::Enabled() {
  if (!std::exchange(beginsAnew, false)) return;
  std::erase_if(parameters, [](const Parameter& p) { return p.isTrigger; });
  if (!set) Bind();
  if (set && !set->states.empty()) Enter(0);
}

void Animator::Disabled() { beginsAnew = !GetNode().IsActiveInTree(); }

void Animator::FixedUpdate() {
  if (!unscaled) Advance(Time.FixedStep * speed);
}

void Animator::Update() {
  constexpr float LongestSleep = 10;  // the first frame after the phone was asleep may hold hours
  if (unscaled) Advance(std::min(Time.realDelta, LongestSleep) * speed);
  if (hasRenderer && state >= 0) ShowPoses();
}

void Animator::Advance(float seconds) {
  for (int steps = 0; steps < 1000 && state >= 0; steps++) {  // states of length 0 must not loop for ever
    FollowTransitions();
    if (isOver || (!hasRenderer && set->states[static_cast<size_t>(state)].IsOnlySeen())) return;
    if (!AdvanceInState(seconds)) return;
  }
}

// Advances to the end of the state at most; false when this step is done.
bool Animator::AdvanceInState(float& seconds) {
  auto& now = set->states[static_cast<size_t>(state)];
  float from = time, left = now.length - time;
  bool ends = seconds >= left;
  if (!SendEvents(from, ends ? INFINITY : from + seconds)) return false;
  time = ends ? now.length : from + seconds;
  seconds -= left;
  Move(from, time);
  if (!ends) return false;
  if (now.loops && now.length > 0) {
    time = 0;
  } else if (now.next >= 0) {
    Enter(now.next);
  } else {
    isOver = true;
  }
  return !isOver;
}

// False when a listener has begun another state or ended this animator.
bool Animator::SendEvents(float from, float to) {
  const int entry = entries;
  for (const ClipEvent* event : set->states[static_cast<size_t>(state)].events) {
    if (event->at < from || event->at >= to) continue;
    auto& listeners = GetNode().Components();
    for (size_t i = 0; i < listeners.size(); i++)
      Guarded(GetNode().name, [&] { listeners[i]->AnimationEvent(event->name, event->text); });
    if (entries != entry || !IsRunning()) return false;
  }
  return true;
}

void Animator::Move(float from, float to) {
  for (auto& [track, property, rest] : bound[static_cast<size_t>(state)].tracks) {
    if (!property.IsAlive()) continue;
    if (property.IsSwitch())
      property.Set(track->to.At(to, Ease::Hold).IsOn() || WasOn(track->to, from, to) ? 1.f : 0.f);
    else
      property.Set(track->to.IsEmpty() ? rest + track->by.At(to, Usual) : track->to.At(to, Usual));
  }
}

// A frame lies between two fixed steps: poses are computed for the frame's own time.
void Animator::ShowPoses() {
  auto& now = set->states[static_cast<size_t>(state)];
  float seen = time + (unscaled || isOver ? 0 : Time.sinceStep * speed);
  if (now.loops && now.length > 0) seen = std::fmod(seen, now.length);
  auto& poses = bound[static_cast<size_t>(state)].poses;
  if (!arePosesBound || std::ranges::any_of(poses, [](auto& pose) { return !pose.Get(); })) BindPoses();
  for (const BoundPose& p : poses) {
    const PoseTrack& track = *p.track;
    if (!track.move.IsEmpty()) p.pose->move = p.rest.move + track.move.At(seen, Usual);
    if (!track.turn.IsEmpty()) p.pose->turn = p.rest.turn + track.turn.At(seen, Usual);
    if (!track.scale.IsEmpty()) p.pose->scale = p.rest.scale * track.scale.At(seen, Usual);
  }
}

// ---- Parameters and transitions

Animator::Parameter* Animator::Find(std::string_view name) {
  auto found = std::ranges::find(parameters, name, &Parameter::name);
  return found == parameters.end() ? nullptr : &*found;
}

float Animator::GetFloat(std::string_view name) const {
  auto found = std::ranges::find(parameters, name, &Parameter::name);
  return found == parameters.end() ? 0 : found->value;
}

void Animator::Set(std::string_view name, float value, bool isTrigger) {
  Parameter* parameter = Find(name);
  if (!parameter) parameter = &parameters.emplace_back(std::string(name));
  if (parameter->value == value) return;
  parameter->value = value;
  parameter->isTrigger = isTrigger;
  areTransitionsDue = true;
}

bool Animator::IsTrue(const Condition& when) const {
  float value = GetFloat(when.parameter);
  return when.isBelow ? value < when.limit : value > when.limit;
}

const Transition* Animator::NextTransition() const {
  for (auto* list : {&set->states[static_cast<size_t>(state)].transitions, &set->transitions})
    for (const Transition* transition : *list)
      if (IsTrue(transition->when)) return transition;
  return nullptr;
}

void Animator::FollowTransitions() {
  for (int steps = 0; areTransitionsDue && steps < 8; steps++) {
    areTransitionsDue = false;
    const Transition* transition = NextTransition();
    int next = transition ? set->Find(transition->to) : -1;
    if (next < 0) return;
    Parameter* cause = Find(transition->when.parameter);
    if (cause && cause->isTrigger)
      cause->value = 0;
    else if (next == state)
      return;
    Enter(next);
  }
}
