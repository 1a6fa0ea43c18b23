// Steps that use the windows as a player does. A node is named by its window and the path below it.
#include "engine/World.h"
#include "framework/Localization.h"
#include "framework/Script.h"
#include "ui/InputField.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"

namespace {
Node& NodeOf(ScriptArgs& args) {
  std::string path = args.Next();
  Node* node = World::Find(path);
  if (!node) FailStep("there is no node '{}'", path);
  return *node;
}
}  // namespace

// tap UIBag/close
SCRIPT_VERB(tap, args) {
  std::string trouble = Pointer::Tap(NodeOf(args));
  if (!trouble.empty()) FailStep("{}", trouble);
  co_return;
}

// drag UIBag/list by (0,-300) in 0.3
SCRIPT_VERB(drag, args) {
  Vec2 from = RectTransform::Of(NodeOf(args)).ScreenRect().Center();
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
  Node* node = World::Find(args.Next());
  auto* label = node ? node->GetInChildren<Label>() : nullptr;
  args.Skip("is");
  std::string wanted = args.Next();
  return label && label->GetNode().IsActiveInTree() && label->Text() == wanted;
}

// language Japanese: texts of layouts change at once, those that code sets when it sets them again. `start` replaces
// languages that the launcher does not offer.
SCRIPT_VERB(language, args) {
  Localization::SetLanguage(args.Next<Language>());
  co_return;
}
