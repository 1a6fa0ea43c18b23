// The toast: each new text replaces the last one and stays for its whole time. Arguments: the text, and whether it is
// the key of one.
#include <algorithm>

#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "ui/Pointer.h"
#include "ui/RectTransform.h"

namespace {
class UIQuickTips : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.0f};

  void OnRefresh() override {
    std::string text = Argument<std::string>(0, "");
    if (Argument(1, false)) text = Localization::GetString(text);
    m_tmpQuickTips->SetText(text);
    const float touched = Pointer::Position().y;
    RectTransform::Of(GetNode()).SetAt({0, touched > UpperEdge && touched < LowerEdge ? LowerEdge - UpperEdge : 0});
    Animator::PlayOn(Find("Animation"), "Show");
    closing.Cancel();
    CloseAfter(std::max(ShortestTime, ReadingTime * static_cast<double>(text.size())));
  }

 private:
  // Layout units: after a tap between these lines the toast appears further down, not over the tapped button.
  static constexpr float UpperEdge = 170, LowerEdge = 330;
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
