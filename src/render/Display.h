#pragma once
// The window, with the world and the canvas above it. Passes touches and typing to the controls and draws each frame;
// the game runs the same without it.
#include <functional>
#include <memory>
#include <string>

#include "render/CanvasPainter.h"
#include "render/ConsolePainter.h"
#include "render/Screen.h"
#include "render/WorldRenderer.h"
#include "ui/DrawList.h"

class Display {
 public:
  explicit Display(const Screen::Options& options);
  std::function<void(bool isPause)> onPause;  // the game goes to the background, or comes back
  void ShowConsole(std::function<void()> pages, const std::string& font);  // see ConsolePainter
  bool ReadInput();                                                        // false once the game is to end
  bool IsAway() const { return isAway; }  // in the background: the main loop runs no frames
  void Draw();
  void Present() { screen.Present(); }
  bool Save(const std::string& path) const { return screen.Save(path); }  // the picture that Draw made
  // The picture of the camera that draws into `texture`. Its background is transparent, except for the map.
  bool Save(const std::string& path, int texture) const { return world && world->Save(texture, path); }

 private:
  void Handle(const InputEvent& event);
  void SetAway(bool isNow);
  bool isAway = false;
  Screen screen;
  PageTextures pages;
  std::unique_ptr<WorldRenderer> world;  // recreated per quality
  CanvasPainter windows{pages};
  std::unique_ptr<ConsolePainter> console;
  DrawList canvas;
};
