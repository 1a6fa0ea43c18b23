#include "game/screens/growth/PetWidgets.h"

#include "base/Contains.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/Text.h"
#include "game/player/AffixUtil.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/growth/UIPetPanel.h"

static bool IsFollowing(int petId) { return Bag().EquippedItems.Get(EquipType::Pet) == petId; }

// ---- The list

UIPetPanel& UIWidgetPetItemSlot::Panel() const { return *FindOwner<UIPetPanel>(); }

void UIWidgetPetItemSlot::InitByData(const PetData& pet) {
  itemId = pet.itemId;
  const Config::ItemBaseInfo& item = pet.GetItemBaseInfo();
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
  Util::Res::LoadSprite(*m_imgItemIcon, pet.GetPetBaseInfo().PetIcon.value_or(""));
  m_textRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
  m_goSeniorIcon->SetActive(pet.IsPaidItem());
  RefreshStatus();
}

void UIWidgetPetItemSlot::RefreshStatus() {
  const PetData* pet = Bag().GetPetData(itemId);
  if (!pet) return;
  const UIPetPanel& panel = Panel();
  bool stays = panel.IsMergeMode && panel.BasePetId == itemId, isUsed = panel.IsMergeMode && panel.UsePetId == itemId;
  m_goLock->SetActive(pet->isLocked);
  m_goEquipped->SetActive(IsFollowing(itemId));
  m_goNew->SetActive(pet->isNew && !panel.IsMergeMode);
  m_goSelected->SetActive(panel.IsMergeMode ? stays || isUsed : panel.CurrentChosenPetId == itemId);
  m_goMergeMode->SetActive(stays || isUsed);
  m_goMerge1->SetActive(stays);
  m_goMerge2->SetActive(isUsed);
  m_goBreakSelected->SetActive(panel.breakItemList.Contains(itemId));
}

void UIWidgetPetItemSlot::OnClickTireBgBtn() {
  UIPetPanel& panel = Panel();
  if (panel.AniLocking) return;
  if (panel.IsBreakMode) return panel.ToggleBreakItem(itemId);
  if (panel.IsMergeMode) return panel.AskForUsePet(itemId, GetRect().ScreenRect().Center());
  panel.ChoosePet(itemId);
}
REGISTER(Widget, UIWidgetPetItemSlot);

// ---- An affix

void UIWidgetPetAffix::OnCreate() {
  affix = CreateWidget<UIWidgetAffixItem>(itemAffix);
  OnPetAffixSelect.Add<&UIWidgetPetAffix::RefreshSelectState>(this);
}

void UIWidgetPetAffix::LoadAffixData(int index, const std::string& affixName, const PetData& pet) {
  petId = pet.itemId;
  _index = index;
  _isFixed = pet.IsFixedAffix(affixName);
  affix->LoadAffixData(affixName, _isFixed, false, pet.GetCustomValues(affixName), pet.GetItemBaseInfo());
  m_btnSelect->GetNode().Get<Box>()->SetEnabled(FindOwner<UIPetPanel>()->IsMergeMode);
  SetEnable(true);
  RefreshSelectState();
}

void UIWidgetPetAffix::SetEnable(bool isEnabled) {
  isEnableChoose = isEnabled;
  m_goDisabled->SetActive(!isEnabled);
}

void UIWidgetPetAffix::RefreshSelectState() {
  const UIPetPanel& panel = *FindOwner<UIPetPanel>();
  m_goSelected->SetActive(panel.IsMergeMode && ((petId == panel.BasePetId && _index == panel.BasePetAffixIndex) ||
                                                (petId == panel.UsePetId && _index == panel.UsePetAffixIndex)));
}

void UIWidgetPetAffix::OnClickSelectBtn() {
  UIPetPanel& panel = *FindOwner<UIPetPanel>();
  if (!panel.IsMergeMode || (panel.AniLocking && panel.UsePetId)) return;  // not while they are mixed
  if (_isFixed) return ShowQuickTip("UIAffixReformPanel:lock_inherent");
  if (!isEnableChoose) return ShowQuickTip("UIQuickTips:AffixLocked");
  panel.SelectAffix(petId, _index);
  Audio::PlayInterface("sfx_player_experience");
}
REGISTER(Widget, UIWidgetPetAffix);

// ---- One pet

UIPetPanel& UIWidgetPetInfo::Panel() const { return *FindOwner<UIPetPanel>(); }

void UIWidgetPetInfo::OnCreate() { _suitWidget = CreateWidget<UIWidgetMainValueSuit>(m_itemMainValueSuit, false); }

void UIWidgetPetInfo::InitByData(const PetData* pet) {
  bool isSomebodyElse = pet && pet->itemId != petId;
  petId = pet ? pet->itemId : 0;
  for (Node* node :
       {m_itemAffixList.Get(), &m_tmpPetName->GetNode(), &m_imgPetIcon->GetNode(), m_tmpRank->GetNode().Parent()})
    node->SetActive(pet);
  nobody->SetActive(!pet);
  m_goEquipped->SetActive(pet && IsFollowing(petId));
  ShowLock(pet);
  _suitWidget->ShowSuitInfo(pet ? pet->GetSuitId() : 0);
  m_tmpAffixDesc->SetText(pet && !pet->MainAffix.empty() ? AffixUtil::GetAffixDescWithName(pet->MainAffix, {}, true)
                                                         : "");
  if (!pet) return;

  const Config::PetBaseInfo& row = pet->GetPetBaseInfo();
  const Config::ItemBaseInfo& item = pet->GetItemBaseInfo();
  m_tmpPetName->SetText(Localization::GetString(row.PetName));
  m_tmpPetName->SetColor(Util::Tire::GetEquipNameTireColor(item.Tire));
  Util::Res::LoadSprite(*m_imgPetIcon, row.PetIcon.value_or(""));
  if (isSomebodyElse) Animator::PlayOn(&m_imgPetIcon->GetNode(), "Show");
  m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));

  constexpr size_t PerFrame = 10;
  std::vector<std::string> affixes = pet->GetEquipAffix();
  size_t count = affixes.size();
  petAffixList.Adjust(m_itemAffixList, count, PerFrame,
                      [affixes = std::move(affixes), petId = petId](UIWidgetPetAffix& widget, size_t i) {
                        if (const PetData* shown = Bag().GetPetData(petId))
                          widget.LoadAffixData(static_cast<int>(i), affixes[i], *shown);
                      });
}

void UIWidgetPetInfo::ShowLock(const PetData* pet) {
  m_btnItemLock->GetNode().SetActive(pet && !Panel().IsMergeMode);
  m_goItemLock->SetActive(pet && pet->isLocked);
  m_goItemUnlock->SetActive(pet && !pet->isLocked);
}

void UIWidgetPetInfo::PlayEquipAni() {
  m_goEquipped->SetActive(true);
  Animator::PlayOn(m_goEquipped, "Equipped");
}

UIWidgetPetAffix* UIWidgetPetInfo::AffixAt(int index) const {
  auto i = static_cast<size_t>(index);
  return i < petAffixList.Count() ? petAffixList[i] : nullptr;
}

static std::string FilterTagOf(const std::string& affixName) {
  const Config::AffixBaseInfo* affix = Tables::TbAffixBaseInfo.GetOrDefault(affixName);
  return affix ? affix->FilterTag : "";
}

// No pet ever has two affixes of one kind.
void UIWidgetPetInfo::CheckAffixEnable() {
  UIPetPanel& panel = Panel();
  const PetData *pet = Bag().GetPetData(petId), *base = Bag().GetPetData(panel.BasePetId);
  if (!pet || !base) return;
  std::vector<std::string> kept;
  if (panel.BasePetAffixIndex != UIPetPanel::NoAffix) {
    kept = base->GetEquipAffix();
    kept.erase(kept.begin() + panel.BasePetAffixIndex);
    for (std::string& name : kept) name = FilterTagOf(name);
  }
  std::vector<std::string> affixes = pet->GetEquipAffix();
  for (int i = 0; i < static_cast<int>(affixes.size()); i++) {
    bool isEnabled = !Contains(kept, FilterTagOf(affixes[static_cast<size_t>(i)]));
    if (UIWidgetPetAffix* row = AffixAt(i)) row->SetEnable(isEnabled);
    if (!isEnabled && panel.UsePetAffixIndex == i) panel.UsePetAffixIndex = UIPetPanel::NoAffix;
  }
}

void UIWidgetPetInfo::OnClickItemLockBtn() {
  const PetData* pet = Bag().GetPetData(petId);
  if (!pet) return;
  Bag().LockEquipById(petId, !pet->isLocked);
  Panel().RefreshCells();
  ShowLock(pet);
}
REGISTER(Widget, UIWidgetPetInfo);
