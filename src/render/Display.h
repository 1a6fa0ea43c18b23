#pragma once
// What the player sees and touches: the window, the world in it and the canvas above. It hands touches and typing to
// the controls and draws each frame; the game runs the same without it.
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
  std::function<void(bool isPause)> onPause;  // the player leaves for another app, and comes back
  void ShowConsole(std::function<void()> pages, const std::string& font);  // see ConsolePainter
  bool ReadInput();                                                        // false once the player closes the window
  bool IsAway() const { return isAway; }  // the player is: nothing may happen until he is back
  void Draw();
  void Present() { screen.Present(); }
  bool Save(const std::string& path) const { return screen.Save(path); }  // the picture that Draw made
  // That of the camera with this texture, on a clear ground.
  bool Save(const std::string& path, int texture) const { return world && world->Save(texture, path); }

 private:
  void Handle(const InputEvent& event);
  void SetAway(bool isNow);
  bool isAway = false;
  Screen screen;
  PageTextures pages;
  std::unique_ptr<WorldRenderer> world;  // anew for each quality
  CanvasPainter windows{pages};
  std::unique_ptr<ConsolePainter> console;
  DrawList canvas;
};
