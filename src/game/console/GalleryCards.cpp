// Shows views of cards that no window of the game has, in a battle: contracts to read, and the tiers of cards.
#include "framework/Windows.h"
#include "game/screens/battle/CardParts.h"
#include "game/screens/battle/ContractWidgets.h"

namespace {
class GalleryCards : public Window {
 public:
  void OnCreate() override {
    std::vector<const Config::CardDataBase*> contracts;
    for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList())
      if (card.CardType == CardType::Contract && contracts.size() < 3) contracts.push_back(&card);
    cards.Adjust(m_cards, contracts.size(), 1,
                 [contracts](UIWidgetContractCardItemActive& item, size_t i) { item.InitByData(*contracts[i]); });
    tiers.Adjust(m_tiers, 4, 4, [](UIWidgetCardTire& item, size_t i) { item.ShowTire(static_cast<Tire>(i + 1)); });
  }

 private:
  WidgetList<UIWidgetContractCardItemActive> cards{this};
  WidgetList<UIWidgetCardTire> tiers{this};
  Bound<Node> m_cards{this, "cards"};
  Bound<Node> m_tiers{this, "tiers"};
};
REGISTER(Window, GalleryCards);
}  // namespace
