#pragma once
// Draws developer pages over everything else and gives them the mouse and keyboard while they want them. Exists only in
// runs for developers.
#include <functional>
#include <string>

#include "render/Screen.h"
#include "render/Shader.h"

class ConsolePainter {
 public:
  // `pages` makes the ImGui calls of a frame; the font file needs the characters that pages use.
  ConsolePainter(std::function<void()> pages, const std::string& font);
  ~ConsolePainter();
  ConsolePainter(const ConsolePainter&) = delete;

  bool Take(const InputEvent& event);  // true when the game should not get it
  bool ExpectsText() const;
  void Draw(int width, int height, float seconds);

 private:
  void MakeFont(const std::string& font);
  void DrawLists() const;
  std::function<void()> pages;
  Shader shader;
  unsigned state = 0, corners = 0, indices = 0, letters = 0;
};
