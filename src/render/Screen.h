#pragma once
// The window, or a picture nobody sees where there is no display. It owns the graphics context and turns what the
// system reports into plain events.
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
    Composed,  // not typed yet: a character that is being put together
    Resized,
    MouseLost,  // pressed while another window comes to the front: its release is told there
    Paused,     // nobody looks: another app lies over the game, or its window is minimised
    Resumed,
    Quit
  } kind;
  int pointer = 0;   // 0 is the mouse or first finger
  Vec2 position;     // pixels from the upper left corner
  std::string text;  // Text, Composed: the characters; KeyDown, KeyUp: the key's name, such as "Return", "A", "Ctrl+V"
  Vec2 turn;         // Wheel: notches to the right and away from the player
};

class Screen {
 public:
  struct Options {
    int width = 1280, height = 720;
    bool isFullScreen = false;
    bool isHidden = false;  // draws without a window even where there is a display
    bool waitsForDisplay = true;
  };
  static bool HasDisplay();                          // where a window can open
  static void Tell(const std::string& text);         // in a small window of the system, until the player closes it
  static bool OpenPage(const std::string& address);  // in the browser
  explicit Screen(const Options& options);           // throws std::runtime_error when nothing can be drawn here
  ~Screen();
  Screen(const Screen&) = delete;

  const std::vector<InputEvent>& ReadEvents();  // since the last call
  // Input methods wait for text only then; otherwise they would take the keys that walk.
  void ExpectText(bool isExpected);
  int Width() const { return width; }  // pixels
  int Height() const { return height; }
  void Present();
  bool Save(const std::string& path) const;  // what was drawn since the last Present, as PNG

 private:
  void Measure();
  Vec2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }
  void Translate(const SDL_Event& event);
  void Add(InputEvent event) { events.push_back(std::move(event)); }
  void AddMouse(InputEvent::Kind kind, int button, int x, int y, Vec2 turn = {});
  void AddTouch(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch);
  void* window = nullptr;
  void* context = nullptr;
  int width = 0, height = 0;
  std::vector<InputEvent> events;
  std::vector<int64_t> fingers;  // those that touch, by pointer number; -1: free
};
