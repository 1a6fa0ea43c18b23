// All gifts and packages in one list. Each entry fills itself; packages hide when none is on offer.
#include "framework/Windows.h"
#include "game/screens/store/Packages.h"
#include "game/screens/store/UIWidgetDailyGift.h"

namespace {
class UIGiftSystemPanel : public Window {
 public:
  void OnCreate() override {
    CreateWidgetUnder<UIWidgetDailyGift>(m_itemPoolContent)->InitBySource("Gift");
    CreateWidgetUnder<UIWidgetPackageStarter>(m_itemPoolContent);
    CreateWidgetUnder<UIWidgetPackageChapterGroup>(m_itemPoolContent);
    CreateWidgetUnder<UIWidgetBreakPackageGroup>(m_itemPoolContent);
    CreateWidgetUnder<UIWidgetReformPackageGroup>(m_itemPoolContent);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Bound<Node> m_itemPoolContent{this, "item/m_goShopScroll/Viewport/m_itemPoolContent"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIGiftSystemPanel::OnClickCloseBtn};
};
REGISTER(Window, UIGiftSystemPanel);
}  // namespace
