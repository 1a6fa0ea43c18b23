// Steps that use the windows as a player does. A node is named by its window and the path below it.
#include "engine/World.h"
#include "framework/Localization.h"
#include "framework/Script.h"
#include "ui/InputField.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"

// tap UIBag/close
SCRIPT_VERB(tap, args) {
  std::string trouble = Pointer::Tap(NodeAt(args.Next()));
  if (!trouble.empty()) FailStep("{}", trouble);
  co_return;
}

// drag UIBag/list by (0,-300) in 0.3
SCRIPT_VERB(drag, args) {
  Vec2 from = RectTransform::Of(NodeAt(args.Next())).ScreenRect().Center();
  args.Skip("by");
  Vec2 way = args.Next<Vec2>();
  int frames = std::max(1, ToInt((args.Skip("in") ? args.Next<float>() : 0.2f) * 60));
  Pointer::Down(0, from);
  for (int i = 1; i <= frames; i++) {
    Pointer::Move(0, from + way * (static_cast<float>(i) / static_cast<float>(frames)));
    co_await NextFrame();
  }
  Pointer::Up(0, from + way);
}

// type "Momo"
SCRIPT_VERB(type, args) {
  if (!InputField::Focused()) FailStep("no input field has the focus: tap one first");
  InputField::Type(args.Next());
  co_return;
}

// key K: pressed and let go
SCRIPT_VERB(key, args) {
  const std::string key = args.Next();
  Keyboard::Press(key);
  for (int i = 0; i < 2; i++) co_await NextFrame();
  Keyboard::Release(key);
  co_await NextFrame();
}

// expect text UIBag/title is "Equipment"
SCRIPT_CONDITION(text, args) {
  const std::string path = args.Next();
  const Node* node = World::Find(path);
  const Label* label = node ? node->GetInChildren<Label>() : nullptr;
  const bool isShown = label && label->GetNode().IsActiveInTree();
  if (!node)
    args.found = MissingNode(path);
  else
    args.found = isShown ? fmt::format("the text is \"{}\"", label->Text()) : "no text is shown";
  args.Skip("is");
  const std::string wanted = args.Next();
  return isShown && label->Text() == wanted;
}

// language Japanese: texts of layouts change at once, those that code sets when it sets them again. `start` replaces
// languages that the launcher does not offer.
SCRIPT_VERB(language, args) {
  Localization::SetLanguage(args.Next<Language>());
  co_return;
}
