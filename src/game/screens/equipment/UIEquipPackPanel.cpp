#include "game/screens/equipment/UIEquipPackPanel.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/config/AttributeType.h"
#include "game/online/LeaderboardManager.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/screens/common/CheckGuide.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetShareBtn.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"

REGISTER(Window, UIEquipPackPanel);

void UIEquipPackPanel::OnCreate() {
  _equipSort = CreateWidget<UIWidgetEquipSort>(m_itemSort);
  _equipSort->InitSort(false);
  _equipSort->OnSortChange.Add(this, [this] { RefreshAll(); });
  skinShowItem = CreateWidget<UIWidgetSkinShowItem>(m_itemSkinItem);
  heading = CreateWidget<ItemHeading>(m_goDetail);
  mainValues = CreateWidget<MainValues>(m_goEquipLevelUp);
  mainValueSuit = CreateWidget<UIWidgetMainValueSuit>(m_itemMainValueSuit, false);
  EquippedItemWeapon = CreateWidget<UIWidgetEquippedItem>(m_itemEquippedItem1);
  EquippedItemNecklace = CreateWidget<UIWidgetEquippedItem>(m_itemEquippedItem2);
  EquippedItemRing = CreateWidget<UIWidgetEquippedItem>(m_itemEquippedItem3);
  EquippedItemWeapon->InitDataByEquipType(EquipType::Weapon);
  EquippedItemNecklace->InitDataByEquipType(EquipType::Necklace);
  EquippedItemRing->InitDataByEquipType(EquipType::Ring);
  CreateWidget<UIWidgetShareBtn>(m_itemShare);  // shares equipment unless it is told otherwise
  ElementBar = CreateWidget<UIWidgetElementBar>(m_itemElement);
  EquipChangeEvent.Add(this, [this](EquipType, int) { ElementBar->LoadElementData(); });
  ::OnSkinChange.Add(this, [this] { LoadPlayer(); });
  OnSkinRedDotStateChange.Add(this, [this](const std::string&) { skinShowItem->InitDataByCurrentSkin(); });
  GameResChangeEvent.Add<&UIEquipPackPanel::ShowLevelUpPrice>(this);  // missing resources can be bought meanwhile
  OnIapPurchased.Add<&UIEquipPackPanel::ShowNewItems>(this);          // packages may hold a weapon
  LoadPlayer();
  LoadPet();
  LoadAttributeItem();
  LoadEquipByType(CurrentEquipType);
  SetBreakMode(false);
}

// ---- The hero

Task<> UIEquipPackPanel::LoadPlayer() {
  skinShowItem->InitDataByCurrentSkin();
  ShowWorn(*m_imgSkinBg, ItemType::Bg);
  ShowWorn(*m_imgTitle, ItemType::Title);
  std::string name = co_await LeaderboardManager::Instance().GetUserNicknameAsync();
  m_textNickName->SetText(name);
  m_textNickName->GetNode().SetActive(!name.empty());
}

void UIEquipPackPanel::LoadPet() {
  bool isOpen = Unlocks().GetFeatureState("petSystem") == FeatureState::Available;
  auto* pet = dynamic_cast<PetData*>(Bag().GetCurrentEquipData(EquipType::Pet));
  m_textEquipTypePet->SetText(Localization::GetString("EquipType:Pet"));
  m_goPetLock->SetActive(!isOpen);
  m_imgPetIcon->GetNode().SetActive(isOpen && pet);
  petShape->SetActive(!isOpen || !pet);
  if (pet) Util::Res::LoadSprite(*m_imgPetIcon, pet->GetPetBaseInfo().PetIcon.value_or(""));
}

void UIEquipPackPanel::LoadAttributeItem() {
  using enum AttributeType;
  for (AttributeType type : {atk, hp, moveSpeed, critRate, critDmgRatio, defense})
    if (auto* row = CreateWidgetUnder<UIWidgetAttributeItem>(m_itemAttributeList)) row->InitAtt(type);
}

// ---- The grid

void UIEquipPackPanel::LoadEquipByType(EquipType equipType) {
  const ItemData* worn = Bag().GetCurrentEquipData(equipType);
  CurrentEquipItem = CurrentChosenItem = worn ? worn->itemId : NoItem;
  m_goChooseArrow1->SetActive(equipType == EquipType::Necklace);
  m_goChooseArrow2->SetActive(equipType == EquipType::Weapon);
  m_goChooseArrow3->SetActive(equipType == EquipType::Ring);
  LoadEquipItems();
  if (equipType == EquipType::Necklace)
    CheckGuideToItem("equipNecklace", "clickFirstNecklace", *m_itemScrollView, itemList, BagData::FirstNecklace);
  if (equipType == EquipType::Ring && !itemList.empty()) {  // the worn one, else the first
    const ItemData* ring = worn ? worn : Bag().GetEquipData(itemList.front());
    CheckGuideToItem("equipRing", "clickFirstRing", *m_itemScrollView, itemList, ring->refItemId);
  }
}

void UIEquipPackPanel::LoadEquipItems() {
  itemList.clear();
  for (const EquipData* item : Bag().GetAllEquipList(CurrentEquipType, _equipSort->CurrentSortType))
    itemList.push_back(item->itemId);
  m_textTotalCount->SetText(FormatText("{0}/{1}", itemList.size(), BagData::MaxEquipCount));
  m_itemScrollView->Show(static_cast<int>(itemList.size()), [this](Node& cell, int index) {
    const EquipData* item = Bag().GetEquipData(itemList[static_cast<size_t>(index)]);
    cell.SetActive(item);
    if (item) WidgetOn<UIWidgetItemSlot>(cell)->InitByData(*item);
  });
}

void UIEquipPackPanel::ShowNewItems() {
  LoadEquipItems();
  RefreshAllItem();
}
void UIEquipPackPanel::RefreshAll() {
  LoadEquipByType(CurrentEquipType);
  RefreshAllItem();
}
void UIEquipPackPanel::RefreshAllItem() {
  RefreshCells();
  for (UIWidgetEquippedItem* slot : {EquippedItemWeapon, EquippedItemRing, EquippedItemNecklace}) slot->RefreshStatus();
  LoadCurrentItemDetail();
}

void UIEquipPackPanel::ShowBreakMode() {
  bool canRemake = Unlocks().IsUseUnlock("remakeSystem");
  for (Node* node : {m_goBreakMode.Get(), m_goBreakRes.Get(), &m_btnBreakOn->GetNode(), &m_btnConfirmBreak->GetNode()})
    node->SetActive(IsBreakMode);
  m_btnResPack->GetNode().SetActive(!IsBreakMode);
  for (Button* button : {m_btnBreakOff.Get(), m_btnBatchBreak.Get()})
    button->GetNode().SetActive(!IsBreakMode && canRemake);
  LoadCurrentItemDetail();
}

// ---- The chosen item

EquipData* UIEquipPackPanel::ShownItem() const {
  int id = CurrentChosenItem == NoItem ? CurrentEquipItem : CurrentChosenItem;
  return Bag().GetEquipData(id);
}

void UIEquipPackPanel::LoadCurrentItemDetail() {
  if (!Bag().GetEquipData(CurrentChosenItem)) CurrentChosenItem = CurrentEquipItem;  // it was taken apart
  const EquipData* item = ShownItem();
  bool canRemake = Unlocks().IsUseUnlock("remakeSystem");
  m_goDetail->SetActive(item);
  m_goEquipLevelUp->SetActive(item);
  m_btnEquip->GetNode().SetActive(item && !IsBreakMode);
  m_btnItemLock->GetNode().SetActive(item && !IsBreakMode);
  m_btnItemModification->GetNode().SetActive(item && !IsBreakMode && canRemake);
  if (!item) {
    CurrentChosenItem = NoItem;
    return;
  }
  const Config::ItemBaseInfo& row = item->GetItemBaseInfo();
  shareEquipName = Localization::GetString(item->GetItemBaseTypeInfo().ItemShowName);
  heading->Show(row, FormatText("{0}/{1}", item->lv, item->GetMaxLevel()));
  mainValues->Show(item->GetItemBaseTypeInfo().EquipType, item->Stats());
  mainValueSuit->ShowSuitInfo(row.EquipName_Ref ? row.EquipName_Ref->SuitId : 0);
  RefreshLevelUpData();
  // Of the details. The buttons below are hidden during salvage.
  const float foot = IsBreakMode && !m_goLevelFull->IsActive() ? 32 : 252;
  constexpr float SuitHeight = 68;
  mainValueSuit->GetRect().SetAt({0, -foot});
  RectTransform::Of(*m_itemAffixLayer->Parent())
      .SetMargin({28, 310, 20, foot + 2 + (mainValueSuit->IsVisible() ? SuitHeight : 0)});
  m_goItemLock->SetActive(item->isLocked);
  m_goItemUnlock->SetActive(!item->isLocked);
  m_btnEquip->interactable = item->itemId != CurrentEquipItem;
  ShowAffixes(affixList, m_itemAffixLayer, *item);
  if (std::exchange(detailedItem, item->itemId) != item->itemId)
    m_itemAffixLayer->Parent()->Get<ScrollView>()->SetOffset({});
  CheckClickEquipTutorial();
}

void UIEquipPackPanel::RefreshLevelUpData() {
  const EquipData* item = Bag().GetEquipData(CurrentChosenItem);
  bool isBreakThrough = item && item->CanBreakThrough(), isLevelUp = item && item->CanLevelUp();
  m_goConsumeItem->SetActive((isBreakThrough || isLevelUp) && !IsBreakMode);
  m_btnBreakThrough->GetNode().SetActive(isBreakThrough);
  m_btnLevelUp->GetNode().SetActive(isLevelUp);
  m_btnLevelMax->GetNode().SetActive(false);
  m_goLevelFull->SetActive(item && !isBreakThrough && !isLevelUp);
  m_btnItemReset->GetNode().SetActive(item && item->lv > 1);
  ShowLevelUpPrice();
}

void UIEquipPackPanel::ShowLevelUpPrice() {
  const EquipData* item = Bag().GetEquipData(CurrentChosenItem);
  if (!item || (!item->CanBreakThrough() && !item->CanLevelUp())) return;
  ResPrice price = item->CanBreakThrough() ? item->GetBreakThroughPrice() : item->GetLevelUpPrice();
  int have = Resources().GetRes(price.type);
  Util::Res::LoadSprite(*m_imgConsumeResIcon, ResData::GetResIcon(price.type));
  const char* text = have < price.amount ? "<color=red>{0}</color>/{1}" : "<color=#69FF80>{0}</color>/{1}";
  m_tmpConsumeResNumber->SetText(FormatText(text, have, price.amount));
}

void UIEquipPackPanel::OnSubTypeBtnClick() {
  if (const EquipData* item = ShownItem())
    ShowItemTypeDetail(item->GetItemBaseInfo(), RectTransform::Of(m_btnItemType->GetNode()));
}

// ---- Ways out

void UIEquipPackPanel::OnClickCloseBtn() {
  FinishSmallStep("clickClose");
  Close();
}
void UIEquipPackPanel::OnClickPetBtn() {
  if (Unlocks().GetFeatureState("petSystem") != FeatureState::Available) return;
  Close();
  Windows::Show("UIPetPanel");
}
void UIEquipPackPanel::OnClickResPackBtn() { Windows::Show("UIResPackPanel"); }

// ---- Tutorial

void UIEquipPackPanel::FinishSmallStep(const char* smallStep) {
  for (const char* bigStep : {"equipNecklace", "equipRing"}) Tutorial().FinishSmallStep(bigStep, smallStep);
}
Task<> UIEquipPackPanel::CheckClickEquipTutorial() {
  co_await NextFrame();
  if (CurrentChosenItem != NoItem && CurrentChosenItem == CurrentEquipItem)  // worn already: nothing to tap
    FinishSmallStep("clickEquip");
  for (const char* bigStep : {"equipNecklace", "equipRing"})
    Tutorial().CheckShow(bigStep, "clickClose", &m_btnClose->GetNode());
  if (CurrentEquipType == EquipType::Necklace)
    Tutorial().CheckShow("equipNecklace", "clickEquip", &m_btnEquip->GetNode());
  if (CurrentEquipType != EquipType::Ring) co_return;
  Tutorial().CheckShow("equipRing", "clickRemakeBtn", &m_btnItemModification->GetNode());
  Tutorial().CheckShow("equipRing", "clickEquip", &m_btnEquip->GetNode());
}
