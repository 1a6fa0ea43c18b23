#pragma once
// A text field of one line. A tap gives it the keyboard; the owner of the window passes typed text on.
#include <string>
#include <string_view>

#include "ui/Control.h"
#include "ui/Label.h"

enum class TypingKey { Backspace, Delete, Left, Right, Home, End, Enter, Escape, Copy, Cut, Paste };

class InputField : public Control {
 public:
  Ref<Label> label, hint;    // the text, and what is shown while it is empty
  Ref<RectTransform> caret;  // anchored at the left edge of the label
  Ref<Node> active;          // shown while it has the keyboard
  int limit = 0;             // characters; 0: no limit
  RECORD_OF(InputField, Control, text, label, hint, caret, active, limit)

  CallbackList<> onChange{"onChange"}, onEnter{"onEnter"};
  const std::string& Text() const { return text; }
  void SetText(std::string_view t);

  static InputField* Focused();  // the field being typed into, or null: then phones hide their keyboard
  void Focus();
  void Unfocus();
  // To the focused field. Composed text (IME) is shown but belongs to the field only once it is typed.
  static void Type(std::string_view utf8);
  static void Compose(std::string_view utf8);
  static void Press(TypingKey key);

  void Created() override { Show(); }
  void Update() override;
  void Disabled() override { Unfocus(); }
  void Clicked(const Touch& touch) override;

 private:
  void FocusAt(size_t place);
  void Insert(std::string_view utf8);
  void Erase(size_t from, size_t to);
  void Do(TypingKey key);
  void MoveTo(size_t place);
  void Show();
  std::string text, composed;
  size_t cursor = 0;  // in bytes, at the start of a character
};

namespace Clipboard {
void Copy(const std::string& text);
std::string Paste();
}  // namespace Clipboard
