// The toast: each new text replaces the last one and stays for its whole time.
#include <algorithm>

#include "engine/animation/Animator.h"
#include "framework/Windows.h"

namespace {
class UIQuickTips : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.0f};

  void OnRefresh() override {
    const std::string text = Argument<std::string>(0, "");
    m_tmpQuickTips->SetText(text);
    Animator::PlayOn(Find("Animation"), "Show");
    closing.Cancel();
    CloseAfter(std::max(ShortestTime, ReadingTime * static_cast<double>(text.size())));
  }

 private:
  // Seconds of real time.
  static constexpr double ShortestTime = 1.333;  // enough for some words
  static constexpr double ReadingTime = 0.05;    // for each byte: a Chinese or Japanese character has three
  static constexpr double HideTime = 0.2;        // as long as the animation

  Task<> CloseAfter(double seconds) {
    co_await CancelWith(&closing);
    co_await DelayReal(seconds - HideTime);
    Animator::PlayOn(Find("Animation"), "Hide");
    co_await DelayReal(HideTime);
    Close();
  }

  Cancellation closing;
  Bound<Label> m_tmpQuickTips{this, "Animation/m_tmpQuickTips"};
};
REGISTER(Window, UIQuickTips);
}  // namespace
