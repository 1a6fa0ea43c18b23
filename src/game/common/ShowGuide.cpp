#include "game/common/ShowGuide.h"

#include "framework/Windows.h"
#include "game/common/JoystickControl.h"
#include "ui/Graphics.h"
#include "ui/RectTransform.h"

void ShowGuide(RectTransform* targetElement, Vec2 hintPos, std::function<void()> onTargetClicked, float delayShow,
               const std::string& tipText) {
  if (!targetElement) return Log::Error("UIGuideWindow.Show: targetElement cannot be null.");
  if (auto* joystick = JoystickControl::Instance()) joystick->CancelTouch();
  Windows::Show("UIGuideWindow", targetElement, std::move(onTargetClicked), delayShow, tipText, hintPos);
}

bool IsGuideShown() {
  const Window* guide = Windows::Find(Windows::Named("UIGuideWindow"));
  return guide && guide->GetNode().Get<CanvasGroup>()->blocksTouches;
}
