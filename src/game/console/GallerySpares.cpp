// Shows what no window of the game uses, in a battle: contracts to read, tiers of cards, a cell for what comes back
// from salvaging, a list that takes several choices, and a burst.
#include "framework/Windows.h"
#include "game/config/ResType.h"
#include "game/screens/battle/CardParts.h"
#include "game/screens/battle/ContractWidgets.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIParticle.h"

namespace {
class GallerySpares : public Window {
 public:
  void OnCreate() override {
    std::vector<const Config::CardDataBase*> contracts;
    for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList())
      if (card.CardType == CardType::Contract && contracts.size() < 3) contracts.push_back(&card);
    cards.Adjust(m_cards, contracts.size(), 1, [contracts](UIWidgetContractCardItemActive& item, size_t i) {
      item.InitByData(*contracts[i]);
      item.DelayShow(0.05f * static_cast<float>(i));
    });
    CreateWidgetUnder<UIWidgetSimpleResRecycleItem>(m_cells)->SetResData(ResType::Screw, 120);
    tiers.Adjust(m_tiers, 4, 4, [](UIWidgetCardTire& item, size_t i) { item.ShowTire(static_cast<Tire>(i + 1)); });
    CreateWidgetUnder<UIParticle>(m_cells, "fx_once_ui_burst");
  }

 private:
  WidgetList<UIWidgetContractCardItemActive> cards{this};
  WidgetList<UIWidgetCardTire> tiers{this};
  Bound<Node> m_cards{this, "cards"};
  Bound<Node> m_tiers{this, "tiers"};
  Bound<Node> m_cells{this, "cells"};
};
REGISTER(Window, GallerySpares);
}  // namespace
