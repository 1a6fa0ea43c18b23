// "The camp is under attack!" over a battle; closes itself.
#include "engine/animation/Animator.h"
#include "framework/Windows.h"
#include "game/screens/common/Announcement.h"

namespace {
class UIBaseWarning : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.5f};
  void OnRefresh() override {
    if (Windows::IsOpen(Windows::Named("UITrapStart"))) return Close();  // help is on its way, and announced there
    plate->FindRoom();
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
  Bound<Announcement> plate{this, "plate"};
};
REGISTER(Window, UIBaseWarning);
}  // namespace
