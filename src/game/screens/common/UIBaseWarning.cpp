// "The camp is under attack!" over a battle; closes itself.
#include "engine/animation/Animator.h"
#include "framework/Windows.h"

namespace {
class UIBaseWarning : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.5f};
  void OnRefresh() override {
    Animator::PlayOn(&GetNode(), "Show");
    timer.Cancel();
    CloseLater();
  }

 private:
  Task<> CloseLater() {
    co_await CancelWith(&timer);
    co_await DelayReal(1.5);  // also over the windows of a lost battle, which pause the game
    Close();
  }
  Cancellation timer;
};
REGISTER(Window, UIBaseWarning);
}  // namespace
