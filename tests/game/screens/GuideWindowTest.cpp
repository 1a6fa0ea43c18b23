#include "ScreenFixture.h"
#include "game/common/IMainMapControl.h"
#include "game/common/ShowGuide.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"

namespace {
struct EmptyHub : IMainMapControl {
  void OnEnter(ProcedureMachine&) override {}
  void OnLeave(bool) override {}
  void Clear() override { IsPlayAni = false; }
};

// Two buttons beside each other.
struct GuideWindowTest : ScreenFixture {
  Pooled<EmptyHub> hub;
  Node *left = MakeButton(-300), *right = MakeButton(300);
  int clicks = 0;

  GuideWindowTest() {
    for (Node* button : {left, right}) button->Get<Button>()->onClick.Add(button, [this] { clicks++; });
  }
  void EnterHub() {
    hub = RecyclePool::Take<EmptyHub>();
    IMainMapControl::Instance = hub.get();
  }
  static Node* MakeButton(float x) {
    Node* node = Content::Spawn("Button", &Canvas::LayerNode(CanvasLayer::UI));
    RectTransform::Of(*node).SetAt({x, 0});
    return node;
  }
  static void Guide(Node* target, float delay = 0) {
    ShowGuide(&RectTransform::Of(*target), {}, {}, delay, "");
    Seconds(0.2);
  }
  static bool CanTap(Node* node) {
    bool isFree = Pointer::Tap(*node).empty();
    RunFrames(3);
    return isFree;
  }
};

TEST_F(GuideWindowTest, OnlyTheControlCanBeUsedAndEndsIt) {
  EnterHub();
  Guide(left);
  EXPECT_FALSE(CanTap(right));
  RectTransform::Of(*left).SetAt({-300, 200});  // as in a list that scrolls
  RunFrames(2);
  EXPECT_TRUE(CanTap(left));
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(IsOpen("UIGuideWindow"));
  EXPECT_TRUE(CanTap(right));
}

TEST_F(GuideWindowTest, ItStaysAroundTheControlOnAScreenOfAnotherSize) {
  EnterHub();
  RectTransform::Of(*left).SetAnchor({{0, 0}, {0, 0}, {0, 0}});
  RectTransform::Of(*left).SetAt({300, 300});
  Guide(left);
  for (const Vec2 screen : {Vec2{1440, 1080}, Vec2{2400, 1080}}) {
    Canvas::SetScreen(screen);
    Seconds(0.3);
    EXPECT_FALSE(CanTap(right));
  }
  EXPECT_TRUE(CanTap(left));
}

TEST_F(GuideWindowTest, ADisabledControlEndsTheGuideWhenTapped) {
  EnterHub();
  left->Get<Button>()->interactable = false;
  Guide(left);
  CanTap(left);
  EXPECT_FALSE(IsOpen("UIGuideWindow"));
}

TEST_F(GuideWindowTest, ItStaysHiddenUntilTheHubIsReady) {
  Guide(left);
  EXPECT_TRUE(CanTap(right));
  EnterHub();
  hub->IsPlayAni = true;
  Seconds(0.1);
  EXPECT_TRUE(CanTap(right));
  hub->IsPlayAni = false;
  Seconds(0.2);
  EXPECT_FALSE(CanTap(right));
}

TEST_F(GuideWindowTest, NothingCanBeTouchedDuringTheDelay) {
  EnterHub();
  Guide(left, 0.5f);
  EXPECT_FALSE(CanTap(left));
  EXPECT_FALSE(CanTap(right));
  Seconds(0.5);
  EXPECT_TRUE(CanTap(left));
}

TEST_F(GuideWindowTest, ItHidesWhileAWindowCoversTheControl) {
  EnterHub();
  Guide(left);
  Node* cover = MakeButton(-300);
  RunFrames(2);
  EXPECT_TRUE(CanTap(cover));
  cover->Destroy();
  Seconds(0.2);
  EXPECT_FALSE(CanTap(right));
  EXPECT_TRUE(CanTap(left));
}

TEST_F(GuideWindowTest, ANewGuideReleasesTheFormerControl) {
  EnterHub();
  Guide(left, 0.5f);
  Guide(right);
  left->Get<Button>()->Click();
  EXPECT_TRUE(IsOpen("UIGuideWindow"));
  right->Destroy();  // ends the guide, which would block all touches
  RunFrames(2);
  EXPECT_FALSE(IsOpen("UIGuideWindow"));
  EXPECT_TRUE(CanTap(left));
}
}  // namespace
