// Script steps that open and close windows directly.
#include "engine/World.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowGuide.h"

// window UIGallery, and for one that shows something by its number or name: window UISuitDetailPanel 2
SCRIPT_VERB(window, args) {
  const WindowClass& which = Windows::Named(args.Next());
  std::string what = args.IsEmpty() ? "" : args.Next();
  bool isNumber = what.find_first_not_of("0123456789") == what.npos;
  Windows::Open(which, what.empty() ? WindowArguments()
                       : isNumber   ? WindowArguments::Of(ReadText<int>(what))
                                    : WindowArguments::Of(what));
  co_return;
}

// close UILoading: for windows that no button closes
SCRIPT_VERB(close, args) {
  Windows::Close(Windows::Named(args.Next()));
  co_return;
}

// ask "Leave the battle?" "What you found is yours." as a window would
SCRIPT_VERB(ask, args) {
  std::string title = args.Next();
  ShowConfirmDialog(title, args.Next(), {});
  co_return;
}

// guide UIEquipPackPanel/m_goDownLayer/m_btnEquip "Put it on" (0,-200), from the middle of the screen
SCRIPT_VERB(guide, args) {
  Node& control = NodeAt(args.Next());
  std::string text = args.Next();
  ShowGuide(&RectTransform::Of(control), args.Next<Vec2>(), {}, 0, text);
  co_return;
}
