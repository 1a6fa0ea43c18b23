#pragma once
// Parts of the equipment bag. The sort choice is also used for pets and eggs.
#include "game/config/GlobalConfig.h"
#include "game/screens/equipment/SalvageWindow.h"

enum class AttributeType;
class UIEquipPackPanel;

// A cell of the bag's grid. A tap chooses the item, or picks it for salvage.
class UIWidgetItemSlot : public SalvageCell {
 public:
  void InitByData(const EquipData& itemData);
  void RefreshStatus() override;

 private:
  UIEquipPackPanel& Panel() const;
  void OnClickTireBgBtn();
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetItemSlot::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goEquipped{this, "m_goEquipped"};
  Bound<Label> m_tmpRank{this, "m_goRank/Image/m_tmpRank"};
  Bound<Label> m_tmpLevel{this, "m_goRank/m_tmpLevel"};
  Bound<Node> m_goNew{this, "m_goNew"};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Node> m_goSeniorIcon{this, "m_goSeniorIcon"};
  Bound<Node> m_goBreakSelected{this, "m_goBreakSelected"};
  Bound<Node> m_goSelected{this, "m_goSelected"};
};

// The item worn in one slot. A tap shows all items for that slot.
class UIWidgetEquippedItem : public Widget {
 public:
  void InitDataByEquipType(EquipType equipType);
  void RefreshStatus();

 private:
  UIEquipPackPanel& Panel() const;
  void OnClickUnselectBgBtn();
  Task<> DelayCheckTutorial();
  EquipType _equipType = EquipType::None;
  Bound<Node> m_goUnlockLayer{this, "root/m_goUnlockLayer"};
  Bound<Node> m_goSelectdBg{this, "root/m_goUnlockLayer/m_goSelectdBg"};
  Bound<Button> m_btnUnselectBg{this, "root/m_goUnlockLayer/m_btnUnselectBg",
                                &UIWidgetEquippedItem::OnClickUnselectBgBtn};
  Bound<Image> m_imgTireBg{this, "root/m_goUnlockLayer/m_imgTireBg"};
  Bound<Image> m_imgItemIcon{this, "root/m_goUnlockLayer/m_imgTireBg/m_imgItemIcon"};
  Bound<Node> m_goLocked{this, "root/m_goLocked"};
  Bound<Label> m_tmpEquipType{this, "root/m_goEquipType/m_tmpEquipType"};
  Bound<Node> shape{this, "root/m_goEquipType/m_tmpEquipType/shape"};  // of what belongs into the empty slot
};

// The sort order of a list, on the node of its Dropdown.
class UIWidgetEquipSort : public Widget {
 public:
  void InitSort(bool isPet);
  SortType CurrentSortType = SortType::Rank;
  CallbackList<> OnSortChange{"OnSortChange"};

 private:
  std::vector<SortType> enableSortTypes;
};

// An attribute of the hero on the island, as it is now.
class UIWidgetAttributeItem : public Widget {
 public:
  void InitAtt(AttributeType attributeType);
  void UpdateData();

 private:
  void OnPropertyChanged(const AttributeType& attributeType);
  AttributeType m_attributeType{};
  const Config::AttributeConfig* _config = nullptr;
  Bound<Image> m_imgAttrIcon{this, "m_imgAttrIcon"};
  Bound<Label> m_tmpAttName{this, "m_tmpAttName"};
  Bound<Label> m_tmpAttValue{this, "m_tmpAttValue"};
};
