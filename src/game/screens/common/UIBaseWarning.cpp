// "The camp is under attack!" over a battle; closes itself.
#include "engine/animation/Animator.h"
#include "framework/Window.h"
#include "game/screens/common/Announcement.h"

namespace {
class UIBaseWarning : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.5f};
  void OnRefresh() override {
    plate->FindRoom();
    Animator::PlayOn(&GetNode(), "Show");
    timer.Cancel();
    CloseLater();
  }

 private:
  Task<> CloseLater() {
    co_await CancelWith(&timer);
    co_await Delay(Settings.closeDelay);
    Close();
  }
  Cancellation timer;
  Bound<Announcement> plate{this, "Animation"};
};
REGISTER(Window, UIBaseWarning);
}  // namespace
