#pragma once
// How many of each element somebody has: they count for contracts.
#include "framework/WidgetList.h"
#include "game/config/Enums.h"

class UIWidgetElementItem : public Widget {
 public:
  void LoadData(ElementType elementType, int number);

 private:
  Bound<Image> m_imgElementIcon{this, "m_imgElementIcon"};
  Bound<Label> m_tmpNumber{this, "m_tmpNumber"};
};

// How many of each element the hero wears, in the order of his slots; in a battle, how many all on his side have
// together. Five fit.
class UIWidgetElementBar : public Widget {
 public:
  void OnCreate() override;
  void LoadElementData();

 private:
  using ElementCounts = OrderedMap<ElementType, int>;
  void LoadElementInBattle();
  void Show(const ElementCounts& counts);
  WidgetList<UIWidgetElementItem> m_listElementItem{this};
  Bound<Node> m_goElementLayer{this, "root/m_goElementLayer"};
};
