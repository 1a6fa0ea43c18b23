#include "render/Display.h"

#include <utility>

#include "base/Time.h"
#include "ui/Canvas.h"
#include "ui/InputField.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"
#include "ui/SpriteSheet.h"
#include "ui/Wheel.h"
#include "ui/text/GlyphPages.h"

namespace {
constexpr std::pair<std::string_view, TypingKey> TypingKeys[] = {
    {"Backspace", TypingKey::Backspace}, {"Delete", TypingKey::Delete}, {"Left", TypingKey::Left},
    {"Right", TypingKey::Right},         {"Home", TypingKey::Home},     {"End", TypingKey::End},
    {"Enter", TypingKey::Enter},         {"Escape", TypingKey::Escape}, {"Ctrl+C", TypingKey::Copy},
    {"Ctrl+X", TypingKey::Cut},          {"Ctrl+V", TypingKey::Paste}};

// A focused text field takes all keys. The one that leaves it may still be held, and does nothing else.
void PressKey(const InputEvent& event) {
  if (!InputField::Focused()) return event.isRepeat ? void() : Keyboard::Press(event.text);
  for (auto [known, key] : TypingKeys)
    if (known == event.text) return InputField::Press(key);
}
}  // namespace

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
  screen.ExpectText(InputField::Focused() || (console && console->ExpectsText()));
  return true;
}

void Display::Handle(const InputEvent& event) {
  Vec2 at = event.position / Canvas::PixelsPerUnit();
  if (event.kind == InputEvent::PointerDown || event.kind == InputEvent::PointerMoved)
    Keyboard::isInUse = event.pointer == Pointer::Mouse;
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
    case InputEvent::Wheel:
      TurnWheel(at, event.turn);
      break;
    case InputEvent::KeyDown:
      PressKey(event);
      break;
    case InputEvent::KeyUp:
      Keyboard::Release(event.text);
      break;
    case InputEvent::Text:
      InputField::Type(event.text);
      break;
    case InputEvent::Composed:
      InputField::Compose(event.text);
      break;
    case InputEvent::MouseLost:
      Pointer::Cancel(Pointer::Mouse);
      break;
    case InputEvent::Paused:
      SetAway(true);
      break;
    case InputEvent::Resumed:
      SetAway(false);
      break;
    default:
      break;
  }
}

void Display::SetAway(bool isNow) {
  if (std::exchange(isAway, isNow) == isNow) return;
  Pointer::CancelAll();
  if (onPause) onPause(isNow);
}

void Display::Draw() {
  if (!world || world->UsedQuality() != PictureQuality) {
    world.reset();  // first: its destructor clears Animator::hasRenderer, which the next one sets
    world = std::make_unique<WorldRenderer>(pages);
    Camera::wantsBlurred = true;  // for any open window
  }
  GlyphPages::BeginFrame();
  SpriteSheet::PackNext();
  Canvas::Paint(canvas);
  world->Draw(screen.Width(), screen.Height(), canvas.DropHidden());
  windows.Draw(canvas, screen.Width(), screen.Height(), [this](int number) { return world->Texture(number); });
  world->DrawScreenEffects(screen.Width(), screen.Height());
  if (console) console->Draw(screen.Width(), screen.Height(), Time.realDelta);
}
