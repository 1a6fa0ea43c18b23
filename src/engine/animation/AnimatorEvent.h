#pragma once
// Passes the events named FireEvent of the clips on its node to whoever has subscribed.
#include "base/CallbackList.h"
#include "engine/Component.h"

class AnimatorEvent : public Component {
 public:
  CallbackList<std::string_view> OnFireEvent{"OnFireEvent"};
  void FireEvent(std::string_view name) { OnFireEvent.Call(name); }
  void AnimationEvent(std::string_view name, std::string_view text) override {
    if (name == "FireEvent") FireEvent(text);
  }
};
