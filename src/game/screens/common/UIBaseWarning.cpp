// "The camp is under attack!" over a battle; closes itself.
#include "engine/animation/Animator.h"
#include "engine/visual/Camera.h"
#include "framework/Windows.h"
#include "game/screens/common/LampOnScreen.h"

namespace {
class UIBaseWarning : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips, .closeDelay = 1.5f};
  void OnRefresh() override {
    if (Windows::IsOpen(Windows::Named("UITrapStart"))) return Close();  // help is on its way, and announced there
    LeaveLampFree();
    Animator::PlayOn(&GetNode(), "Show");
    timer.Cancel();
    CloseLater();
  }

 private:
  // Moves to the screen's lower edge while the lamp or an announcement stands where the layout has the warning.
  void LeaveLampFree() {
    constexpr float Margin = 40;
    const float top = GetRect().At().y, bottom = top + GetRect().SizeDelta().y;
    const bool isTaken = Windows::IsOpen(Windows::Named("UIWaveTips")) || IsLampBetween(top, bottom);
    RectTransform::Of(*plate).SetAt({0, isTaken ? Camera::Screen.y - Margin - bottom : 0});
  }

  Task<> CloseLater() {
    co_await CancelWith(&timer);
    co_await DelayReal(1.5);  // also over the windows of a lost battle, which pause the game
    Close();
  }
  Cancellation timer;
  Bound<Node> plate{this, "plate"};
};
REGISTER(Window, UIBaseWarning);
}  // namespace
