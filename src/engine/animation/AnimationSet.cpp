#include "engine/animation/AnimationSet.h"

#include <fmt/format.h>

#include <map>

#include "engine/Content.h"
#include "engine/animation/Property.h"

REGISTER(Component, Clip);
REGISTER(Component, Track);
REGISTER(Component, PoseTrack);
REGISTER(Component, ClipEvent);
REGISTER(Component, Transition);

bool Condition::FromText(std::string_view text, Condition& condition) {
  size_t sign = text.find_first_of("<>");
  condition = {};
  if (sign != text.npos) {
    condition.isBelow = text[sign] == '<';
    condition.limit = ReadText<float>(text.substr(sign + 1));
  } else if (text.starts_with('!')) {
    condition.isBelow = true;
    text.remove_prefix(1);
  }
  condition.parameter = text.substr(0, sign);
  return !condition.parameter.empty();
}
std::string Condition::ToText() const { return fmt::format("{}{}{}", parameter, isBelow ? '<' : '>', limit); }

// ---- For the check of content

// `from` is a state, or the set itself.
static std::string MissingState(const std::string& name, const Node& from) {
  const Node& set = from.Parent() ? *from.Parent() : from;
  return name.empty() || set.Find(name) ? "" : "animation state '" + name + "'";
}
std::string Clip::Missing() const { return MissingState(next, GetNode()); }
std::string Transition::Missing() const { return MissingState(to, GetNode()); }
std::string Track::Missing() const {
  const auto* known = ClassOf<Component>::Find(component);
  if (!component.empty() && !known) return "component '" + component + "'";
  Node example("");
  if (known) example.Add(*known);
  const std::string owner = component.empty() ? "a node" : component;
  return Property(example, component, field).IsAlive() ? "" : fmt::format("field '{}' of {} to animate", field, owner);
}

namespace {
template <class T>
std::vector<const T*> Parts(const Node& node) {
  std::vector<const T*> parts;
  for (auto& component : node.Components())
    if (auto* part = dynamic_cast<const T*>(component.get())) parts.push_back(part);
  return parts;
}

float LengthOf(const AnimationSet::State& state) {
  float length = 0;
  for (auto* track : state.tracks) length = std::max({length, track->to.Length(), track->by.Length()});
  for (auto* pose : state.poses)
    length = std::max({length, pose->move.Length(), pose->turn.Length(), pose->scale.Length()});
  for (auto* event : state.events) length = std::max(length, event->at);
  return length;
}

AnimationSet::State ReadState(const Node& node) {
  AnimationSet::State state;
  state.name = node.name;
  state.tracks = Parts<Track>(node);
  state.poses = Parts<PoseTrack>(node);
  for (auto* event : Parts<ClipEvent>(node))
    state.events.insert(std::ranges::upper_bound(state.events, event->at, {}, &ClipEvent::at), event);
  state.transitions = Parts<Transition>(node);
  state.behaviors = Parts<StateBehavior>(node);
  const Clip* clip = node.Get<Clip>();
  state.loops = clip && clip->loop;
  state.length = clip && clip->length > 0 ? clip->length : LengthOf(state);
  return state;
}

std::shared_ptr<const AnimationSet> ReadSet(const Node& root) {
  auto set = std::make_shared<AnimationSet>();
  set->transitions = Parts<Transition>(root);
  for (auto& child : root.Children()) set->states.push_back(ReadState(*child));
  for (size_t i = 0; i < set->states.size(); i++)
    if (const Clip* clip = root.Children()[i]->Get<Clip>()) set->states[i].next = set->Find(clip->next);
  return set;
}
}  // namespace

int AnimationSet::Find(std::string_view state) const {
  auto found = std::ranges::find(states, state, &State::name);
  return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

std::shared_ptr<const AnimationSet> AnimationSet::Get(const std::string& name) {
  struct Known {
    Ref<const Node> source;  // null after the content was reloaded
    std::shared_ptr<const AnimationSet> set;
  };
  static std::map<std::string, Known> known;
  Known& entry = known[name];
  if (entry.source) return entry.set;
  const Node* root = Content::Find(name);
  entry = {root, root ? ReadSet(*root) : nullptr};
  return entry.set;
}
