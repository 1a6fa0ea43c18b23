#include "render/Display.h"

#include <utility>

#include "base/Time.h"
#include "ui/Canvas.h"
#include "ui/InputField.h"
#include "ui/Pointer.h"

Display::Display(const Screen::Options& options) : screen(options) {}

void Display::ShowConsole(std::function<void()> pages, const std::string& font) {
  console = std::make_unique<ConsolePainter>(std::move(pages), font);
}

bool Display::ReadInput() {
  Canvas::SetScreen({static_cast<float>(screen.Width()), static_cast<float>(screen.Height())});
  for (const InputEvent& event : screen.ReadEvents()) {
    if (event.kind == InputEvent::Quit) return false;
    if (!console || !console->Take(event)) Handle(event);
  }
  return true;
}

void Display::Handle(const InputEvent& event) {
  Vec2 at = event.position / Canvas::PixelsPerUnit();
  switch (event.kind) {
    case InputEvent::PointerDown:
      Pointer::Down(event.pointer, at);
      break;
    case InputEvent::PointerMoved:
      Pointer::Move(event.pointer, at);
      break;
    case InputEvent::PointerUp:
      Pointer::Up(event.pointer, at);
      break;
    case InputEvent::Text:
      InputField::Type(event.text);
      break;
    case InputEvent::Paused:
      Pointer::CancelAll();
      if (onPause) onPause(true);
      break;
    case InputEvent::Resumed:
      if (onPause) onPause(false);
      break;
    default:
      break;
  }
}

void Display::Draw() {
  if (!world || world->UsedQuality() != PictureQuality) {
    windows.reset();  // draws from the world's pages
    world = std::make_unique<WorldRenderer>();
    windows = std::make_unique<CanvasPainter>(world->Pages());
  }
  world->Draw(screen.Width(), screen.Height());
  Canvas::Paint(canvas);
  windows->Draw(canvas, screen.Width(), screen.Height(), [this](int number) { return world->Texture(number); });
  world->DrawScreenEffects(screen.Width(), screen.Height());
  if (console) console->Draw(screen.Width(), screen.Height(), Time.realDelta);
}
