#pragma once
// Bosses on the field, as the battle's windows see them.
#include <vector>

#include "ui/Graphics.h"

class EntityTargetable;

std::vector<EntityTargetable*> BossesOnField();  // alive, in the order of their arrival

// Fades a part of the battle's upper left, all of them together, while a boss stands behind any of them.
class FadesBeforeBosses : public CanvasGroup {
 public:
  void Update() override;
};
