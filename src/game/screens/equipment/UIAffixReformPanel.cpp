// Re-rolls the random affixes of one piece of equipment. The player may lock some of them for a higher price; the new
// ones stand beside the old ones until accepted or refused. Argument: the item's running id.
#include <algorithm>

#include "base/Format.h"
#include "base/Random.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorEvent.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/CloudBackend.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/equipment/CostCells.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/equipment/UIEquipPackPanel.h"
#include "game/screens/store/UISmallGiftPanel.h"

namespace {
class UIWidgetAffixReformItem;

class UIAffixReformPanel : public Window {
 public:
  void OnCreate() override;
  void OnDestroy() override;
  EquipData* Item() const { return Bag().GetEquipData(_equipId); }  // null once it is gone
  void UpdatePrice();

 private:
  static constexpr size_t RowCount = 5;
  static constexpr int lockPriceList[] = {1, 3, 5, 10};  // LockStone for 1, 2, 3 and 4 or more locked affixes

  void LoadEquipBaseData(const EquipData& item);
  void UpdateRows();
  void UpdateBtnState();
  Task<> CheckTutorial();
  void FinishSmallStep(const char* step) { Tutorial().FinishSmallStep("equipRing", step); }
  bool CanPay() const;
  void GiveUp();

  Task<> OnClickReformBtn();
  void OnClickSureBtn();
  void OnClickGiveUpBtn();
  void OnClickCloseBtn();
  void OnClickAffixTipBtn() { ShowMadeEquipPanel(_equipId); }

  int _equipId = 0;
  bool isBusy = false;  // while a re-roll waits for the cloud
  ResAmounts realResNeedDict;
  WidgetList<UIWidgetAffixReformItem> reformItems{this};
  UIWidgetConsumePanel* _uiWidgetConsumePanel = nullptr;
  Bound<Node> details{this, "Details/m_goDetail/equipLayer/equip"};
  Bound<Node> m_itemMainValueSuit{this, "Details/m_goDetail/equipLayer/equip/m_itemMainValueSuit"};
  Bound<Button> m_btnAffixTip{this, "Details/m_goDetail/equipLayer/equip/m_btnAffixTip",
                              &UIAffixReformPanel::OnClickAffixTipBtn};
  Bound<Node> m_itemAffixLayer{this, "Details/m_goDetail/affixLayer/m_itemAffixLayer"};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIAffixReformPanel::OnClickCloseBtn};
  Bound<Node> m_itemUIWidgetConsumePanel{this, "m_itemUIWidgetConsumePanel"};
  Bound<Button> m_btnReform{this, "m_btnReform", &UIAffixReformPanel::OnClickReformBtn};
  Bound<Button> m_btnGiveUp{this, "m_btnGiveUp", &UIAffixReformPanel::OnClickGiveUpBtn};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
  Bound<Button> m_btnSure{this, "m_btnSure", &UIAffixReformPanel::OnClickSureBtn};
};
REGISTER(Window, UIAffixReformPanel);

// One affix: the current one on the left, the new one on the right.
class UIWidgetAffixReformItem : public Widget {
 public:
  void OnCreate() override {
    _affixOriginItem = CreateWidget<UIWidgetAffixItem>(m_itemAffixOrigin);
    _affixNewItem = CreateWidget<UIWidgetAffixItem>(m_itemAffixNew);
    if (auto* events = GetNode().Get<AnimatorEvent>())
      events->OnFireEvent.Add(this, [this](std::string_view name) {
        if (name == "ReformEvent") LoadData();
      });
  }
  void InitData(int affixSlot) {
    affixSlotIndex = affixSlot;
    LoadData();
  }
  void LoadData();
  // Plays "Reform" after a random delay; halfway it shows the accepted affix.
  Task<> ReformAni() {
    co_await Delay(Util::Looks.Range(0, 300) / 1000.0);
    Animator::PlayOn(&GetNode(), "Reform");
  }

 private:
  UIAffixReformPanel& Panel() const { return *FindOwner<UIAffixReformPanel>(); }
  void SetLock(bool isLock);
  void OnClickItemLockBtn() { SetLock(false); }
  void OnClickItemUnlockBtn() { SetLock(true); }

  int affixSlotIndex = 0, randomAffixSlotIndex = -1;
  UIWidgetAffixItem *_affixOriginItem = nullptr, *_affixNewItem = nullptr;
  Bound<Node> m_goNotEmpty{this, "m_goNotEmpty"};
  Bound<Node> m_itemAffixOrigin{this, "m_goNotEmpty/root/m_itemAffixOrigin"};
  Bound<Node> m_itemAffixFixed{this, "m_goNotEmpty/root/m_itemAffixFixed"};
  Bound<Node> m_itemAffixLock{this, "m_goNotEmpty/root/m_itemAffixLock"};
  Bound<Node> m_itemAffixHide{this, "m_goNotEmpty/root/m_itemAffixHide"};
  Bound<Node> m_itemAffixNew{this, "m_goNotEmpty/root/m_itemAffixNew"};
  Bound<Button> m_btnItemLock{this, "m_goNotEmpty/m_btnItemLock", &UIWidgetAffixReformItem::OnClickItemLockBtn};
  Bound<Node> m_goItemFixedLock{this, "m_goNotEmpty/m_goItemFixedLock"};
  Bound<Button> m_btnItemUnlock{this, "m_goNotEmpty/m_btnItemUnlock", &UIWidgetAffixReformItem::OnClickItemUnlockBtn};
  Bound<Node> m_goEmpty{this, "m_goEmpty"};
};
REGISTER(Widget, UIWidgetAffixReformItem);

void UIWidgetAffixReformItem::LoadData() {
  const EquipData* item = Panel().Item();
  int fixedCount = item ? static_cast<int>(item->fixedAffixes.size()) : 0;
  int count = item ? fixedCount + static_cast<int>(item->randomAffixes.size()) : 0;
  bool isEmpty = affixSlotIndex >= count, isFixed = affixSlotIndex < fixedCount;
  m_goEmpty->SetActive(isEmpty);
  m_goNotEmpty->SetActive(!isEmpty);
  if (isEmpty) return;

  randomAffixSlotIndex = isFixed ? -1 : affixSlotIndex - fixedCount;
  bool isLocked = !isFixed && item->IsLock(randomAffixSlotIndex), isRolled = !isFixed && !isLocked;
  bool hasNew = isRolled && item->GetIsMaking();
  m_itemAffixFixed->SetActive(isFixed);
  m_goItemFixedLock->SetActive(isFixed);
  m_itemAffixLock->SetActive(isLocked);
  m_btnItemLock->GetNode().SetActive(isLocked);
  m_btnItemUnlock->GetNode().SetActive(isRolled);
  m_itemAffixHide->SetActive(isRolled && !hasNew);
  m_itemAffixNew->SetActive(hasNew);

  auto show = [&](UIWidgetAffixItem& row, const AffixEntry& affix) {
    row.LoadAffixData(affix.name, isFixed, false, affix.values, item->GetItemBaseInfo());
  };
  auto slot = static_cast<size_t>(isFixed ? affixSlotIndex : randomAffixSlotIndex);
  show(*_affixOriginItem, isFixed ? item->fixedAffixes[slot] : item->randomAffixes[slot]);
  if (hasNew) show(*_affixNewItem, item->GetRemakeTempAffix()[slot]);
}

void UIWidgetAffixReformItem::SetLock(bool isLock) {
  EquipData* item = Panel().Item();
  if (!item || item->GetIsMaking()) return;
  item->SetLock(randomAffixSlotIndex, isLock);
  Audio::PlayInterface("sfx_ui_transformLock");
  LoadData();
  Panel().UpdatePrice();
  if (isLock) Animator::PlayOn(&GetNode(), "Lock");
}

// ---- The window

void UIAffixReformPanel::OnCreate() {
  _equipId = RequiredArgument<int>(0);
  const EquipData* item = Item();
  if (!item) return Close();
  _uiWidgetConsumePanel = CreateWidget<UIWidgetConsumePanel>(m_itemUIWidgetConsumePanel);
  for (ResType type : {ResType::Screw, ResType::LockStone})
    UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, type);
  LoadEquipBaseData(*item);
  reformItems.Adjust(m_itemAffixLayer, RowCount, RowCount,
                     [](UIWidgetAffixReformItem& row, size_t i) { row.InitData(static_cast<int>(i)); });
  UpdatePrice();
  UpdateBtnState();
  CheckTutorial();
}

// However the window closes, locks and rolled affixes are discarded.
void UIAffixReformPanel::OnDestroy() {
  EquipData* item = Item();
  if (!item) return;
  if (item->GetIsMaking()) Bag().GiveUpRemakeEquip(*item);
  item->ResetLock();
}

void UIAffixReformPanel::LoadEquipBaseData(const EquipData& item) {
  CreateWidget<ItemHeading>(details)->Show(item.GetItemBaseInfo(), FormatText("+{0}", item.lv));
  CreateWidget<MainValues>(details)->Show(item.GetItemBaseTypeInfo().EquipType, item.Stats());
  CreateWidget<UIWidgetMainValueSuit>(m_itemMainValueSuit)->ShowSuitInfo(item.GetSuitId());
}

void UIAffixReformPanel::UpdateRows() {
  for (size_t i = 0; i < reformItems.Count(); i++) reformItems[i]->LoadData();
}
void UIAffixReformPanel::UpdatePrice() {
  const EquipData& item = *Item();
  realResNeedDict.clear();
  realResNeedDict[ResType::Screw] = item.GetEquipBaseInfo().ReformPrice;
  if (int locks = item.GetLockCount())
    realResNeedDict[ResType::LockStone] = lockPriceList[std::min<size_t>(locks, std::size(lockPriceList)) - 1];
  _uiWidgetConsumePanel->LoadConsumeItems(realResNeedDict);
}
void UIAffixReformPanel::UpdateBtnState() {
  bool isMaking = Item() && Item()->GetIsMaking();
  m_btnReform->GetNode().SetActive(!isMaking);
  m_itemUIWidgetConsumePanel->SetActive(!isMaking);
  m_btnSure->GetNode().SetActive(isMaking);
  m_btnGiveUp->GetNode().SetActive(isMaking);
}

Task<> UIAffixReformPanel::CheckTutorial() {
  co_await NextFrame();
  Tutorial().CheckShow("equipRing", "remake", &m_btnReform->GetNode(), 0.5f);
  Tutorial().CheckShow("equipRing", "confirmRemake", &m_btnSure->GetNode(), 1);
  Tutorial().CheckShow("equipRing", "clickCloseRemake", &m_btnClose->GetNode(), 1);
}

// ---- What the player does

bool UIAffixReformPanel::CanPay() const {
  return std::ranges::all_of(realResNeedDict,
                             [](const auto& need) { return Resources().GetRes(need.first) >= need.second; });
}

Task<> UIAffixReformPanel::OnClickReformBtn() {
  EquipData* item = Item();
  if (isBusy || !item || item->GetIsMaking()) co_return;
  if (item->IsLockAll()) co_return ShowQuickTip("UIQuickTips:AllLocked");
  if (!CanPay()) {
    ShowQuickTip("UIQuickTips:ResNotEnough");
    UISmallGiftPanel::ShowReformPackage();
    co_return;
  }

  isBusy = true;
  const bool isOnline = co_await IsCloudInReach();
  isBusy = false;
  item = Item();
  if (!isOnline || !item || !CanPay()) co_return;
  item->RemakeEquip();  // first: if it throws, nothing is paid
  for (const auto& [type, amount] : realResNeedDict) Resources().UseRes(type, amount);
  Cloud.ForceSaveToCloud();
  UpdateRows();
  UpdateBtnState();
  FinishSmallStep("remake");
  CheckTutorial();
}

void UIAffixReformPanel::OnClickSureBtn() {
  EquipData* item = Item();
  if (!item || !item->GetIsMaking()) return;
  Bag().ConfirmRemakeEquip(*item);
  AnnounceIfWorn(*item);
  for (size_t fixed = item->fixedAffixes.size(), i = fixed; i < reformItems.Count(); i++)
    if (!item->IsLock(static_cast<int>(i - fixed))) reformItems[i]->ReformAni();
  UpdatePrice();
  UpdateBtnState();
  FinishSmallStep("confirmRemake");
  Audio::PlayInterface("sfx_ui_transformReplace");
  CheckTutorial();
}

// Asks before a rolled legendary affix is lost.
void UIAffixReformPanel::OnClickGiveUpBtn() {
  const EquipData* item = Item();
  if (!item || !item->IsRemakeContainingSuperAffix()) return GiveUp();
  auto giveUp = [panel = Ref(this)] {
    if (panel) panel->GiveUp();
  };
  ShowConfirmDialog("UIConfirmDialog:TitleGiveupReform", "UIConfirmDialog:GiveReform", giveUp, {},
                    "UIConfirmDialog:SureGive", "UIConfirmDialog:CancelReform");
}
void UIAffixReformPanel::GiveUp() {
  EquipData* item = Item();
  if (!item || !item->GetIsMaking()) return;
  Bag().GiveUpRemakeEquip(*item);
  UpdateRows();
  UpdatePrice();
  UpdateBtnState();
}

void UIAffixReformPanel::OnClickCloseBtn() {
  FinishSmallStep("clickCloseRemake");
  Close();
  if (auto* bag = Windows::Find<UIEquipPackPanel>()) bag->RefreshAllItem();
}
}  // namespace
