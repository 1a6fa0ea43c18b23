#pragma once
// The tab of the upgrade window that makes all towers stronger for good: attack and health, level by level, and what
// towers will still learn.
#include "framework/Widget.h"

class UIWidgetTowerUpgradeItem;

class UIWidgetTowerUpgradeSystem : public Widget {
 public:
  void OnCreate() override;
  void Refresh();  // when it is shown again: hidden rows miss the moment at which their new level appears

 private:
  UIWidgetTowerUpgradeItem *atkTowerUpgradeItem = nullptr, *hpTowerUpgradeItem = nullptr;
  Bound<Node> m_itemAtkUpgrade{this, "m_itemAtkUpgrade"};
  Bound<Node> m_itemHpUpgrade{this, "m_itemHpUpgrade"};
  Bound<Node> m_itemUpgradeContent{this, "m_goTowerUnlock/m_goScroll/Viewport/m_itemUpgradeContent"};
};
