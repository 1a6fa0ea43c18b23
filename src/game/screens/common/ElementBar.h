#pragma once
// An element and how many of it there are; contracts count them.
#include "framework/WidgetList.h"

enum class ElementType;

class UIWidgetElementItem : public Widget {
 public:
  void LoadData(ElementType elementType, int number);

 private:
  Bound<Image> m_imgElementIcon{this, "m_imgElementIcon"};
  Bound<Label> m_tmpNumber{this, "m_tmpNumber"};
};

// The element counts of the hero's equipment, in slot order; in a battle, those of its whole side. Shows at most five.
class UIWidgetElementBar : public Widget {
 public:
  void OnCreate() override;
  void LoadElementData();
  void LoadElementInBattle();

 private:
  using ElementCounts = OrderedMap<ElementType, int>;
  void Show(const ElementCounts& counts);
  WidgetList<UIWidgetElementItem> m_listElementItem{this};
  Bound<Node> m_goElementLayer{this, "root/m_goElementLayer"};
};
