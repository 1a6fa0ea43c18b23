// The toast: each new text replaces the last one and stays for its whole time.
#include "engine/animation/Animator.h"
#include "framework/Windows.h"

namespace {
class UIQuickTips : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.0f};

  void OnRefresh() override {
    Animator::PlayOn(Find("Animation"), "Show");
    m_tmpQuickTips->SetText(Argument<std::string>(0, ""));
    closing.Cancel();
    CloseLater();
  }

 private:
  static constexpr double ShowTime = 1.333;  // seconds of real time, as long as the animation

  Task<> CloseLater() {
    co_await CancelWith(&closing);
    co_await DelayReal(ShowTime);
    Close();
  }

  Cancellation closing;
  Bound<Label> m_tmpQuickTips{this, "Animation/m_tmpQuickTips"};
};
REGISTER(Window, UIQuickTips);
}  // namespace
