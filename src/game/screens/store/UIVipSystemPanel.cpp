// The monthly cards, their rewards of today, and the offer to remove ads.
#include "framework/Windows.h"
#include "game/player/MonthlyCardData.h"
#include "game/screens/store/UIWidgetMonthly.h"
#include "game/screens/store/UIWidgetRemoveAds.h"

namespace {
class UIVipSystemPanel : public Window {
 public:
  void OnCreate() override {
    CreateWidget<UIWidgetDailyGift>(m_itemDailyGift)->InitBySource("Vip");
    CreateWidget<UIWidgetRemoveAds>(m_itemRemoveAds);
    CreateWidget<UIWidgetMonthly>(m_itemMonthlyNormal)->InitByMonthlyCardId(NormalCard);
    CreateWidget<UIWidgetMonthly>(m_itemMonthlySuper)->InitByMonthlyCardId(SuperCard);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Bound<Node> m_itemDailyGift{this, "item/m_goShopScroll/Viewport/m_goPoolContent/m_itemDailyGift"};
  Bound<Node> m_itemMonthlyNormal{this, "item/m_goShopScroll/Viewport/m_goPoolContent/m_itemMonthlyNormal"};
  Bound<Node> m_itemMonthlySuper{this, "item/m_goShopScroll/Viewport/m_goPoolContent/m_itemMonthlySuper"};
  Bound<Node> m_itemRemoveAds{this, "item/m_goShopScroll/Viewport/m_goPoolContent/m_itemRemoveAds"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIVipSystemPanel::OnClickCloseBtn};
};
REGISTER(Window, UIVipSystemPanel);
}  // namespace
