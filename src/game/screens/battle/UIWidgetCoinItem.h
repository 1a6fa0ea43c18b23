#pragma once
// The gold of the battle, in a corner of a window that asks for some.
#include "framework/Widget.h"

class UIWidgetCoinItem : public Widget {
 public:
  static void CreateCoinItem(Widget& root, Node& parent) { root.CreateWidgetUnder<UIWidgetCoinItem>(&parent); }
  void OnCreate() override;

 private:
  void Refresh();
  Bound<Label> m_tmpResNumber{this, "m_tmpResNumber"};
};
