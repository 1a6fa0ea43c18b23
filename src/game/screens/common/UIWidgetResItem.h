#pragma once
// How much of a resource the player has, in the bars on top of windows.
#include "framework/Widget.h"

enum class ResType;

class UIWidgetResItem : public Widget {
 public:
  static void CreateResItem(Widget& root, Node& parent, ResType resType) {
    if (auto* item = root.CreateWidgetUnder<UIWidgetResItem>(&parent)) item->InitByResType(resType);
  }
  void InitByResType(ResType resType);

 private:
  void ShowNumber();
  ResType _resType{};
  Bound<Image> m_imgResIcon{this, "m_imgResIcon"};
  Bound<Label> m_tmpResNumber{this, "m_tmpResNumber"};
};

// Energy, with the limit up to which it recovers.
class UIWidgetResItemEnergy : public UIWidgetResItem {
 public:
  static void CreateResItem(Widget& root, Node& parent) { root.CreateWidgetUnder<UIWidgetResItemEnergy>(&parent); }
  void OnCreate() override;

 private:
  void ShowMax();
  Bound<Label> m_tmpResNumberMax{this, "m_tmpResNumberMax"};
};
