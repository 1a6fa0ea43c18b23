// Where eggs become pets: five nests, and the eggs of the bag. A tapped egg flies into the next free nest; a tap on a
// nest that is done brings the pet.
#include <array>

#include "base/Format.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/Text.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/CheckGuide.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/equipment/BagWidgets.h"
#include "game/screens/equipment/SalvageWindow.h"
#include "game/screens/growth/Flights.h"
#include "game/screens/growth/UIWidgetNest.h"
#include "ui/VirtualList.h"

namespace {
class UIEggPanel : public SalvageWindow {
 public:
  void OnCreate() override;
  void OnDestroy() override {
    SalvageWindow::OnDestroy();
    Windows::Close("UIEggToPetTip");  // its pet flies to a button of this window
  }
  Task<> StartHatchingAni(int nestNo, std::string icon, Vec2 from);

 private:
  void LoadEggItems();
  void OnEggChange(const int& id);
  Task<> ShowHatched(int petId);
  void EggToPetFly(int petId);
  Task<> AsyncTutorialStateChange();

  Node* YieldParent() override { return m_goResContent; }
  void ShowBreakMode() override;
  void ReloadItems() override { LoadEggItems(); }
  void OnClickBatchRecycleBtn();
  void OnClickMergeBtn();
  void OnClickCloseBtn() { Close(); }

  std::vector<int> itemList;  // eggs in the order of the list
  std::array<UIWidgetNest*, 5> _nestList{};
  UIWidgetEquipSort* _eggSort = nullptr;
  Bound<Node> m_goNest1{this, "incubaterpGrp/WoodenStake/WoodenX2/m_goNest1"};
  Bound<Node> m_goNest2{this, "incubaterpGrp/WoodenStake/WoodenX1/m_goNest2"};
  Bound<Node> m_goNest3{this, "incubaterpGrp/WoodenStake/WoodenX3/m_goNest3"};
  Bound<Node> m_goNest4{this, "incubaterpGrp/WoodenStake/WoodenS1/m_goNest4"};
  Bound<Node> m_goNest5{this, "incubaterpGrp/WoodenStake/WoodenS2/m_goNest5"};
  Bound<Node> m_goBreakMode{this, "incubaterpGrp/WoodenStake/m_goBreakMode"};
  Bound<Node> m_goBreakRes{this, "incubaterpGrp/egggrp/m_goBreakRes"};
  Bound<Node> m_goResContent{this, "incubaterpGrp/egggrp/m_goBreakRes/m_goResContent"};
  Bound<VirtualList> m_itemScrollView{this, "incubaterpGrp/egggrp/ItemList/ItemScrollView"};
  Bound<Node> m_itemSort{this, "incubaterpGrp/egggrp/m_itemSort"};
  Bound<Label> m_textTotalCount{this, "incubaterpGrp/m_goDownLayer/m_goTotal/m_textTotalCount"};
  Bound<Button> m_btnBreakDownOff{this, "incubaterpGrp/m_goDownLayer/m_goBreakDown/m_btnBreakDownOff",
                                  &UIEggPanel::OnClickBreakDownOffBtn};
  Bound<Button> m_btnBreakDownOn{this, "incubaterpGrp/m_goDownLayer/m_goBreakDown/m_btnBreakDownOn",
                                 &UIEggPanel::OnClickBreakDownOnBtn};
  Bound<Button> m_btnConfirmBreak{this, "incubaterpGrp/m_goDownLayer/m_goBreakDown/m_btnConfirmBreak",
                                  &UIEggPanel::OnClickConfirmBreakBtn};
  Bound<Button> m_btnBatchRecycle{this, "incubaterpGrp/m_goDownLayer/m_goBreakDown/m_btnBatchRecycle",
                                  &UIEggPanel::OnClickBatchRecycleBtn};
  Bound<Button> m_btnMerge{this, "incubaterpGrp/m_goDownLayer/m_goMerge/m_btnMerge", &UIEggPanel::OnClickMergeBtn};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIEggPanel::OnClickCloseBtn};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
};
REGISTER(Window, UIEggPanel);

class UIWidgetEggItem : public SalvageCell {
 public:
  void InitByData(const PetData& egg) {
    itemId = egg.itemId;
    Tween::KillAllOf(GetNode());  // of the egg before it, which may have hatched
    GetNode().SetScale({1, 1, 1});
    const Config::ItemBaseInfo& item = egg.GetItemBaseInfo();
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
    m_textRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
    m_tmpEggName->SetText(Localization::GetString(egg.GetItemBaseTypeInfo().ItemShowName));
    m_goSeniorIcon->SetActive(egg.IsPaidItem());
    RefreshStatus();
  }
  void RefreshStatus() override {
    const PetData* egg = Bag().GetPetData(itemId);
    if (!egg) return;
    m_goNew->SetActive(egg->isNew && egg->IsEgg);
    m_goBreakSelected->SetActive(Panel().breakItemList.Contains(itemId));
    m_goHatching->SetActive(egg->IsHatching);
  }

 private:
  UIEggPanel& Panel() const { return *FindOwner<UIEggPanel>(); }
  void OnClickTireBgBtn();
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetEggItem::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_textRank{this, "m_goRank/Image/m_textRank"};
  Bound<Node> m_goSeniorIcon{this, "m_goSeniorIcon"};
  Bound<Label> m_tmpEggName{this, "m_tmpEggName"};
  Bound<Node> m_goNew{this, "m_goNew"};
  Bound<Node> m_goBreakSelected{this, "m_goBreakSelected"};
  Bound<Node> m_goHatching{this, "m_goHatching"};
};
REGISTER(Widget, UIWidgetEggItem);

void UIWidgetEggItem::OnClickTireBgBtn() {
  BagData& bag = Bag();
  const PetData* egg = bag.GetPetData(itemId);
  if (!egg || !egg->IsEgg || egg->IsHatching) return;
  if (Panel().IsBreakMode) return Panel().ToggleBreakItem(itemId);
  bag.SetPetOld(itemId);
  RefreshStatus();
  int nestNo = bag.GetOneEmptyNestNo();
  if (!nestNo) return ShowQuickTip("UIQuickTips:NotEnoughNest");
  if (!bag.GetNestData(nestNo)->StartHatchingEgg(itemId)) return;
  if (nestNo <= 2) Tutorial().FinishSmallStep("pet", FormatText("clickEgg{0}", nestNo));
  bag.SaveData();
  Panel().StartHatchingAni(nestNo, egg->GetItemBaseTypeInfo().ItemIcon,
                           RectTransform::Of(m_imgItemIcon->GetNode()).ScreenRect().Center());
}

// ---- The window

void UIEggPanel::OnCreate() {
  _eggSort = CreateWidget<UIWidgetEquipSort>(m_itemSort);
  _eggSort->InitSort(true);
  _eggSort->OnSortChange.Add<&UIEggPanel::LoadEggItems>(this);
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::Hourglass);
  const std::array places{m_goNest1.Get(), m_goNest2.Get(), m_goNest3.Get(), m_goNest4.Get(), m_goNest5.Get()};
  for (size_t i = 0; i < places.size(); i++) {
    _nestList[i] = CreateWidgetUnder<UIWidgetNest>(places[i]);
    _nestList[i]->InitByData(static_cast<int>(i) + 1);
  }
  SetBreakMode(false);
  LoadEggItems();
  OnEggStatusChange.Add<&UIEggPanel::OnEggChange>(this);
  OnTutorialStateChange.Add(this, [this] { AsyncTutorialStateChange(); });
  AsyncTutorialStateChange();
}

void UIEggPanel::LoadEggItems() {
  itemList.clear();
  for (const PetData* egg : Bag().GetAllEggList(_eggSort->CurrentSortType)) itemList.push_back(egg->itemId);
  m_textTotalCount->SetText(FormatText("{0}/{1}", itemList.size(), BagData::MaxEquipCount));
  m_itemScrollView->Show(static_cast<int>(itemList.size()), [this](Node& cell, int index) {
    const PetData* egg = Bag().GetPetData(itemList[static_cast<size_t>(index)]);
    cell.SetActive(egg);
    if (egg) WidgetOn<UIWidgetEggItem>(cell)->InitByData(*egg);
  });
}

// ---- Into the nest, and out of the egg

// The nest shows the egg once it has landed. It hatches from the tap on, even if the window closes.
Task<> UIEggPanel::StartHatchingAni(int nestNo, std::string icon, Vec2 from) {
  UIWidgetNest* nest = _nestList[static_cast<size_t>(nestNo) - 1];
  auto* egg = CreateWidgetUnder<UIWidgetEggFly>(&GetNode());
  if (egg) co_await egg->StartAni(from, nest->GetNestTopCanvasPos(), std::move(icon));
  Audio::PlayInterface("sfx_ui_EggPlace");
  nest->RefreshStatus();
}

void UIEggPanel::OnEggChange(const int& id) {
  RefreshCells();
  if (const PetData* pet = Bag().GetPetData(id); pet && !pet->IsEgg) ShowHatched(id);
}

Task<> UIEggPanel::ShowHatched(int petId) {
  EggToPetFly(petId);
  for (Widget* widget : Widgets())
    if (auto* cell = dynamic_cast<UIWidgetEggItem*>(widget); cell && cell->ItemId() == petId)
      Tween::To({cell->GetNode(), "scale"}, 0, 0.5f);
  co_await Delay(0.5);
  LoadEggItems();
  co_await Delay(1.6);  // until the pet has landed
  Tutorial().CheckShow("pet", "openPetUI", &m_btnMerge->GetNode());
  Node& button = m_btnMerge->GetNode();
  button.SetScale({1.15f, 1.15f, 1});
  Tween::To({button, "scale"}, 1, 0.25f);
}

void UIEggPanel::EggToPetFly(int petId) {
  Windows::Close("UIEggToPetTip");
  Windows::Show("UIEggToPetTip", petId, m_btnMerge->GetRect().ScreenRect().Center());
}

// ---- Taking apart

void UIEggPanel::ShowBreakMode() {
  for (Node* node :
       {m_goBreakMode.Get(), m_goBreakRes.Get(), &m_btnBreakDownOn->GetNode(), &m_btnConfirmBreak->GetNode()})
    node->SetActive(IsBreakMode);
  for (Button* button : {m_btnBreakDownOff.Get(), m_btnBatchRecycle.Get(), m_btnMerge.Get()})
    button->GetNode().SetActive(!IsBreakMode);
}
void UIEggPanel::OnClickBatchRecycleBtn() {
  if (IsBreakMode || IsPlayAni) return;
  ShowRecyclePet(true, [panel = Ref(this)] {
    if (panel) panel->LoadEggItems();
  });
}

// ---- Ways out

void UIEggPanel::OnClickMergeBtn() {
  Tutorial().FinishSmallStep("pet", "openPetUI");
  Close();
  Windows::Show("UIPetPanel");
}

// ---- Tutorial

Task<> UIEggPanel::AsyncTutorialStateChange() {
  co_await NextFrame();
  if (!Windows::IsOpen(Windows::Named("UIEggToPetTip")))
    Tutorial().CheckShow("pet", "openPetUI", &m_btnMerge->GetNode());
  CheckGuideToItem("pet", "clickEgg1", *m_itemScrollView, itemList, BagData::FirstEgg, 0.5f);
  CheckGuideToItem("pet", "clickEgg2", *m_itemScrollView, itemList, BagData::SecondEgg, 0.5f);
  for (UIWidgetNest* nest : _nestList) nest->CheckTutorial();
}
}  // namespace
