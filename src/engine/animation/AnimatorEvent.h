#pragma once
// Passes the clip events named FireEvent on its node to the subscribers.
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
