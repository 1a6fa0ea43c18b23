#pragma once
// Draws the developer pages on top of everything else and passes them the input they want. Exists only with --dev.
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

  bool Take(const InputEvent& event);  // true when the game must not get it
  bool ExpectsText() const;
  void Draw(int width, int height, float seconds);

 private:
  void MakeFont(const std::string& font);
  void DrawLists() const;
  std::function<void()> pages;
  Shader shader;
  unsigned state = 0, corners = 0, indices = 0, letters = 0;
};
