#pragma once
// Cells for an item with its chance, and for an affix by its name. A tap shows the details.
#include "framework/WidgetList.h"
#include "game/config/Item.h"

// As ShowItem, but suit pieces have the mark of their tier too: for comparing tiers, and for new finds.
void ShowItemTier(Image& ground, Image& icon, const Config::ItemBaseInfo& item);

class UIWidgetDrawItemProb : public Widget {
 public:
  void InitData(int itemId, float probability);  // by config id; a chance of 0 is not shown
  void InitDataForSuit(int itemId);              // among pieces of one suit: its tier and rank, by which they differ

 private:
  void OnClickTireBtn();
  int _refItemId = 0;
  Bound<Button> m_btnTire{this, "m_btnTire", &UIWidgetDrawItemProb::OnClickTireBtn};
  Bound<Image> m_imgIcon{this, "m_btnTire/m_imgIcon"};
  Bound<Label> m_tmpProb{this, "m_btnTire/m_tmpProb"};
};

class UIWidgetPoolShowAffixName : public Widget {
 public:
  void InitData(const std::string& affixName, int rank, Tire tire);  // of the item, for the explanation

 private:
  void OnClickBgBtn();
  std::string _affixName;
  int _rank = 0;
  Tire _tire = Tire::None;
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetPoolShowAffixName::OnClickBgBtn};
  Bound<Image> m_imgTire{this, "m_imgTire"};
  Bound<Label> m_tmpAffixName{this, "m_tmpAffixName"};
};

// The affixes that one of these items may have, the best ones first; those of FixedAffixPool only if `withFixedPools`.
// Affixes with the same name are shown once. The items must share one tier and rank.
using AffixNames = WidgetList<UIWidgetPoolShowAffixName>;
void ShowAllAffix(AffixNames& chips, Node* grid, const std::vector<const Config::ItemBaseInfo*>& items,
                  bool withFixedPools);
