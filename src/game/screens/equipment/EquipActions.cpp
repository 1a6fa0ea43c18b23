// What the player does to equipment in the bag. Profile and wallet change before the first wait of each action, so that
// closing the window in the middle of an animation loses nothing.
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "game/common/ShowQuickTip.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/screens/equipment/UIConfirmDialogReset.h"
#include "game/screens/equipment/UIEquipPackPanel.h"
#include "game/screens/store/UISmallGiftPanel.h"

namespace {
void ShowNotEnoughTip() { ShowQuickTip("UIQuickTips:ResNotEnough"); }

bool Pay(ResPrice price) {
  ResData& wallet = Resources();
  if (wallet.GetRes(price.type) < price.amount) return false;
  wallet.UseRes(price.type, price.amount);
  return true;
}
}  // namespace

void AnnounceIfWorn(const ItemData& item) {
  BagData& bag = Bag();
  if (bag.GetCurrentEquipData(item.GetItemBaseTypeInfo().EquipType) == &item) bag.EquipItem(item.itemId);
}

void UIEquipPackPanel::OnClickEquipBtn() {
  FinishSmallStep("clickEquip");
  if (CurrentChosenItem == NoItem || CurrentChosenItem == CurrentEquipItem) return;
  Audio::PlayInterface("sfx_ui_equipment");
  Bag().EquipItem(CurrentChosenItem);
  RefreshAll();
}

void UIEquipPackPanel::OnClickItemLockBtn() {
  const EquipData* item = ShownItem();
  if (!item) return;
  Bag().LockEquipById(item->itemId, !item->isLocked);
  RefreshAllItem();
}

// ---- Levels

Task<> UIEquipPackPanel::OnClickLevelUpBtn() {
  Ref<EquipData> item = Bag().GetEquipData(CurrentChosenItem);
  if (IsLevelUpAniPlaying || !item || !item->CanLevelUp()) co_return;
  if (!Pay(item->GetLevelUpPrice())) {
    ShowNotEnoughTip();
    UISmallGiftPanel::ShowBreakPackage();
    co_return;
  }
  item->EquipLevelUp(true);
  AnnounceIfWorn(*item);
  RefreshLevelUpData();
  m_btnBreakThrough->GetNode().SetActive(false);  // turns up after the animation
  co_await PlayLevelUp();
  if (!item || item->itemId != CurrentChosenItem) co_return;
  if (item->CanBreakThrough()) Animator::PlayOn(m_goEquipLevelUp, "Switch");
  m_btnLevelMax->GetNode().SetActive(item->CanOneKeyStrengthen());
}

Task<> UIEquipPackPanel::OnClickBreakThroughBtn() {
  EquipData* item = Bag().GetEquipData(CurrentChosenItem);
  if (IsLevelUpAniPlaying || !item || !item->CanBreakThrough()) co_return;
  if (!Pay(item->GetBreakThroughPrice())) {
    UISmallGiftPanel::ShowBreakPackage();
    ShowNotEnoughTip();
    co_return;
  }
  item->EquipBreakThrough(true);
  AnnounceIfWorn(*item);
  co_await PlayLevelUp();
}

Task<> UIEquipPackPanel::PlayLevelUp() {
  IsLevelUpAniPlaying = true;
  Audio::PlayInterface("sfx_ui_upgrade");
  Animator::PlayOn(m_goEquipLevelUp, "LevelUp");
  co_await Delay(0.4);
  IsLevelUpAniPlaying = false;
  RefreshAllItem();
}

void UIEquipPackPanel::OnClickLevelMaxBtn() {
  EquipData* item = Bag().GetEquipData(CurrentChosenItem);
  if (!item) return;
  item->OneKeyStrengthen();
  Audio::PlayInterface("sfx_ui_upgrade");
  AnnounceIfWorn(*item);
  RefreshAllItem();
}

void UIEquipPackPanel::OnClickItemResetBtn() {
  const EquipData* item = ShownItem();
  if (!item) return;
  const auto okAction = [panel = Ref(this), itemId = item->itemId] {
    if (const EquipData* reset = Bag().GetEquipData(itemId)) AnnounceIfWorn(*reset);
    if (!panel) return;
    panel->RefreshAllItem();
    panel->RefreshRecycleData();  // it may be among those that are picked
  };
  ShowConfirmDialogReset("UIEquipPackPanel:ResetTitle", "UIEquipPackPanel:ResetDesc", okAction, {},
                         "UIEquipPackPanel:ResetBtn", "", item->itemId);
}

void UIEquipPackPanel::OnClickItemModificationBtn() {
  if (CurrentChosenItem == NoItem) return;
  FinishSmallStep("clickRemakeBtn");
  Windows::Show("UIAffixReformPanel", CurrentChosenItem);
}

// ---- Salvage

void UIEquipPackPanel::BreakItemToggled(int itemId) {
  CurrentChosenItem = itemId;
  RefreshAllItem();
}
void UIEquipPackPanel::OnClickBatchBreakBtn() {
  if (IsBreakMode || IsPlayAni) return;
  ShowRecycle(CurrentEquipType, [panel = Ref(this)] {
    if (panel) panel->ShowNewItems();
  });
}
