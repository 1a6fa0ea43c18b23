#include "CanvasFixture.h"
#include "tests/Folders.h"
#include "ui/Button.h"
#include "ui/Graphics.h"
#include "ui/Keyboard.h"

namespace {
struct Joystick : CanvasPart {
  std::string log;
  bool TakesTaps(Vec2) override { return true; }
  bool TakesDrags() const override { return true; }
  void Pressed(const Touch&) override { log += "down "; }
  void Dragged(const Touch& touch) override { log += std::to_string(ToInt(touch.at.x - touch.start.x)) + " "; }
  void Released(const Touch&) override { log += "up "; }
};
REGISTER(Component, Joystick);

struct PointerTest : CanvasFixture {
  // Counts the taps of every button in the tree.
  void Count(Node* w) {
    for (Button* button : w->GetAllInChildren<Button>())
      button->onClick.Add(w, [this, name = button->GetNode().name] { taps += name + " "; });
  }
  std::string TapsAt(Vec2 at) {
    taps.clear();
    Tap(at);
    return taps;
  }
  std::string TapsOf(const char* key) {
    taps.clear();
    for (int i = 0; i < 3; i++) Keyboard::Press(key);  // a held key repeats
    Keyboard::Release(key);
    return taps;
  }
  std::string taps;
};

TEST_F(PointerTest, TheTopmostControlTakesTheTap) {
  Node* w = Show(
      "- w\n"
      "  - low\n"
      "    RectTransform anchor=topLeft size=(400,400)\n"
      "    TouchArea\n"
      "    Button\n"
      "    - inner\n"
      "      RectTransform anchor=topLeft at=(100,100) size=(100,100)\n"
      "      TouchArea\n"
      "      Button\n"
      "      - picture\n"
      "        Image\n"
      "  - cover\n"
      "    RectTransform anchor=topLeft at=(300,0) size=(200,200)\n"
      "    TouchArea\n"
      "  - glass\n"
      "    RectTransform anchor=topLeft at=(0,300) size=(200,200)\n"
      "    CanvasGroup blocksTouches=false\n"
      "    TouchArea\n"
      "  - clipped\n"
      "    RectTransform anchor=topLeft at=(600,0) size=(100,100)\n"
      "    Mask\n"
      "    - wide\n"
      "      RectTransform anchor=topLeft size=(300,100)\n"
      "      TouchArea\n"
      "      Button\n"
      "  - turned turn=(0,0,45)\n"
      "    RectTransform anchor=center size=(100,100)\n"
      "    TouchArea\n"
      "    Button\n");
  Count(w);
  const std::pair<Vec2, const char*> cases[] = {
      {{10, 10}, "low "},      {{150, 150}, "inner "}, {{350, 50}, ""},   {{350, 250}, "low "},
      {{50, 350}, "low "},     {{650, 50}, "wide "},   {{750, 50}, ""},   {{960, 540}, "turned "},
      {{960, 475}, "turned "}, {{1005, 495}, ""},      {{1500, 900}, ""},
  };
  for (auto& [at, expected] : cases) EXPECT_EQ(TapsAt(at), expected) << at;

  std::vector<Node*> found;
  Canvas::FindUnder({350, 50}, found);
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0]->name, "cover");
  EXPECT_EQ(found[1]->name, "low");
}

TEST_F(PointerTest, AClickNeedsPressAndReleaseOnTheSameControl) {
  Node* w = Show(
      "- w\n"
      "  - a\n"
      "    RectTransform anchor=topLeft size=(100,100)\n"
      "    TouchArea\n"
      "    Button\n"
      "  - b\n"
      "    RectTransform anchor=topLeft at=(200,0) size=(100,100)\n"
      "    TouchArea\n"
      "    Button\n");
  Count(w);
  auto* a = w->Find("a")->Get<Button>();
  Pointer::Down(0, {50, 50});
  Frames(10);
  EXPECT_EQ(a->Depth(), 1);
  Pointer::Move(0, {250, 50});
  Frames(10);
  EXPECT_EQ(a->Depth(), 0);
  Pointer::Up(0, {250, 50});
  EXPECT_EQ(taps, "");

  // Two fingers, two buttons.
  Pointer::Down(0, {50, 50});
  Pointer::Down(1, {250, 50});
  Pointer::Up(0, {50, 50});
  Pointer::Up(1, {250, 50});
  EXPECT_EQ(taps, "a b ");

  // A window that opens under a resting finger does not get its tap, nor does the control that it covers.
  Pointer::Down(0, {50, 50});
  Show("- dialog\n  TouchArea");
  Pointer::Up(0, {50, 50});
  EXPECT_EQ(taps, "a b ");
  EXPECT_EQ(Pointer::Tap(*w->Find("a")), "Canvas/UI/w/a is covered by Canvas/UI/dialog");
  EXPECT_EQ(Pointer::Tap(*Show("- item\n  TouchArea\n  - ok\n    TouchArea\n    Button")),
            "Canvas/UI/item is no button itself; tap Canvas/UI/item/ok");
}

TEST_F(PointerTest, TheSecondOfTwoQuickTapsIsNotForTheWindowThatTheFirstOneOpened) {
  const char* window =
      "- w\n"
      "  TouchArea\n"
      "  Button\n";
  Count(Show(window));
  EXPECT_EQ(TapsAt({50, 50}) + TapsAt({50, 50}), "w w ") << "a button may be tapped fast";
  Count(Show(window));
  Frames(10);
  EXPECT_EQ(TapsAt({60, 50}), "");
  EXPECT_EQ(TapsAt({250, 50}), "w ") << "another place was meant";
  Count(Show(window));
  Frames(20);
  EXPECT_EQ(TapsAt({250, 50}), "w ");
}

TEST_F(PointerTest, QuickTapsDoNotPressACostlyButtonThatHasJustAppeared) {
  Count(Show("- w\n  TouchArea\n  Button\n"));
  Tap({50, 50});
  Count(Show("- sale\n  TouchArea\n  Button costly=true\n"));
  for (int i = 0; i < 5; i++) {
    Frames(11);
    EXPECT_EQ(TapsAt({50, 50}), "") << i;
  }
  Frames(10);
  EXPECT_EQ(TapsAt({50, 50}) + TapsAt({50, 50}), "sale sale ");
}

TEST_F(PointerTest, AKeyTapsTheUppermostOfItsButtonsThatAFingerCouldTap) {
  Count(Show("- low\n  RectTransform anchor=topLeft size=(100,100)\n  TouchArea\n  Button key=Escape\n"));
  Node* high =
      Show("- high\n  RectTransform anchor=topLeft size=(100,100)\n  TouchArea\n  Button key=\"Enter Escape\"\n");
  Count(high);
  Frames(20);
  EXPECT_EQ(TapsOf("Escape") + TapsOf("Enter") + TapsOf("Esc"), "high high ");
  high->SetActive(false);
  EXPECT_EQ(TapsOf("Escape"), "low ");
  Show("- cover\n  TouchArea\n");
  EXPECT_EQ(TapsOf("Escape"), "");
}

TEST_F(PointerTest, AKeyPressesNoButtonThatThePlayerHasNotSeen) {
  const char* deal = "- deal\n  RectTransform anchor=topLeft size=(100,100)\n  TouchArea\n  Button key=Enter\n";
  Count(Show(deal));
  Frames(20);
  EXPECT_EQ(TapsOf("Enter"), "deal ");
  Count(Show("- sale\n  RectTransform anchor=bottomRight size=(99,99)\n  TouchArea\n  Button key=Enter costly=true\n"));
  Frames(2);
  EXPECT_EQ(TapsOf("Enter"), "");  // nor the one that lies there already
  Frames(40);
  EXPECT_EQ(TapsOf("Enter"), "");
  Frames(30);
  EXPECT_EQ(TapsOf("Enter"), "sale ");
}

TEST_F(PointerTest, ButtonsShowTheirKeysToThoseWhoHaveKeys) {
  Content::Open(ContentFolder);  // letters need a style
  Show("- w\n  RectTransform anchor=topLeft size=(300,100)\n  TouchArea\n  Button key=\"Enter Escape\"\n");
  Show("- cross\n  RectTransform anchor=topRight size=(300,100)\n  TouchArea\n  Button key=Escape\n");
  Frames();
  EXPECT_EQ(list.items.size(), 0u);
  Keyboard::Press("Volume Up");  // of a phone
  Frames();
  EXPECT_EQ(list.items.size(), 0u);
  Keyboard::Press("W");
  Frames();
  EXPECT_EQ(list.items.size(), 1 + std::string("Enter").size());
}

TEST_F(PointerTest, AClickMayDestroyItsWindowAndFail) {
  Node* w = Show(
      "- w\n"
      "  TouchArea\n"
      "  Button\n");
  auto* button = w->Get<Button>();
  int calls = 0;
  Node* other = World::Create("other");
  button->onClick.Add(other, [&] { throw std::runtime_error("broken"); });
  button->onClick.Add(other, [&] { w->Destroy(), calls++; });
  button->onClick.Add(w, [&] { calls += 10; });
  button->onClick.Add(other, [&] { calls++; });
  Tap({5, 5});
  EXPECT_EQ(calls, 2);  // not w's own listener: w is gone
  Tap({5, 5});
  Frames();
  EXPECT_EQ(calls, 2);
}

TEST_F(PointerTest, ControlsCanBeSwitchedOff) {
  Node* w = Show(
      "- w\n"
      "  CanvasGroup\n"
      "  - b\n"
      "    TouchArea\n"
      "    Button\n");
  Count(w);
  auto* b = w->Find("b")->Get<Button>();
  int whys = 0;
  b->onOffClick.Add(w, [&] { whys++; });
  EXPECT_EQ(TapsAt({5, 5}), "b ");
  b->busy = true;
  EXPECT_EQ(TapsAt({5, 5}), "");
  b->busy = false;
  b->interactable = false;
  EXPECT_EQ(TapsAt({5, 5}), "");
  EXPECT_EQ(whys, 1);
  b->interactable = true;
  w->Get<CanvasGroup>()->interactable = false;
  EXPECT_EQ(TapsAt({5, 5}), "");
  EXPECT_EQ(whys, 1);
}

// The joystick fills the screen below the windows: buttons come first, and a finger on it never lets go by itself.
TEST_F(PointerTest, AJoystickFollowsTheFingerUntilItIsLifted) {
  Node* w = Show(
      "- w\n"
      "  - stick\n"
      "    TouchArea\n"
      "    Joystick\n"
      "  - b\n"
      "    RectTransform anchor=topLeft size=(100,100)\n"
      "    TouchArea\n"
      "    Button\n");
  Count(w);
  Pointer::Down(0, {500, 500});
  Pointer::Move(0, {503, 500});
  EXPECT_EQ(TapsAt({5000, 5}), "");
  Pointer::Down(0, {500, 500});
  Pointer::Move(0, {503, 500});
  Pointer::Down(1, {50, 50});
  Pointer::Up(1, {50, 50});
  Pointer::Move(0, {60, 500});
  Pointer::Up(0, {60, 500});
  EXPECT_EQ(taps, "b ");
  EXPECT_EQ(w->Find("stick")->Get<Joystick>()->log, "down 3 up down 3 -440 up ");
}

TEST_F(PointerTest, APressIsReportedForOneFrame) {
  Frames();
  EXPECT_FALSE(Pointer::IsPressedNow());
  Pointer::Down(0, {7, 8});
  Frames();
  EXPECT_TRUE(Pointer::IsPressedNow());
  Frames();
  EXPECT_FALSE(Pointer::IsPressedNow());
  EXPECT_EQ(Pointer::Position(), (Vec2{7, 8}));
}
}  // namespace
