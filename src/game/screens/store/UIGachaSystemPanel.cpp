#include "game/screens/store/UIGachaSystemPanel.h"

#include "game/config/ResType.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/UIWidgetResItem.h"

void UIGachaSystemPanel::OnCreate() {
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::GotchaCoin);
  LoadGachaDraw();  // first: newcomers have no foil
  LoadGachaExchange();
}
void UIGachaSystemPanel::LoadGachaDraw() {
  for (const std::string& key : Gacha().GetEnableDrawPool())
    if (auto* pool = CreateWidgetUnder<UIWidgetGachaDraw>(m_itemPoolContent, Tables::TbGachaPoolBase.Get(key).BgPerfab))
      pool->InitGachaDrawPool(key);
}
void UIGachaSystemPanel::LoadGachaExchange() {
  for (const std::string& key : Gacha().GetEnableExchangePool())
    if (auto* pool = CreateWidgetUnder<UIWidgetGachaExchange>(m_itemPoolContent)) pool->InitExchangePool(key);
}

void UIGachaSystemPanel::RefreshPools() {
  for (Widget* widget : Widgets())
    if (auto* pool = dynamic_cast<UIWidgetGachaDraw*>(widget)) pool->RefreshGachaDraw();
}

Task<> UIGachaSystemPanel::CheckTutorial() {
  co_await NextFrame();
  Tutorial().CheckShow("gacha", "clickClose", &m_btnClose->GetNode());
}
void UIGachaSystemPanel::OnClickCloseBtn() {
  Tutorial().FinishSmallStep("gacha", "clickClose");
  Close();
}
REGISTER(Window, UIGachaSystemPanel);
