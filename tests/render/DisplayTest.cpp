// Keys and a minimised window reach the game, and a change of quality keeps figures moving.
#include <SDL.h>
#include <gtest/gtest.h>
#include <imgui.h>

#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "framework/FrameLoop.h"
#include "render/Display.h"
#include "tests/Folders.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/InputField.h"
#include "ui/Keyboard.h"
#include "ui/Slider.h"

namespace {
// Makes the screen that rendering tests share the current one again afterwards.
struct FormerScreen {
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  SDL_GLContext context = SDL_GL_GetCurrentContext();
  ~FormerScreen() { SDL_GL_MakeCurrent(window, context); }
};

struct DisplayTest : testing::Test {
  FormerScreen former;
  Display display{{.width = 640, .height = 360, .isHidden = true}};
  ~DisplayTest() override { FrameLoop::Reset(); }

  void Send(SDL_Event event) {
    SDL_PushEvent(&event);
    EXPECT_TRUE(display.ReadInput());
  }
  void Key(uint32_t type, SDL_Keycode key, int modifiers = 0, SDL_Scancode place = {}, bool isRepeat = false) {
    SDL_Event event{.type = type};
    event.key.repeat = isRepeat;
    event.key.keysym = {.scancode = place, .sym = key, .mod = static_cast<uint16_t>(modifiers), .unused = 0};
    Send(event);
  }
  void Window(int change) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = static_cast<uint8_t>(change);
    Send(event);
  }
};

TEST_F(DisplayTest, FiguresMoveOnInAnotherQuality) {
  display.Draw();
  const Quality former = PictureQuality;
  PictureQuality.hasOutlines = !former.hasOutlines;
  display.Draw();
  PictureQuality = former;
  EXPECT_TRUE(Animator::hasRenderer);
}

TEST_F(DisplayTest, KeysWalkUntilAFieldTakesThem) {
  Key(SDL_KEYDOWN, SDLK_w);
  EXPECT_TRUE(Keyboard::IsDown("W"));
  Key(SDL_KEYUP, SDLK_w);
  EXPECT_FALSE(Keyboard::IsDown("W"));
  constexpr SDL_Keycode Ef = 0x444;  // Cyrillic, on the key that is A on Latin keyboards
  Key(SDL_KEYDOWN, Ef, 0, SDL_SCANCODE_A);
  EXPECT_TRUE(Keyboard::IsDown("A"));
  Key(SDL_KEYUP, Ef, 0, SDL_SCANCODE_A);
  EXPECT_FALSE(Keyboard::IsDown("A"));

  Content::Open(ContentFolder);
  Node* node = World::Create("field", &Canvas::LayerNode(CanvasLayer::UI));
  auto* field = node->Add<InputField>();
  field->SetText("abab");
  field->Focus();
  Key(SDL_KEYDOWN, SDLK_BACKSPACE);
  EXPECT_TRUE(SDL_IsTextInputActive());  // without it letters do not arrive, and phones show no keyboard
  Key(SDL_KEYDOWN, SDLK_LEFT);
  Key(SDL_KEYDOWN, SDLK_DELETE);
  EXPECT_EQ(field->Text(), "ab");
  EXPECT_FALSE(Keyboard::IsDown("Left"));
  Clipboard::Copy("GIFT");
  Key(SDL_KEYDOWN, SDLK_v, KMOD_LCTRL);
  EXPECT_EQ(field->Text(), "abGIFT");
  Key(SDL_KEYDOWN, SDLK_ESCAPE);
  EXPECT_FALSE(InputField::Focused());
  Key(SDL_KEYDOWN, SDLK_ESCAPE, 0, {}, true);  // it would close the window, too
  EXPECT_FALSE(Keyboard::IsDown("Escape"));
}

TEST_F(DisplayTest, AFieldOfTheConsoleTakesItsKeys) {
  char text[] = "ab";
  auto page = [&] {
    if (!ImGui::IsAnyItemActive()) ImGui::SetKeyboardFocusHere();
    ImGui::InputText("field", text, sizeof text);
  };
  display.ShowConsole(page, std::string(ContentFolder) + "/fonts/chinese-medium.otf");
  for (int i = 0; i < 3; i++) display.Draw();
  Key(SDL_KEYDOWN, SDLK_BACKSPACE);
  display.Draw();
  EXPECT_STREQ(text, "");  // all of it was marked
}

TEST_F(DisplayTest, TheMouseLeavesAFingerOnTheScreenAlone) {
  Node* node = World::Create("slider", &Canvas::LayerNode(CanvasLayer::UI));
  node->Add<TouchArea>();
  auto* slider = node->Add<Slider>();
  SDL_Event finger{.type = SDL_FINGERDOWN}, mouse{.type = SDL_MOUSEMOTION};
  finger.tfinger.x = 0.5f;
  Send(finger);
  Send(mouse);  // to the left edge
  EXPECT_EQ(slider->Value(), 0.5f);
}

TEST_F(DisplayTest, KeysAreShownForAMouseAndNotForAFinger) {
  SDL_Event finger{.type = SDL_FINGERDOWN}, mouse{.type = SDL_MOUSEMOTION};
  Send(mouse);
  EXPECT_TRUE(Keyboard::isInUse);
  Send(finger);
  EXPECT_FALSE(Keyboard::isInUse);
}

TEST_F(DisplayTest, AMinimisedWindowPausesOnce) {
  std::vector<bool> told;
  display.onPause = [&](bool isPause) { told.push_back(isPause); };
  for (int change : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_MINIMIZED}) Window(change);
  EXPECT_TRUE(display.IsAway());
  Window(SDL_WINDOWEVENT_RESTORED);
  EXPECT_FALSE(display.IsAway());
  EXPECT_EQ(told, (std::vector<bool>{true, false}));
}
}  // namespace
