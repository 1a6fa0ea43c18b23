#pragma once
// An effect in a window: plays once in the middle of its place, above all windows, and takes itself away.
//
//   CreateWidgetUnder<UIParticle>(m_imgIcon, "fx_once_ui_burst");
#include "framework/Widget.h"

class UIParticle : public Widget {
 public:
  void OnCreate() override;
};
