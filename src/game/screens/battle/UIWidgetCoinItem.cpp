#include "game/screens/battle/UIWidgetCoinItem.h"

#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"

void UIWidgetCoinItem::OnCreate() {
  CoinChangeEvent.Add<&UIWidgetCoinItem::Refresh>(this);
  Refresh();
}
void UIWidgetCoinItem::Refresh() { m_tmpResNumber->SetText(std::to_string(Run().Gold)); }
REGISTER(Widget, UIWidgetCoinItem);
