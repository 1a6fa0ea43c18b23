#pragma once
// Affixes as windows show them: the name with the signs of its elements, its tags, and what it does.
#include "framework/WidgetList.h"
#include "game/config/Affix.h"
#include "game/player/EquipData.h"

// What kind of affix it is. A tap explains the kind.
class UIWidgetShowType : public Widget {
 public:
  void LoadData(AffixShowType showType);

 private:
  void OnClickShowTypeBtn();
  const Config::AffixShowTypeInfo* affixShowTypeInfo = nullptr;
  Bound<Button> m_btnShowType{this, "m_btnShowType", &UIWidgetShowType::OnClickShowTypeBtn};
  Bound<Label> m_tmpShowType{this, "m_btnShowType/m_tmpShowType"};
};

class UIWidgetAffixItem : public Widget {
 public:
  void OnCreate() override;
  // An empty name, or one that the tables lack, shows an unknown affix. Both kinds of lock look the same: the affix
  // came with the item, or the player keeps it from being re-rolled. Without values it shows the ranges for that item.
  void LoadAffixData(const std::string& affixName, bool isFixedLocked, bool isManualLocked,
                     const std::vector<float>& customValueList, const Config::ItemBaseInfo& itemBaseInfo);
  void LoadTag(std::vector<AffixShowType> affixTagList);

 private:
  std::vector<UIWidgetShowType*> tags;
  Bound<Label> m_tmpAffixName{this, "root/m_goAffixName/m_tmpAffixName"};
  Bound<Node> m_goTag{this, "root/m_goAffixName/m_goTag"};
  Bound<Node> m_itemTag1{this, "root/m_goAffixName/m_goTag/m_itemTag1"};
  Bound<Node> m_itemTag2{this, "root/m_goAffixName/m_goTag/m_itemTag2"};
  Bound<Node> m_itemTag3{this, "root/m_goAffixName/m_goTag/m_itemTag3"};
  Bound<Node> m_itemTag4{this, "root/m_goAffixName/m_goTag/m_itemTag4"};
  Bound<Node> m_itemTag5{this, "root/m_goAffixName/m_goTag/m_itemTag5"};
  Bound<Label> m_tmpAffixDesc{this, "root/m_tmpAffixDesc"};
  Bound<Node> m_goUnknown{this, "root/m_goUnknown"};
};

// One row for each affix of an item, the fixed ones first.
using AffixRows = WidgetList<UIWidgetAffixItem>;
void ShowAffixes(AffixRows& rows, Node* parent, const BaseEquipData& item);
// For an item of the tables: its fixed affixes, and a row "???" for each one that will be rolled.
void ShowAffixes(AffixRows& rows, Node* parent, const Config::ItemBaseInfo& item);
