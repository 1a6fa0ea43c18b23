#pragma once
#include "ui/Graphics.h"

// Fades a part of the battle's upper left, all of them together, while a boss stands behind any of them.
class FadesBeforeBosses : public CanvasGroup {
 public:
  void Update() override;
};
