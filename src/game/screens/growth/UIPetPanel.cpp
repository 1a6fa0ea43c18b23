#include "game/screens/growth/UIPetPanel.h"

#include "base/Format.h"
#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/UIWidgetResItem.h"

REGISTER(Window, UIPetPanel);

void UIPetPanel::OnCreate() {
  petSort = CreateWidget<UIWidgetEquipSort>(m_itemPetSort);
  petSort->InitSort(true);
  petSort->OnSortChange.Add<&UIPetPanel::LoadPetSlotItems>(this);
  petInfoItem = CreateWidget<UIWidgetPetInfo>(m_itemPetInfo);
  basePetInfo = CreateWidget<UIWidgetPetInfo>(m_itemBasePetInfo);
  usePetInfo = CreateWidget<UIWidgetPetInfo>(m_itemUsePetInfo);
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::Soul);
  priceItem = UIWidgetSimplePriceItem::CreatePriceItem(*this, m_itemSimplePriceItem);
  SetBreakMode(false);
  ReloadItems();
  OnTutorialStateChange.Add(this, [this] { CheckTutorial(); });
  CheckTutorial();
}

// ---- The list

void UIPetPanel::LoadPetSlotItems() {
  petList.clear();
  for (const PetData* pet : Bag().GetAllPetList(petSort->CurrentSortType)) petList.push_back(pet->itemId);
  m_textTotalCount->SetText(FormatText("{0}/{1}", petList.size(), BagData::MaxEquipCount));
  m_petScrollView->Show(static_cast<int>(petList.size()), [this](Node& cell, int index) {
    const PetData* pet = Bag().GetPetData(petList[static_cast<size_t>(index)]);
    cell.SetActive(pet);
    if (pet) WidgetOn<UIWidgetPetItemSlot>(cell)->InitByData(*pet);
  });
}

void UIPetPanel::ReloadItems() {
  LoadPetSlotItems();
  ResetCurrentChoosePet();
}

// ---- The chosen pet

void UIPetPanel::ResetCurrentChoosePet() {
  const ItemData* following = Bag().GetCurrentEquipData(EquipType::Pet);
  CurrentChosenPetId = following ? following->itemId : petList.empty() ? 0 : petList.front();
  RefreshChosenPet();
}

void UIPetPanel::ChoosePet(int petId) {
  Tutorial().FinishSmallStep("pet", "clickPet1");
  CurrentChosenPetId = petId;
  Bag().SetPetOld(petId);
  RefreshChosenPet();
}

void UIPetPanel::RefreshChosenPet() {
  BagData& bag = Bag();
  const PetData* pet = bag.GetPetData(CurrentChosenPetId);
  RefreshCells();
  petInfoItem->InitByData(pet);
  bool isFollowing = pet && bag.GetCurrentEquipData(EquipType::Pet) == pet;
  m_btnFollow->interactable = pet && !isFollowing;
  m_btnMerge->interactable = pet;
  m_goEquippedBg->SetActive(isFollowing);
}

void UIPetPanel::OnClickFollowBtn() {
  if (!CurrentChosenPetId) return;
  Tutorial().FinishSmallStep("pet", "clickFollow");
  Bag().EquipItem(CurrentChosenPetId);
  Audio::PlayInterface("sfx_ui_EggPlace");
  RefreshChosenPet();
  petInfoItem->PlayEquipAni();
}

// ---- Taking apart

void UIPetPanel::ShowBreakMode() {
  for (Node* node :
       {m_goBreakMode.Get(), m_goBreakRes.Get(), &m_btnBreakDownOn->GetNode(), &m_btnConfirmBreak->GetNode()})
    node->SetActive(IsBreakMode);
  for (Button* button :
       {m_btnBreakDownOff.Get(), m_btnBatchRecycle.Get(), m_btnMerge.Get(), m_btnFollow.Get(), m_btnEgg.Get()})
    button->GetNode().SetActive(!IsBreakMode);
}
void UIPetPanel::OnClickBatchRecycleBtn() {
  if (IsBreakMode || IsPlayAni) return;
  ShowRecyclePet(false, [panel = Ref(this)] {
    if (panel) panel->ReloadItems();
  });
}

// ---- Ways out

void UIPetPanel::OnClickEggBtn() {
  Close();
  Windows::Show("UIEggPanel");
}
void UIPetPanel::OnClickCloseBtn() {
  Tutorial().FinishSmallStep("pet", "clickClose");
  Close();
}

// ---- Tutorial

Task<> UIPetPanel::CheckTutorial() {
  co_await NextFrame();
  auto guide = [](const char* smallStep, Node* control, float delay = 0.5f) {
    Tutorial().CheckShow("pet", smallStep, control, delay);
  };
  auto rowOf = [](const UIWidgetPetInfo* card) {
    const UIWidgetPetAffix* row = card->AffixAt(1);
    return row ? &row->GetNode() : nullptr;
  };
  guide("clickPet1", m_petScrollView->CellOf(0));
  guide("clickFollow", &m_btnFollow->GetNode());
  guide("clickMerge", &m_btnMerge->GetNode());
  guide("clickPet2", m_petScrollView->CellOf(1));
  guide("clickPet1Affix1", rowOf(basePetInfo), 0);
  guide("clickPet2Affix1", rowOf(usePetInfo), 0);
  guide("clickRemake", &m_btnMergeConfirm->GetNode(), 0);
  guide("clickBackToNormal", &m_btnReturn->GetNode(), 1);
  guide("clickClose", &m_btnClose->GetNode());
}
