#pragma once
// Parts of the pet window.
#include "framework/WidgetList.h"
#include "game/screens/equipment/AffixRows.h"
#include "game/screens/equipment/SalvageWindow.h"

class UIPetPanel;
class UIWidgetMainValueSuit;
struct PetData;

// A pet of the list.
class UIWidgetPetItemSlot : public SalvageCell {
 public:
  void InitByData(const PetData& pet);
  void RefreshStatus() override;

 private:
  UIPetPanel& Panel() const;
  void OnClickTireBgBtn();
  Bound<Node> m_goSelected{this, "m_goSelected"};
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetPetItemSlot::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goMergeMode{this, "m_goMergeMode"};
  Bound<Node> m_goMerge1{this, "m_goMergeMode/m_goMerge1"};  // stays
  Bound<Node> m_goMerge2{this, "m_goMergeMode/m_goMerge2"};  // is used up
  Bound<Label> m_textRank{this, "m_goRank/Image/m_textRank"};
  Bound<Node> m_goSeniorIcon{this, "m_goSeniorIcon"};
  Bound<Node> m_goNew{this, "m_goNew"};
  Bound<Node> m_goEquipped{this, "m_goEquipped"};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Node> m_goBreakSelected{this, "m_goBreakSelected"};
};

// An affix of a pet. In the mix a tap chooses it.
class UIWidgetPetAffix : public Widget {
 public:
  void OnCreate() override;
  void LoadAffixData(int index, const std::string& affixName, const PetData& pet);
  void SetEnable(bool isEnabled);  // false: the pet that stays has one of its kind

 private:
  void RefreshSelectState();
  void OnClickSelectBtn();
  int petId = 0, _index = 0;  // its place among all affixes of the pet, the fixed ones first
  bool _isFixed = false, isEnableChoose = true;
  UIWidgetAffixItem* affix = nullptr;
  Bound<Button> m_btnSelect{this, "m_btnSelect", &UIWidgetPetAffix::OnClickSelectBtn};
  Bound<Node> itemAffix{this, "m_btnSelect/itemAffix"};
  Bound<Node> m_goSelected{this, "m_goSelected"};
  Bound<Node> m_goDisabled{this, "m_goDisabled"};
};

// All about one pet.
class UIWidgetPetInfo : public Widget {
 public:
  void OnCreate() override;
  void InitByData(const PetData* pet);  // null: no pet
  void PlayEquipAni();
  void CheckAffixEnable();  // which of them the pet that stays can take over
  UIWidgetPetAffix* AffixAt(int index) const;

 private:
  UIPetPanel& Panel() const;
  void ShowLock(const PetData* pet);
  void OnClickItemLockBtn();
  int petId = 0;
  WidgetList<UIWidgetPetAffix> petAffixList{this};
  UIWidgetMainValueSuit* _suitWidget = nullptr;
  Bound<Node> m_itemAffixList{this, "affixBg/m_itemAffixList"};
  Bound<Label> m_tmpPetName{this, "petInfoRoot/name_bg/m_tmpPetName"};
  Bound<Label> m_tmpAffixDesc{this, "petInfoRoot/name_bg/m_tmpPetName/m_MainValue/m_tmpAffixDesc"};
  Bound<Image> m_imgPetIcon{this, "petInfoRoot/elf_icobg/m_imgPetIcon"};
  Bound<Node> nobody{this, "petInfoRoot/elf_icobg/nobody"};
  Bound<Node> m_goEquipped{this, "petInfoRoot/elf_icobg/m_goEquipped"};
  Bound<Button> m_btnItemLock{this, "petInfoRoot/elf_icobg/m_btnItemLock", &UIWidgetPetInfo::OnClickItemLockBtn};
  Bound<Node> m_goItemLock{this, "petInfoRoot/elf_icobg/m_btnItemLock/m_goItemLock"};
  Bound<Node> m_goItemUnlock{this, "petInfoRoot/elf_icobg/m_btnItemLock/m_goItemUnlock"};
  Bound<Label> m_tmpRank{this, "petInfoRoot/elf_icobg/rank/Image/m_tmpRank"};
  Bound<Node> m_itemMainValueSuit{this, "petInfoRoot/m_itemMainValueSuit"};
};
