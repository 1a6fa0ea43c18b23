#include "game/screens/common/ElementBar.h"

#include <fmt/format.h>

#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/Res.h"
#include "game/player/BagData.h"

void UIWidgetElementItem::LoadData(ElementType elementType, int number) {
  Util::Res::LoadSprite(*m_imgElementIcon, fmt::format("elementIcon_{}", EnumName(elementType)));
  m_tmpNumber->SetText(std::to_string(number));
}
REGISTER(Widget, UIWidgetElementItem);

void UIWidgetElementBar::OnCreate() { BattleControl::Instance ? LoadElementInBattle() : LoadElementData(); }
void UIWidgetElementBar::LoadElementInBattle() { Show(ContractController::Instance->AllElements()); }
void UIWidgetElementBar::LoadElementData() {
  ElementCounts counts;
  for (EquipType slot : {EquipType::Weapon, EquipType::Pet, EquipType::Necklace, EquipType::Ring})
    if (const ItemData* worn = Bag().GetCurrentEquipData(slot))
      for (ElementType element : worn->GetEquipElementType()) counts[element]++;
  Show(counts);
}
void UIWidgetElementBar::Show(const ElementCounts& counts) {
  constexpr size_t Most = 5;
  std::vector<std::pair<ElementType, int>> shown;
  for (const auto& [element, count] : counts)
    if (element != ElementType::None && shown.size() < Most) shown.emplace_back(element, count);
  size_t count = shown.size();
  m_goElementLayer->Parent()->SetActive(count > 0);
  m_listElementItem.Adjust(m_goElementLayer, count, Most,
                           [shown = std::move(shown)](UIWidgetElementItem& cell, size_t i) {
                             cell.LoadData(shown[i].first, shown[i].second);
                           });
}
REGISTER(Widget, UIWidgetElementBar);
