#include "render/Screen.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/visual/Quality.h"
#include "render/Gl.h"
#include "render/Target.h"
#include "ui/Pointer.h"

namespace {
[[noreturn]] void Fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

// Software drivers allocate and free megabytes in each frame. Keeping that memory saves a quarter of the time.
void KeepFreedMemory() {
#ifdef __GLIBC__
  constexpr int Plenty = 256 << 20;
  mallopt(M_MMAP_THRESHOLD, Plenty);
  mallopt(M_TRIM_THRESHOLD, Plenty);
#endif
}

void OpenVideo(bool isHidden) {
  if (isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // else a touch is also reported as the mouse
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("Video output cannot be started");
}

// When the display dies or the window is destroyed, as at the end of a session, Xlib calls exit(), which would free the
// game in the middle of a frame and crash.
void EndWithDisplay() {
  static bool isSet = false;
  if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11" || std::exchange(isSet, true)) return;
  void* xlib = SDL_LoadObject("libX11.so.6");
  using IOHandler = int (*)(void* display);
  if (void* set = SDL_LoadFunction(xlib, "XSetIOErrorHandler"))
    reinterpret_cast<IOHandler (*)(IOHandler)>(set)([](void*) -> int {
      std::fputs("The connection to the display was lost\n", stderr);
      std::_Exit(1);
    });
  using Handler = int (*)(void* display, void* error);
  static Handler tellAndExit = nullptr;
  if (void* set = SDL_LoadFunction(xlib, "XSetErrorHandler"))
    tellAndExit = reinterpret_cast<Handler (*)(Handler)>(set)([](void* from, void* error) -> int {
      std::atexit([] { std::_Exit(1); });  // registered last, so it runs before anything is freed
      return tellAndExit(from, error);
    });
}

// The lowest free number, kept until the finger is lifted.
int PointerOf(std::vector<int64_t>& fingers, int64_t finger) {
  auto found = std::ranges::find(fingers, finger);
  if (found == fingers.end()) found = std::ranges::find(fingers, -1);
  if (found == fingers.end()) found = fingers.insert(found, -1);
  *found = finger;
  return static_cast<int>(found - fingers.begin());
}

// The key's letter, or its position on non-Latin keyboards, so that A still walks and Ctrl+V still pastes.
std::string NameOf(const SDL_Keysym& key) {
  if (key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER) return "Enter";
  // French and Czech keyboards give digits only with Shift.
  if (key.scancode >= SDL_SCANCODE_1 && key.scancode <= SDL_SCANCODE_0) return SDL_GetScancodeName(key.scancode);
  constexpr SDL_Keycode LastLatin = 0x24F;
  const bool isForeign = key.sym > LastLatin && !(key.sym & SDLK_SCANCODE_MASK);
  return isForeign ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}
std::string CommandOf(const SDL_Keysym& key) {
  bool isCommand = key.mod & (KMOD_CTRL | KMOD_GUI);
  return (isCommand ? "Ctrl+" : "") + NameOf(key);
}
}  // namespace

// Connects, since DISPLAY may name a display that is gone. Keeps the connection: some display servers restart when
// their last client leaves, and accept none meanwhile.
bool Screen::HasDisplay() {
  static const bool answers = [] {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const bool isSeen = std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
    if (!isSeen) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return isSeen;
  }();
  return answers;
}

void Screen::ShowMessageBox(const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Duskward", text.c_str(), nullptr);
}
bool Screen::OpenPage(const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; }

Screen::Screen(const Options& options) {
  KeepFreedMemory();
  OpenVideo(options.isHidden);
  EndWithDisplay();
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  constexpr uint32_t Flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  auto* made = SDL_CreateWindow("Duskward", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                                options.height, Flags);
  if (!made) Fail("The window cannot be opened");
  window = made;
  context = SDL_GL_CreateContext(made);
  if (!context) Fail("The game needs OpenGL ES 3.0, which this computer's graphics driver does not offer");
  SDL_GL_SetSwapInterval(options.waitsForDisplay ? 1 : 0);
  Gl::Load();
  if (!options.isHidden) GraphicsName = reinterpret_cast<const char*>(Gl::GetString(GL_RENDERER));
  Measure();
}

Screen::~Screen() {
  SDL_GL_DeleteContext(context);
  SDL_DestroyWindow(static_cast<SDL_Window*>(window));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::Measure() { SDL_GL_GetDrawableSize(static_cast<SDL_Window*>(window), &width, &height); }

void Screen::SwitchFullScreen() {
  auto* made = static_cast<SDL_Window*>(window);
  const bool isFull = SDL_GetWindowFlags(made) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(made, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

const std::vector<InputEvent>& Screen::ReadEvents() {
  events.clear();
  for (SDL_Event e; SDL_PollEvent(&e);) Translate(e);
  return events;
}

void Screen::ExpectText(bool isExpected) {
  if (isExpected == (SDL_IsTextInputActive() == SDL_TRUE)) return;
  isExpected ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Screen::Translate(const SDL_Event& e) {
  switch (e.type) {
    case SDL_MOUSEBUTTONDOWN:
      return AddMouse(InputEvent::PointerDown, e.button.button, e.button.x, e.button.y);
    case SDL_MOUSEBUTTONUP:
      return AddMouse(InputEvent::PointerUp, e.button.button, e.button.x, e.button.y);
    case SDL_MOUSEMOTION:
      return AddMouse(InputEvent::PointerMoved, SDL_BUTTON_LEFT, e.motion.x, e.motion.y);
    case SDL_MOUSEWHEEL:
      return AddMouse(InputEvent::Wheel, SDL_BUTTON_LEFT, e.wheel.mouseX, e.wheel.mouseY,
                      {e.wheel.preciseX, e.wheel.preciseY});
    case SDL_FINGERDOWN:
      return AddTouch(InputEvent::PointerDown, e.tfinger);
    case SDL_FINGERMOTION:
      return AddTouch(InputEvent::PointerMoved, e.tfinger);
    case SDL_FINGERUP:
      return AddTouch(InputEvent::PointerUp, e.tfinger);
    case SDL_KEYDOWN:
      if (e.key.keysym.sym == SDLK_F11 && !e.key.repeat) return SwitchFullScreen();
      return Add({InputEvent::KeyDown, 0, {}, CommandOf(e.key.keysym), {}, e.key.repeat != 0});
    case SDL_KEYUP:
      return Add({InputEvent::KeyUp, 0, {}, NameOf(e.key.keysym)});
    case SDL_TEXTINPUT:
      return Add({InputEvent::Text, 0, {}, e.text.text});
    case SDL_TEXTEDITING:
      return Add({InputEvent::Composed, 0, {}, e.edit.text});
    case SDL_APP_WILLENTERBACKGROUND:
      return Add({InputEvent::Paused});
    case SDL_APP_DIDENTERFOREGROUND:
      return Add({InputEvent::Resumed});
    case SDL_QUIT:
      return Add({InputEvent::Quit});
    case SDL_WINDOWEVENT:
      return TranslateWindow(e.window.event);
  }
}

void Screen::TranslateWindow(int change) {
  switch (change) {
    case SDL_WINDOWEVENT_MINIMIZED:
      return Add({InputEvent::Paused});
    case SDL_WINDOWEVENT_RESTORED:
      return Add({InputEvent::Resumed});
    case SDL_WINDOWEVENT_FOCUS_LOST:
      if (SDL_GetMouseState(nullptr, nullptr)) Add({InputEvent::MouseLost});
      return;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      Measure();
      return Add({InputEvent::Resized, 0, Size()});
  }
}

// SDL reports the mouse in window units, which are not always pixels.
void Screen::AddMouse(InputEvent::Kind kind, int button, int x, int y, Vec2 turn) {
  int windowWidth = 1, windowHeight = 1;
  SDL_GetWindowSize(static_cast<SDL_Window*>(window), &windowWidth, &windowHeight);
  Vec2 part{static_cast<float>(x) / static_cast<float>(windowWidth),
            static_cast<float>(y) / static_cast<float>(windowHeight)};
  if (button == SDL_BUTTON_LEFT) Add({kind, Pointer::Mouse, part * Size(), "", turn});
}

void Screen::AddTouch(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch) {
  int pointer = PointerOf(fingers, touch.fingerId);
  Add({kind, pointer, Vec2{touch.x, touch.y} * Size()});
  if (kind == InputEvent::PointerUp) fingers[static_cast<size_t>(pointer)] = -1;
}

void Screen::Present() { SDL_GL_SwapWindow(static_cast<SDL_Window*>(window)); }

bool Screen::Save(const std::string& path) const { return SaveScreen(path, width, height); }
