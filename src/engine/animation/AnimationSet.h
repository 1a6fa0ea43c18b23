#pragma once
// The states of one tree in content/animations, read once for all animators that play it.
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Clip.h"

struct AnimationSet {
  struct State {
    std::string name;
    float length = 0;
    bool loops = false;
    int next = -1;
    std::vector<const Track*> tracks;
    std::vector<const PoseTrack*> poses;
    std::vector<const ClipEvent*> events;  // in order of time
    std::vector<const Transition*> transitions;
    std::vector<const StateBehavior*> behaviors;
    // Only poses figures, until a transition ends it: headless runs can skip it.
    bool IsOnlySeen() const { return loops && tracks.empty() && events.empty(); }
  };
  std::vector<State> states;
  std::vector<const Transition*> transitions;  // from any state

  int Find(std::string_view state) const;  // -1 when there is none
  // Null, and logged once, when there is no such tree.
  static std::shared_ptr<const AnimationSet> Get(const std::string& name);
};
