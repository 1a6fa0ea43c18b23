#pragma once
// An effect in a window: plays once in the middle of its place, above all windows, and destroys itself.
//
//   CreateWidgetUnder<UIParticle>(m_imgIcon, "fx_once_ui_burst");
#include "framework/Widget.h"

class UIParticle : public Widget {
 public:
  void OnCreate() override;
};
