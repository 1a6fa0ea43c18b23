#pragma once
// Wishes: the pools that are open, and the exchanges for foil.
#include "framework/Window.h"
#include "game/screens/store/UIWidgetGachaDraw.h"
#include "game/screens/store/UIWidgetGachaExchange.h"

class UIGachaSystemPanel : public Window {
 public:
  void OnCreate() override;
  Task<> LoadGachaDraw();
  Task<> LoadGachaExchange();
  Task<> CheckTutorial();
  void RefreshPools();  // pools of one type share their guarantees and free draws

 private:
  void OnClickCloseBtn();
  WidgetList<UIWidgetGachaExchange> gachaExchangeList{this};
  Bound<Node> m_itemPoolContent{this, "item/m_goShopScroll/Viewport/m_itemPoolContent"};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIGachaSystemPanel::OnClickCloseBtn};
};
