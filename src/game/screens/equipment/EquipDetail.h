#pragma once
// The details of one piece of equipment: parts of the bag, and a card for windows that preview it.
#include "game/config/GlobalConfig.h"
#include "game/screens/equipment/AffixRows.h"

// The name of a suit and how many of its pieces the player wears. A tap shows the suit.
class UIWidgetMainValueSuit : public Widget {
 public:
  void ShowSuitInfo(int suitId);  // hides itself for 0 and for a suit that the tables lack

 private:
  void OnClickSuitBtn();
  int _suitId = 0;
  Bound<Button> m_btnSuit{this, "m_btnSuit", &UIWidgetMainValueSuit::OnClickSuitBtn};
  Bound<Label> m_tmpSuitName{this, "m_tmpSuitName"};
  Bound<Label> m_tmpSuitNumber{this, "m_tmpSuitNumber"};
};
int GetWornPieceCount(int suitId);

// A value in its attribute's format: 5 % or 1.2.
std::string AttributeText(const Config::AttributeConfig& config, float value);

// Name, kind, picture, rank and level of an item, on the node that holds them.
class ItemHeading : public Widget {
 public:
  void Show(const Config::ItemBaseInfo& item, const std::string& level);

 private:
  Bound<Label> m_tmpItemName{this, "m_tmpItemName"};
  Bound<Label> m_tmpItemType{this, "m_tmpItemType"};
  Bound<Image> m_imgTireBg{this, "equip/m_imgTireBg"};
  Bound<Image> m_imgHead{this, "head/m_imgHead"};
  Bound<Image> m_imgItemIcon{this, "equip/m_imgItemIcon"};
  Bound<Label> m_tmpRank{this, "equip/m_goRank/Image/m_tmpRank"};
  Bound<Label> m_tmpLevel{this, "equip/m_goRank/m_tmpLevel"};
};

// Attack of a weapon, health and a critical value of the others, on the node that holds both lines; those that an item
// lacks are hidden.
class MainValues : public Widget {
 public:
  void Show(EquipType type, const EquipStats& stats);

 private:
  Bound<Node> m_goMainValue{this, "m_goMainValue"};
  Bound<Label> m_tmpAttrName{this, "m_goMainValue/m_tmpAttrName"};
  Bound<Label> m_tmpAttrValue{this, "m_goMainValue/m_tmpAttrValue"};
  Bound<Node> m_goMainValue2{this, "m_goMainValue2"};
  Bound<Label> m_tmpAttrName2{this, "m_goMainValue2/m_tmpAttrName2"};
  Bound<Label> m_tmpAttrValue2{this, "m_goMainValue2/m_tmpAttrValue2"};
};

class UIWidgetExchangeEquipDetail : public Widget {
 public:
  void OnCreate() override;
  // Shows item `itemId` of the bag (a running id), or if that is 0, item `refItemId` of the tables.
  void LoadData(int itemId, int refItemId);
  void LoadMadeDetail(int itemId) { LoadData(itemId, 0); }
  void LoadMysteryDetail(int refItemId) { LoadData(0, refItemId); }
  void HideAffixTipBtn() { m_btnAffixTip->GetNode().SetActive(false); }

 private:
  void OnItemTypeClick();
  void OnClickAffixTipBtn();
  int _refItemId = 0;
  ItemHeading* heading = nullptr;
  MainValues* mainValues = nullptr;
  UIWidgetMainValueSuit* _suitWidget = nullptr;
  AffixRows affixList{this};
  Bound<Node> m_goDetail{this, "m_goDetail"};
  Bound<Button> m_btnItemType{this, "m_goDetail/m_tmpItemType", &UIWidgetExchangeEquipDetail::OnItemTypeClick};
  Bound<Label> m_tmpLevelTitle{this, "m_goDetail/equip/m_goRank/m_tmpLevelTitle"};
  Bound<Node> m_itemMainValueSuit{this, "m_goDetail/m_itemMainValueSuit"};
  Bound<Node> affixLayer{this, "m_goDetail/affixLayer"};
  Bound<Node> m_itemAffixLayer{this, "m_goDetail/affixLayer/Scroll View/Viewport/m_itemAffixLayer"};
  Bound<Button> m_btnAffixTip{this, "m_goDetail/m_btnAffixTip", &UIWidgetExchangeEquipDetail::OnClickAffixTipBtn};
};

// Explains the kind of an item beside a control; does nothing for a kind without a text.
void ShowItemTypeDetail(const Config::ItemBaseInfo& item, RectTransform& beside);
