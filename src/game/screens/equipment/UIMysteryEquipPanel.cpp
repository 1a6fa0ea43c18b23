// Previews of equipment: the card of an item, and the affixes it may have. One window shows a given item, the other one
// lets the player go through all tiers and ranks of a kind.
#include <algorithm>

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/BagData.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/store/PoolCells.h"

namespace {
// ---- One item: see ShowMadeEquipPanel and ShowMysteryEquipPanel.

class UIMysteryEquipPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top};
  void OnCreate() override {
    card = CreateWidget<UIWidgetExchangeEquipDetail>(m_itemExchangeEquipDetail);
    card->HideAffixTipBtn();
  }
  void OnRefresh() override {
    int id = Argument(0, 0);
    if (Argument(1, false)) {
      const ItemData* owned = Bag().GetItemBaseData(id);
      if (!owned) return Close();  // salvaged between the tap and now
      card->LoadMadeDetail(id);
      id = owned->refItemId;
    } else {
      card->LoadMysteryDetail(id);
    }
    if (const auto* item = Tables::TbItemBaseInfo.GetOrDefault(id)) ShowAllAffix(chips, m_itemAffixGrid, {item}, true);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  UIWidgetExchangeEquipDetail* card = nullptr;
  AffixNames chips{this};
  Bound<Node> m_itemExchangeEquipDetail{this, "m_itemExchangeEquipDetail"};
  Bound<Node> m_itemAffixGrid{this, "affixScroll/Viewport/m_itemAffixGrid"};
  Bound<Button> m_btnClose{this, "confirmButton/m_btnClose", &UIMysteryEquipPanel::OnClickCloseBtn};
};
REGISTER(Window, UIMysteryEquipPanel);

// ---- All tiers and ranks of a kind. Argument: its id in TbItemBaseTypeInfo.

class UIWidgetTireSwitchItem : public Widget {
 public:
  void OnCreate() override { OnUITireChange.Add<&UIWidgetTireSwitchItem::OnTireChange>(this); }
  void InitByTire(Tire tire) {
    _tire = tire;
    for (Label* text : {m_tmpTireText.Get(), selectedText.Get()})
      text->SetText(Localization::GetString("Item.Tire." + std::string(EnumName(tire))));
  }

 private:
  void OnTireChange(const Tire& tire) { m_goSelected->SetActive(tire == _tire); }
  void OnClickTireBtn() { OnUITireChange.Send(_tire); }
  Tire _tire = Tire::None;
  Bound<Button> m_btnTire{this, "m_btnTire", &UIWidgetTireSwitchItem::OnClickTireBtn};
  Bound<Label> m_tmpTireText{this, "m_btnTire/m_tmpTireText"};
  Bound<Node> m_goSelected{this, "m_btnTire/m_goSelected"};
  Bound<Label> selectedText{this, "m_btnTire/m_goSelected/text"};
};
REGISTER(Widget, UIWidgetTireSwitchItem);

class UIMysteryEquipTypePanel : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top};
  void OnCreate() override {
    card = CreateWidget<UIWidgetExchangeEquipDetail>(m_itemExchangeEquipDetail);
    card->HideAffixTipBtn();
    Node* tabs[] = {m_itemTireCommon, m_itemTIreUncommon, m_itemTireRare, m_itemLegendary, m_itemMyth};
    for (int i = 0; i < 5; i++)
      if (auto* tab = CreateWidget<UIWidgetTireSwitchItem>(tabs[i])) tab->InitByTire(static_cast<Tire>(i + 1));
    ::OnUITireChange.Add<&UIMysteryEquipTypePanel::OnUITireChange>(this);
    ::OnUITireChange.Send(_tire);
  }
  void OnRefresh() override {
    _itemTypeNo = Argument(0, 1);
    _rank = 1;
    RefreshItem();
  }

 private:
  static constexpr int MaxRank = 4;

  // A rank and tier without an item keep the last one shown.
  void RefreshItem() {
    m_btnRankLeft->GetNode().SetActive(_rank > 1);
    m_btnRankRight->GetNode().SetActive(_rank < MaxRank);
    m_tmpRankText->SetText(FormatText(Localization::GetString("UIEquipPackPanel:Rank"), _rank));
    for (const Config::ItemBaseInfo& item : Tables::TbItemBaseInfo.DataList())
      if (item.ItemBaseType == _itemTypeNo && item.Rank == _rank && item.Tire == _tire) {
        card->LoadMysteryDetail(item.Id);
        return ShowAllAffix(chips, m_itemAffixGrid, {&item}, false);
      }
  }
  void ChangeRank(int by) {
    int rank = std::clamp(_rank + by, 1, MaxRank);
    if (rank == _rank) return;
    _rank = rank;
    RefreshItem();
  }
  void OnUITireChange(const Tire& tire) {
    if (tire == _tire) return;
    _tire = tire;
    RefreshItem();
  }
  void OnClickRankLeftBtn() { ChangeRank(-1); }
  void OnClickRankRightBtn() { ChangeRank(1); }
  void OnClickCloseBtn() { Close(); }

  int _itemTypeNo = 1, _rank = 1;
  Tire _tire = Tire::Common;
  UIWidgetExchangeEquipDetail* card = nullptr;
  AffixNames chips{this};
  Bound<Node> m_itemExchangeEquipDetail{this, "m_itemExchangeEquipDetail"};
  Bound<Node> m_itemAffixGrid{this, "affixScroll/Viewport/m_itemAffixGrid"};
  Bound<Button> m_btnClose{this, "confirmButton/m_btnClose", &UIMysteryEquipTypePanel::OnClickCloseBtn};
  Bound<Label> m_tmpRankText{this, "rankSwitch/bg/m_tmpRankText"};
  Bound<Button> m_btnRankRight{this, "rankSwitch/m_btnRankRight", &UIMysteryEquipTypePanel::OnClickRankRightBtn};
  Bound<Button> m_btnRankLeft{this, "rankSwitch/m_btnRankLeft", &UIMysteryEquipTypePanel::OnClickRankLeftBtn};
  Bound<Node> m_itemTireCommon{this, "tireSwitch/m_itemTireCommon"};
  Bound<Node> m_itemTIreUncommon{this, "tireSwitch/m_itemTIreUncommon"};
  Bound<Node> m_itemTireRare{this, "tireSwitch/m_itemTireRare"};
  Bound<Node> m_itemLegendary{this, "tireSwitch/m_itemLegendary"};
  Bound<Node> m_itemMyth{this, "tireSwitch/m_itemMyth"};
};
REGISTER(Window, UIMysteryEquipTypePanel);
}  // namespace
