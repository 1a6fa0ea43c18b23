#include "ui/InputField.h"

#include <SDL.h>

#include <algorithm>

#include "base/Time.h"
#include "base/Utf8.h"
#include "ui/Pointer.h"

REGISTER(Component, InputField);

namespace {
Ref<InputField> focused;
std::string copied;  // what this game copied, for a run without a system clipboard

bool IsInsideCharacter(const std::string& text, size_t i) {
  return i < text.size() && (static_cast<unsigned char>(text[i]) & 0xC0) == 0x80;
}
size_t Next(const std::string& text, size_t i) {
  if (i < text.size()) i++;
  while (IsInsideCharacter(text, i)) i++;
  return i;
}
size_t Previous(const std::string& text, size_t i) {
  if (i > 0) i--;
  while (i > 0 && IsInsideCharacter(text, i)) i--;
  return i;
}
int CharacterCount(const std::string& text) {
  int count = 0;
  for (size_t i = 0; i < text.size(); i = Next(text, i)) count++;
  return count;
}
}  // namespace

void Clipboard::Copy(const std::string& text) {
  copied = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string Clipboard::Paste() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return copied;
  char* text = SDL_GetClipboardText();
  std::string pasted = text ? text : "";
  SDL_free(text);
  return pasted;
}

// ---- Focus

InputField* InputField::Focused() { return focused.Get(); }

void InputField::Focus() { FocusAt(text.size()); }

void InputField::FocusAt(size_t place) {
  if (focused && focused.Get() != this) focused->Unfocus();
  focused = this;
  MoveTo(place);
}

void InputField::Unfocus() {
  if (focused.Get() != this) return;
  focused = nullptr;
  composed.clear();
  Show();
}

void InputField::Clicked(const Touch& touch) {
  if (!IsInteractable()) return;
  if (!label) return Focus();
  const float x = label->GetRect().ToLocal(touch.at).x - label->GetRect().LocalRect().x;
  size_t place = 0;
  while (place < text.size()) {
    const size_t next = Next(text, place);
    if (x < (label->WidthOf({text.data(), place}) + label->WidthOf({text.data(), next})) / 2) break;
    place = next;
  }
  FocusAt(place);
}

void InputField::Update() {
  if (focused.Get() != this) return;
  if (Pointer::IsPressedNow() && !GetRect().ScreenRect().Contains(Pointer::Position())) Unfocus();
  if (caret) caret->GetNode().SetActive(focused && std::fmod(Time.real, 1.0) < 0.6);
}

// ---- Typing

void InputField::SetText(std::string_view t) {
  if (text == t) return;
  text = t;
  cursor = text.size();
  Show();
  onChange.Call();
}

void InputField::Type(std::string_view utf8) {
  if (focused) focused->Insert(utf8);
}

void InputField::Compose(std::string_view utf8) {
  if (!focused) return;
  focused->composed = utf8;
  focused->Show();
}

void InputField::Insert(std::string_view utf8) {
  composed.clear();
  std::string added;
  int room = limit > 0 ? limit - CharacterCount(text) : static_cast<int>(utf8.size());
  while (!utf8.empty() && room-- > 0) {
    std::string_view rest = utf8;
    char32_t code = NextCharacter(rest);
    if (code >= ' ' && code != 0x7F) added += utf8.substr(0, utf8.size() - rest.size());  // one line: no breaks
    utf8 = rest;
  }
  text.insert(cursor, added);
  cursor += added.size();
  Show();
  if (!added.empty()) onChange.Call();
}

void InputField::Erase(size_t from, size_t to) {
  if (from == to) return;
  text.erase(from, to - from);
  cursor = from;
  Show();
  onChange.Call();
}

void InputField::Press(TypingKey key) {
  if (focused) focused->Do(key);
}

void InputField::Do(TypingKey key) {
  switch (key) {
    case TypingKey::Backspace:
      return Erase(Previous(text, cursor), cursor);
    case TypingKey::Delete:
      return Erase(cursor, Next(text, cursor));
    case TypingKey::Left:
      return MoveTo(Previous(text, cursor));
    case TypingKey::Right:
      return MoveTo(Next(text, cursor));
    case TypingKey::Home:
      return MoveTo(0);
    case TypingKey::End:
      return MoveTo(text.size());
    case TypingKey::Copy:
      return Clipboard::Copy(text);
    case TypingKey::Cut:
      Clipboard::Copy(text);
      return Erase(0, text.size());
    case TypingKey::Paste:
      return Insert(Clipboard::Paste());
    case TypingKey::Enter:
      Unfocus();
      return onEnter.Call();
    case TypingKey::Escape:
      return Unfocus();
  }
}

void InputField::MoveTo(size_t place) {
  cursor = place;
  Show();
}

void InputField::Show() {
  std::string before = text.substr(0, cursor) + composed;
  if (label) label->SetText(before + text.substr(cursor));
  if (hint) hint->GetNode().SetActive(text.empty() && composed.empty());
  if (active) active->SetActive(focused.Get() == this);
  if (!caret) return;
  caret->GetNode().SetActive(focused.Get() == this);
  if (!label) return;
  const float width = label->WidthOf(before);
  caret->SetAt({width, 0});
  RectTransform* view = label->GetRect().Parent();
  if (!view) return;
  // A text longer than its field is masked, and scrolls only as far as needed to show the caret.
  const float room = view->Size().x - caret->Size().x;
  const float left = std::max({label->GetRect().At().x, -width, room - label->WidthOf(label->Text())});
  label->GetRect().SetAt({std::min({left, room - width, 0.0f}), 0});
}
