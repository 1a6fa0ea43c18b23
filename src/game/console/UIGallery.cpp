// The gallery's window: the example to copy for a new one. Its layout is UIGallery.tree.
#include <fmt/format.h>

#include "engine/World.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowGuide.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/VirtualList.h"

namespace {
class UIGallery : public Window {
 public:
  void OnCreate() override {
    m_tmpCount->SetText(fmt::format("{} things", Things));
    m_list->Show(Things, [](Node& cell, int index) {
      static constexpr const char* Icons[] = {"dagger", "axe", "ring", "teapot", "boomerang", "umbrella", "egg"};
      cell.Find("ground")->Get<Image>()->SetSprite(fmt::format("itemBg_Tire{}", index % 6 + 1));
      cell.Find("icon")->Get<Image>()->SetSprite(Icons[index % 7]);
      cell.Find("count")->Get<Label>()->SetText(fmt::format("+{}", index));
    });
  }

 private:
  static constexpr int Things = 1000;
  void OnClickCloseBtn() { Close(); }
  void OnClickEquipBtn() {
    EntityParticleOnce::CreateUIParticle("fx_once_ui_burst", m_btnEquip->GetRect().ScreenRect().Center());
  }
  Bound<Button> m_btnClose{this, "title/area/close", &UIGallery::OnClickCloseBtn};
  Bound<Button> m_btnEquip{this, "area/controls/buttons/main", &UIGallery::OnClickEquipBtn};
  Bound<Label> m_tmpCount{this, "area/bag/count"};
  Bound<VirtualList> m_list{this, "area/bag/list"};
};
REGISTER(Window, UIGallery);
}  // namespace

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
  Node* control = World::Find(args.Next());
  std::string text = args.Next();
  if (!control) FailStep("there is no such node");
  ShowGuide(&RectTransform::Of(*control), args.Next<Vec2>(), {}, 0, text);
  co_return;
}
