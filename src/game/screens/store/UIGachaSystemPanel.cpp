#include "game/screens/store/UIGachaSystemPanel.h"

#include <algorithm>

#include "game/config/ResType.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/CheckGuide.h"
#include "game/screens/common/UIWidgetResItem.h"

void UIGachaSystemPanel::OnCreate() {
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::GotchaCoin);
  LoadGachaDraw();  // first: newcomers have no foil
  LoadGachaExchange();
  ShowNextWish();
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

// First the free ones, which may be out of sight, beside a wish that costs coins. Then the pool that gives only so many
// wishes: it has the best guarantees.
void UIGachaSystemPanel::ShowNextWish() {
  const UIWidgetGachaDraw *free = nullptr, *limited = nullptr;
  for (Widget* widget : Widgets()) {
    const auto* pool = dynamic_cast<UIWidgetGachaDraw*>(widget);
    if (!pool || pool->PoolData().DrawsLeft() <= 0) continue;
    if (!free && pool->IsFree()) free = pool;
    if (!limited && pool->GetGachaPoolBase().EnableDrawLimit) limited = pool;
  }
  const UIWidgetGachaDraw* next = free ? free : limited;
  if (!next) return;
  const float way = next->GetRect().ScreenRect().x - RectTransform::Of(*m_itemPoolContent).ScreenRect().x;
  m_goShopScroll->SetOffset({std::min(way, m_goShopScroll->Room().x), 0});
}

void UIGachaSystemPanel::RefreshPools() {
  for (Widget* widget : Widgets())
    if (auto* pool = dynamic_cast<UIWidgetGachaDraw*>(widget)) pool->RefreshGachaDraw();
}

Task<> UIGachaSystemPanel::CheckTutorial() {
  co_await NextFrame();
  CheckGuide("gacha", "clickClose", &m_btnClose->GetNode());
}
void UIGachaSystemPanel::OnClickCloseBtn() {
  Tutorial().FinishSmallStep("gacha", "clickClose");
  Close();
}
REGISTER(Window, UIGachaSystemPanel);
