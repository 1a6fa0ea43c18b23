#pragma once
// The window, or an offscreen buffer where there is no display. Owns the graphics context and translates system events
// into plain ones.
#include <string>
#include <vector>

#include "base/Math.h"

union SDL_Event;
struct SDL_TouchFingerEvent;

struct InputEvent {
  enum Kind {
    PointerDown,
    PointerMoved,
    PointerUp,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Composed,  // IME text that is not committed yet
    Resized,
    MouseLost,  // pressed when the window loses focus: no release will follow
    Paused,     // the game went to the background, or its window was minimised
    Resumed,
    Quit
  } kind;
  int pointer = 0;   // finger, from 0 on, or Pointer::Mouse
  Vec2 position;     // pixels from the upper left corner
  std::string text;  // Text, Composed: the characters; KeyDown, KeyUp: the key's name, "Enter"; KeyDown also "Ctrl+V"
  Vec2 turn;         // Wheel: notches to the right and away from the player
  bool isRepeat = false;  // KeyDown: the key is still held
};

class Screen {
 public:
  struct Options {
    int width = 1280, height = 720;
    bool isHidden = false;        // draws without a window even where there is a display
    bool waitsForDisplay = true;  // vertical sync
  };
  static bool HasDisplay();                             // if a window can open
  static void ShowMessageBox(const std::string& text);  // in a system message box, until the player closes it
  static bool OpenPage(const std::string& address);     // in the browser
  explicit Screen(const Options& options);              // throws std::runtime_error when nothing can be drawn here
  ~Screen();
  Screen(const Screen&) = delete;

  const std::vector<InputEvent>& ReadEvents();  // since the last call
  // Enables input methods while text is expected; otherwise they take the movement keys.
  void ExpectText(bool isExpected);
  int Width() const { return width; }  // pixels
  int Height() const { return height; }
  void Present();
  bool Save(const std::string& path) const;  // what was drawn since the last Present, as PNG

 private:
  void Measure();
  void SwitchFullScreen();  // on and off
  Vec2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }
  void Translate(const SDL_Event& event);
  void TranslateWindow(int change);  // an SDL_WindowEventID
  void Add(InputEvent event) { events.push_back(std::move(event)); }
  void AddMouse(InputEvent::Kind kind, int button, int x, int y, Vec2 turn = {});
  void AddTouch(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch);
  void* window = nullptr;
  void* context = nullptr;
  int width = 0, height = 0;
  std::vector<InputEvent> events;
  std::vector<int64_t> fingers;  // finger ids by pointer number; -1: free
};
