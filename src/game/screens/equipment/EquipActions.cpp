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
  const EquipData *former = Bag().GetEquipData(CurrentEquipItem), *item = Bag().GetEquipData(CurrentChosenItem);
  Bag().EquipItem(CurrentChosenItem);
  RefreshAll();
  // What went into the former piece would be missed in a better find, which looks weaker at first.
  if (former && item && former->lv > 1 && former->GetResetPrice().amount == 0 &&
      former->GetItemBaseInfo().Tire < item->GetItemBaseInfo().Tire)
    OfferReset(former->itemId, "UIEquipPackPanel:ResetFormer");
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
  if (const ResPrice price = item->GetLevelUpPrice(); !Pay(price)) {
    ShowNotEnoughTip();
    UISmallGiftPanel::ShowBreakPackage(price.type);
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
  if (const ResPrice price = item->GetBreakThroughPrice(); !Pay(price)) {
    UISmallGiftPanel::ShowBreakPackage(price.type);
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
  if (const EquipData* item = ShownItem()) OfferReset(item->itemId, "UIEquipPackPanel:ResetTitle");
}
void UIEquipPackPanel::OfferReset(int itemId, const char* title) {
  const auto afterReset = [panel = Ref(this), itemId] {
    if (const EquipData* reset = Bag().GetEquipData(itemId)) AnnounceIfWorn(*reset);
    if (!panel) return;
    panel->RefreshAllItem();
    panel->RefreshRecycleData();  // it may be among those that are picked
  };
  AskToReset(itemId, afterReset, title);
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
