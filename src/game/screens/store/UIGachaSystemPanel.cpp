#include "game/screens/store/UIGachaSystemPanel.h"

#include "game/config/ResType.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/UIWidgetResItem.h"

void UIGachaSystemPanel::OnCreate() {
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::GotchaCoin);
  LoadGachaDraw();  // first: newcomers have no foil
  LoadGachaExchange();
}
Task<> UIGachaSystemPanel::LoadGachaDraw() {
  for (const std::string& key : Gacha().GetEnableDrawPool())
    if (auto* pool = CreateWidgetUnder<UIWidgetGachaDraw>(m_itemPoolContent, Tables::TbGachaPoolBase.Get(key).BgPerfab))
      pool->InitGachaDrawPool(key);
  co_return;
}
Task<> UIGachaSystemPanel::LoadGachaExchange() {
  const std::vector<std::string> keys = Gacha().GetEnableExchangePool();
  return gachaExchangeList.Adjust(m_itemPoolContent, keys.size(), keys.size(),
                                  [keys](UIWidgetGachaExchange& pool, size_t i) { pool.InitExchangePool(keys[i]); });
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
