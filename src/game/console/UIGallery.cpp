// Shows the parts of windows at work: tabs, fields, buttons, and a list of a thousand things. The window to copy for a
// new one is GalleryBag.
#include <fmt/format.h>

#include "framework/Windows.h"
#include "game/battle/effects/EntityParticle.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/VirtualList.h"

namespace {
class UIGallery : public Window {
 public:
  void OnCreate() override {
    m_tmpCount->SetText(fmt::format("{} things", Things));
    m_list->Show(Things, [](Node& cell, int index) {
      static constexpr const char* Icons[] = {"butterslab", "butterknife", "onion-ring", "teapot",
                                              "two-spoons", "umbrella",    "egg"};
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
