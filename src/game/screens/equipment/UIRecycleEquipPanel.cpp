// Salvages many items at once: all up to a rank and a tier that are neither locked nor in use, except deselected ones.
// Arguments: EquipType::Pet for pets, else equipment; whether eggs instead of pets; a callback for closing.
#include <algorithm>
#include <array>

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/SalvageWindow.h"
#include "ui/VirtualList.h"

namespace {
class UIWidgetRecycleItem;

class UIRecycleEquipPanel : public Window {
 public:
  void OnRefresh() override {
    _equipType = RequiredArgument<EquipType>(0);
    _isEgg = Argument(1, false);
    _closeAction = Argument<std::function<void()>>(2, {});
    title->SetText(
        Localization::GetString(_equipType == EquipType::Pet ? "UIPetPanel:LetManyGo" : "UIRecycleEquipPanel:Title"));
    InitDrop(*m_dropRank, 4, [](int i) { return FormatText(Localization::GetString("RecycleRank.Down"), i); });
    InitDrop(*m_dropTire, 5, [](int i) {
      return FormatText(Localization::GetString("RecycleTire.Down"),
                        Localization::GetString(FormatText("TireText:0{0}", i)));
    });
    LoadData();
  }

  bool IsPlayAni = false;
  ItemIds breakItemList;
  void Toggle(int itemId) {
    if (!breakItemList.Erase(itemId)) breakItemList.Add(itemId);
    RefreshAllItem();
  }

 private:
  template <class F>
  void InitDrop(Dropdown& drop, int count, F&& textOf) {
    std::vector<std::string> options;
    for (int i = 1; i <= count; i++) options.push_back(textOf(i));
    drop.SetOptions(std::move(options));
  }
  void OnDropChange(int) {
    if (!IsPlayAni) LoadData();
  }
  void LoadData();
  void RefreshAllItem();
  bool IsOffered(const BaseEquipData& item) const;
  void OnClickRecycleBtn();
  Task<> ConfirmRecycle();
  void OnClickCloseBtn() {
    if (IsPlayAni) return;
    Close();
    if (_closeAction) _closeAction();
  }

  EquipType _equipType = EquipType::None;
  bool _isEgg = false;
  std::function<void()> _closeAction;
  std::vector<int> _allItemList;
  RecycleResCells _recycleResItemList{this};
  Bound<Label> title{this, "ground/cloth/title"};
  Bound<Dropdown> m_dropRank{this, "filter/m_dropRank", &UIRecycleEquipPanel::OnDropChange};
  Bound<Dropdown> m_dropTire{this, "filter/m_dropTire", &UIRecycleEquipPanel::OnDropChange};
  Bound<VirtualList> m_itemScrollView{this, "ItemScrollView"};
  Bound<Node> m_goResContent{this, "m_goRes/m_goResContent"};
  Bound<Button> m_btnRecycle{this, "m_btnRecycle", &UIRecycleEquipPanel::OnClickRecycleBtn};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIRecycleEquipPanel::OnClickCloseBtn};
};
REGISTER(Window, UIRecycleEquipPanel);

class UIWidgetRecycleItem : public SalvageCell {
 public:
  void Init(const BaseEquipData& item) {
    itemId = item.itemId;
    const Config::ItemBaseInfo& row = item.GetItemBaseInfo();
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, row);
    if (auto* pet = dynamic_cast<const PetData*>(&item); pet && !pet->IsEgg)
      Util::Res::LoadSprite(*m_imgItemIcon, pet->GetPetBaseInfo().PetIcon.value_or(""));
    m_textRank->SetText(Util::RomanNumeralConverter::ToRoman(row.Rank));
    m_textLevel->SetText(item.lv > 1 ? FormatText("+{0}", item.lv) : "");
    m_goSeniorIcon->SetActive(item.IsPaidItem());
    RefreshStatus();
  }
  void RefreshStatus() override { m_goBreakSelected->SetActive(Panel().breakItemList.Contains(itemId)); }

 private:
  UIRecycleEquipPanel& Panel() const { return *FindOwner<UIRecycleEquipPanel>(); }
  void OnClickTireBgBtn() {
    if (!Panel().IsPlayAni) Panel().Toggle(itemId);
  }
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetRecycleItem::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goSeniorIcon{this, "m_goSeniorIcon"};
  Bound<Node> m_goBreakSelected{this, "m_goBreakSelected"};
  Bound<Label> m_textRank{this, "m_goRank/Image/m_textRank"};
  Bound<Label> m_textLevel{this, "m_goRank/m_textLevel"};
};
REGISTER(Widget, UIWidgetRecycleItem);

// ---- The list

bool UIRecycleEquipPanel::IsOffered(const BaseEquipData& item) const {
  const Config::ItemBaseInfo& row = item.GetItemBaseInfo();
  auto* pet = dynamic_cast<const PetData*>(&item);
  return !item.isLocked && !(pet && pet->IsHatching) && row.Rank <= m_dropRank->Value() + 1 &&
         static_cast<int>(row.Tire) <= m_dropTire->Value() + 1 &&
         Bag().GetCurrentEquipData(item.GetItemBaseTypeInfo().EquipType) != &item;
}

// By rank, tier, affixes and kind; among equals the older piece is worth more.
static std::array<int, 6> WorthOf(const BaseEquipData* item) {
  const Config::ItemBaseInfo& row = item->GetItemBaseInfo();
  int affixTires = 0;
  for (const std::string& name : item->GetEquipAffix())
    if (const auto* affix = Tables::TbAffixBaseInfo.GetOrDefault(name); affix && !affix->AffixData.empty())
      affixTires += static_cast<int>(affix->AffixData.front().AffixTire);
  return {row.Rank,   static_cast<int>(row.Tire),
          affixTires, static_cast<int>(item->GetItemBaseTypeInfo().EquipType),
          row.Id,     -item->itemId};
}

void UIRecycleEquipPanel::LoadData() {
  BagData& bag = Bag();
  std::vector<BaseEquipData*> owned;
  if (_equipType == EquipType::Pet)
    for (PetData* pet : _isEgg ? bag.GetAllEggList(SortType::Rank) : bag.GetAllPetList(SortType::Rank))
      owned.push_back(pet);
  else
    for (EquipData* equip : bag.GetAllEquipList(SortType::Rank)) owned.push_back(equip);
  std::erase_if(owned, [&](const BaseEquipData* item) { return !IsOffered(*item); });
  std::ranges::sort(owned, std::greater(), WorthOf);

  _allItemList.clear();
  breakItemList.clear();
  for (const BaseEquipData* item : owned) {
    _allItemList.push_back(item->itemId);
    breakItemList.Add(item->itemId);
  }
  m_itemScrollView->Show(static_cast<int>(_allItemList.size()), [this](Node& cell, int index) {
    const BaseEquipData* item = Bag().GetBaseEquipData(_allItemList[static_cast<size_t>(index)]);
    cell.SetActive(item);
    if (item) WidgetOn<UIWidgetRecycleItem>(cell)->Init(*item);
  });
  RefreshAllItem();
}

void UIRecycleEquipPanel::RefreshAllItem() {
  for (Widget* widget : Widgets())
    if (auto* cell = dynamic_cast<UIWidgetRecycleItem*>(widget)) cell->RefreshStatus();
  ShowRecycleRes(_recycleResItemList, m_goResContent, GetRecycleRes(breakItemList));
}

// ---- Taking apart

void UIRecycleEquipPanel::OnClickRecycleBtn() {
  if (IsPlayAni || breakItemList.empty()) return;
  CheckHighValueEquip(breakItemList, [panel = Ref(this)] {
    if (panel && !panel->IsPlayAni) panel->ConfirmRecycle();
  });
}

Task<> UIRecycleEquipPanel::ConfirmRecycle() {
  bool isPet = _equipType == EquipType::Pet;
  bool isPaid = std::ranges::any_of(breakItemList, [](int id) {
    const ItemData* item = Bag().GetItemBaseData(id);
    return item && item->IsPaidItem();
  });
  for (Widget* widget : Widgets())
    if (auto* cell = dynamic_cast<UIWidgetRecycleItem*>(widget); cell && breakItemList.Contains(cell->ItemId()))
      cell->DoBreakShake();
  IsPlayAni = true;
  RecycleItems(breakItemList);  // before the first wait: closing the window loses nothing
  co_await Delay(0.2);
  Vec2 at = m_btnRecycle->GetRect().ScreenRect().Center();
  EntityParticleOnce::CreateUIParticle(isPet ? "fx_once_egg_breakDown" : "fx_once_equip_breakDown", at);
  if (isPaid) EntityParticleOnce::CreateUIParticle("fx_once_paid_breakDown", at);
  co_await Delay(0.05);
  IsPlayAni = false;
  LoadData();
}
}  // namespace
