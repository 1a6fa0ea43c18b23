#pragma once
// The tab of the upgrade window for permanent upgrades of all towers: attack and health, by level, and their unlocks.
#include "framework/Widget.h"

class UIWidgetTowerUpgradeItem;

class UIWidgetTowerUpgradeSystem : public Widget {
 public:
  void OnCreate() override;
  void Refresh();  // when it is shown again: hidden rows miss the animation event that updates them

 private:
  UIWidgetTowerUpgradeItem *atkTowerUpgradeItem = nullptr, *hpTowerUpgradeItem = nullptr;
  Bound<Node> m_itemAtkUpgrade{this, "m_itemAtkUpgrade"};
  Bound<Node> m_itemHpUpgrade{this, "m_itemHpUpgrade"};
  Bound<Node> m_itemUpgradeContent{this, "m_goTowerUnlock/m_goScroll/Viewport/m_itemUpgradeContent"};
};
