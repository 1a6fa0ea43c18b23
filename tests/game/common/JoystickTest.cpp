#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/World.h"
#include "framework/DebugConsole.h"
#include "framework/FrameLoop.h"
#include "game/common/JoystickControl.h"
#include "tests/Developer.h"
#include "tests/Folders.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"

namespace {
struct JoystickTest : testing::Test {
  JoystickControl* stick = nullptr;
  JoystickTest() {
    Content::Open(ContentFolder);
    for (int i = 0; i < 3 && !stick; i++) {
      stick = JoystickControl::Instance();
      FrameLoop::Run(0.02);
      FrameLoop::End();
    }
  }
  ~JoystickTest() override { FrameLoop::Reset(); }
};
}  // namespace

TEST_F(JoystickTest, ADragSteersFromWhereTheFingerCameDown) {
  ASSERT_TRUE(stick);
  struct {
    Vec2 by, direction;
    float value, angle;
  } cases[] = {{{250, 0}, {1, 0}, 1, 0},
               {{0, -50}, {0, 0.5f}, 0.5f, 90},  // away from the player
               {{0, 250}, {0, -1}, 1, -90},
               {{-250, 0}, {-1, 0}, 1, 180}};
  for (auto& c : cases) {
    Pointer::Down(0, {600, 600});
    Pointer::Move(0, Vec2{600, 600} + c.by);
    EXPECT_LT((stick->mDirection - c.direction).Length(), 1e-4f);
    EXPECT_NEAR(stick->mValue, c.value, 1e-4f);
    EXPECT_NEAR(stick->mDirectionIn3D.y, c.angle, 1e-3f);
    Pointer::Up(0, Vec2{600, 600} + c.by);
    EXPECT_EQ(stick->mValue, 0);
  }
}

TEST_F(JoystickTest, AnotherFingerDoesNotTakeTheStick) {
  Pointer::Down(0, {600, 600});
  Pointer::Move(0, {700, 600});
  Pointer::Down(1, {1500, 600});
  Pointer::Move(1, {1400, 600});
  Pointer::Up(1, {1400, 600});
  EXPECT_EQ(stick->mDirection, (Vec2{1, 0}));
  Pointer::Up(0, {700, 600});
  EXPECT_EQ(stick->mValue, 0);
}

TEST_F(JoystickTest, AHandThatRestsOnTheScreenLeavesTheStickToAThumb) {
  const Vec2 hand{1500, 600}, thumb{600, 600};
  Pointer::Down(0, hand);
  Pointer::Move(0, hand + Vec2{5, 0});
  Pointer::Down(1, thumb);
  Pointer::Move(1, thumb + Vec2{100, 0});
  Pointer::Up(0, hand);
  EXPECT_EQ(stick->mDirection, (Vec2{1, 0}));
}

TEST_F(JoystickTest, AThumbOnAClosingWindowSteersOnceItIsGone) {
  Pointer::Down(1, {1500, 600});  // the other hand rests on the screen
  Node* window = World::Create("window", &Canvas::LayerNode(CanvasLayer::UI));
  window->Add<TouchArea>();
  Pointer::Down(0, {600, 600});
  Pointer::Move(0, {700, 600});
  for (const bool isOpen : {true, false}) {
    window->SetActive(isOpen);
    FrameLoop::Run(0.02);
    FrameLoop::End();
    EXPECT_EQ(stick->mDirection, (isOpen ? Vec2{} : Vec2{1, 0}));
  }
  Pointer::Up(0, {700, 600});
  EXPECT_EQ(stick->mValue, 0);
}

TEST_F(JoystickTest, KeysPushItWhereAFingerCould) {
  auto after = [&](auto change) {
    change();
    FrameLoop::Run(0.02);
    FrameLoop::End();
    return stick->mDirection;
  };
  EXPECT_EQ(after([] { Keyboard::Press("W"); }), (Vec2{0, 1}));
  const Vec2 across = after([] { Keyboard::Press("Right"); });
  EXPECT_NEAR(across.Length(), 1, 1e-4f);
  EXPECT_NEAR(across.x, across.y, 1e-4f);
  EXPECT_EQ(after([] { Keyboard::Release("W"); }), (Vec2{1, 0}));
  EXPECT_EQ(after([] { Keyboard::Release("Right"); }), Vec2{});

  // The hero has stopped at a place: the next key leads on, though the last one is still held.
  after([] { Keyboard::Press("W"), Keyboard::Press("Right"); });
  stick->CancelTouch();
  EXPECT_EQ(after([] { Keyboard::Release("W"); }), Vec2{});
  EXPECT_GT(after([] { Keyboard::Press("Down"); }).Length(), 0.9f);
  EXPECT_EQ(after([] { Keyboard::Release("Right"); }), (Vec2{0, -1}));
  EXPECT_EQ(after([] { Keyboard::Release("Down"); }), Vec2{});

  const Developer developer;  // letters are developer keys now
  EXPECT_EQ(after([] { Keyboard::Press("S"); }), Vec2{});
  Keyboard::Release("S");
  Node* window = World::Create("window", &Canvas::LayerNode(CanvasLayer::UI));
  window->Add<TouchArea>();
  EXPECT_EQ(after([] { Keyboard::Press("Down"); }), Vec2{});
  EXPECT_EQ(after([&] { window->SetActive(false); }), (Vec2{0, -1}));   // still held when the window has gone
  auto cover = [&] { window->SetActive(true), stick->CancelTouch(); };  // as the island does
  EXPECT_EQ(after(cover), Vec2{});
  EXPECT_EQ(after([&] { window->SetActive(false); }), (Vec2{0, -1}));
}

TEST_F(JoystickTest, ACancelledTouchSteersNoMoreUntilTheNextOne) {
  int ups = 0;
  auto listener = stick->OnTouchUp.Add([&] { ups++; });
  Pointer::Down(0, {600, 600});
  Pointer::Move(0, {700, 600});
  stick->CancelTouch();
  Pointer::Move(0, {800, 600});
  Pointer::Up(0, {800, 600});
  EXPECT_EQ(stick->mValue, 0);
  EXPECT_EQ(ups, 1);
  Pointer::Down(0, {600, 600});
  Pointer::Move(0, {700, 600});
  EXPECT_TRUE(stick->IsDrag());
}
