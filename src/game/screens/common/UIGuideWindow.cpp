// The tutorial's highlight: the screen is dark and blocks touches, except for a hole around one control, until the
// player uses it. Hidden while another window covers the control. Arguments: the control, a callback for its tap
// (unused), a delay in seconds, the text of a tip and its place from the middle of the screen.
#include "base/Time.h"
#include "engine/animation/Tween.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/common/IMainMapControl.h"
#include "game/common/JoystickControl.h"
#include "ui/Pointer.h"

namespace {
class UIGuideWindow : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips};

  void OnCreate() override {
    for (Image* panel : {&*m_imgTopPanel, &*m_imgBottomPanel, &*m_imgRightPanel, &*m_imgLeftPanel}) {
      panel->SetColor({0, 0, 0, 0});
      Tween::To({*panel, "color"}, maskColor, fadeInDuration).SetClock(Tween::Real);
    }
  }

  void OnRefresh() override {
    Release();
    const auto target = Argument<Ref<RectTransform>>(0);
    if (!target) Log::Error("UIGuideWindow: Invalid or missing UserDatas. Expecting RectTransform targetElement.");
    targetElement = target.value_or(nullptr);
    if (!targetElement) return Close();  // its window may have closed since it was asked for
    std::string tip = Argument<std::string>(3, "");
    m_goTip->SetActive(!tip.empty());
    m_tmpGuideTip->SetText(tip);
    RectTransform::Of(*m_goTip).SetAt(Argument<Vec2>(4, {}));
    ListenToTarget();
    joystick = JoystickControl::Instance();
    lastCovered = 0;
    DelayShow(Argument<float>(2, 0));
  }

  void OnUpdate() override {
    if (isShown) FollowTarget();
  }
  void OnSetVisible(bool visible) override {
    if (!visible) Release();
  }
  void OnDestroy() override { Release(); }

  Node* Shown() const { return isShown && targetElement ? &targetElement->GetNode() : nullptr; }

 private:
  static constexpr Color maskColor{0, 0, 0, 0.7f};
  static constexpr float padding = 14;  // of the hole around the control: its marks stick out
  static constexpr float fadeInDuration = 0.5f;
  static constexpr float HandLength = 180;  // incl. motion
  static constexpr float WideControl = 400;
  static constexpr float FrameInset = 3;  // of the dark corners in the frame's picture, which meet the panels

  void ListenToTarget() {
    Node& target = targetElement->GetNode();
    if (auto* button = target.Get<Button>()) {
      targetUse = button->onClick.Add([this] { Close(); });
      targetOffUse = button->onOffClick.Add([this] { Close(); });  // a disabled control must not trap the player
    } else if (auto* toggle = target.Get<Toggle>()) {
      targetUse = toggle->onChange.Add([this](bool) { Close(); });
    }
  }

  // Ends the last highlight, also one that is not shown yet.
  void Release() {
    showing.Cancel();
    targetUse = {};
    targetOffUse = {};
    isShown = false;
    SetGroup(0, false);
    joystick = nullptr;
  }

  void SetGroup(float alpha, bool takesTouches) {
    auto* group = GetNode().Get<CanvasGroup>();
    Tween::KillAllOf(*group);
    group->alpha = alpha;
    group->interactable = group->blocksTouches = takesTouches;
    if (joystick) takesTouches ? joystick->DisableJoystick() : joystick->EnableJoystick();
  }

  bool IsTargetSeen() const { return targetElement && targetElement->GetNode().IsActiveInTree(); }
  // Windows that follow one another leave the control free for a moment in between.
  bool IsTargetFree() {
    constexpr double Breath = 0.1;  // seconds
    if (!Pointer::CanTap(targetElement->GetNode())) lastCovered = Time.real;
    return Time.real - lastCovered >= Breath;
  }
  static bool IsHubQuiet() { return IMainMapControl::Instance && !IMainMapControl::Instance->IsPlayAni; }

  // Waits, unseen, for the hub to be quiet. During the delay nothing on the screen can be touched.
  Task<> DelayShow(float delay) {
    co_await CancelWith(&showing);
    co_await Until([this] { return !targetElement || (IsHubQuiet() && IsTargetFree()); });
    SetGroup(1, true);
    if (delay > 0) {
      SetGroup(0, true);
      Surround(Rect{});
      co_await DelayReal(delay);
      Tween::To({*GetNode().Get<CanvasGroup>(), "alpha"}, 1, fadeInDuration).SetClock(Tween::Real);
    }
    isShown = true;
    FollowTarget();
  }

  // Closes when the control is gone: otherwise the player could touch nothing any more.
  void FollowTarget() {
    if (!IsTargetSeen()) return Close();
    Surround(targetElement->ScreenRect().Grown(padding));  // the control and the edges of the screen may move
    bool isFree = IsTargetFree();
    if (isFree == GetNode().Get<CanvasGroup>()->blocksTouches) return;
    SetGroup(isFree ? 1 : 0, isFree);
  }

  void Surround(const Rect& hole) {
    Vec2 screen = GetRect().Size();
    // Whole pixels, or the seams between the panels would shine.
    auto edge = [](float at, float end) {
      return std::clamp(std::round(at * Canvas::PixelsPerUnit()) / Canvas::PixelsPerUnit(), 0.f, end);
    };
    float left = edge(hole.x, screen.x), right = edge(hole.Right(), screen.x);
    float top = edge(hole.y, screen.y), bottom = edge(hole.Bottom(), screen.y);
    m_imgTopPanel->GetRect().SetMargin({0, 0, 0, screen.y - top});
    m_imgBottomPanel->GetRect().SetMargin({0, bottom, 0, 0});
    m_imgLeftPanel->GetRect().SetMargin({0, top, screen.x - left, screen.y - bottom});
    m_imgRightPanel->GetRect().SetMargin({right, top, 0, screen.y - bottom});
    const bool isLow = hole.Center().y > screen.y - HandLength;
    const float aside = isLow && hole.w > WideControl ? hole.w * 0.38f : 0;  // the price stands above the middle
    m_imgHighlightImage->GetRect().PlaceAt(hole.Center() + Vec2{aside, 0});
    m_imgHighlightImage->GetRect().SetSize({hole.w, hole.h});
    m_imgHighlightImage->GetNode().SetScale({1, isLow ? -1.f : 1.f, 1});  // there the hand comes from above
    m_imgBorder->GetRect().PlaceAt({(left + right) / 2, (top + bottom) / 2});
    m_imgBorder->GetRect().SetSize(Vec2{right - left, bottom - top} + Vec2{FrameInset, FrameInset} * 2);
  }

  Ref<RectTransform> targetElement;
  Subscription targetUse, targetOffUse;
  Ref<JoystickControl> joystick;  // disabled meanwhile
  Cancellation showing;
  bool isShown = false;
  double lastCovered = 0;  // in real time
  Bound<Image> m_imgTopPanel{this, "m_imgTopPanel"};
  Bound<Image> m_imgBottomPanel{this, "m_imgBottomPanel"};
  Bound<Image> m_imgRightPanel{this, "m_imgRightPanel"};
  Bound<Image> m_imgLeftPanel{this, "m_imgLeftPanel"};
  Bound<Image> m_imgBorder{this, "m_imgBorder"};
  Bound<Image> m_imgHighlightImage{this, "m_imgHighlightImage"};
  Bound<Node> m_goTip{this, "m_goTip"};
  Bound<Label> m_tmpGuideTip{this, "m_goTip/m_tmpGuideTip"};
};
REGISTER(Window, UIGuideWindow);

// obey 3: taps the next three highlighted controls; obey: taps until nothing is highlighted
SCRIPT_VERB(obey, args) {
  constexpr double Patience = 6;  // seconds until the next highlight
  const bool isCounted = !args.IsEmpty();
  for (int left = isCounted ? args.Next<int>() : 1; left > 0; left -= isCounted) {
    for (double since = Time.real;; co_await NextFrame()) {
      auto* guide = Windows::Find<UIGuideWindow>();
      Node* target = guide ? guide->Shown() : nullptr;
      if (target && Pointer::Tap(*target).empty()) break;
      if (Time.real - since <= Patience) continue;
      if (!isCounted) co_return;
      FailStep("nothing is highlighted, but {} taps are left", left);
    }
    co_await DelayReal(0.3);
  }
}
}  // namespace
