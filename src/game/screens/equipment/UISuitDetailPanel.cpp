// A suit: where it comes from, its pieces, and what wearing several of them does. Argument: its id.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/player/BagData.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/store/PoolCells.h"

namespace {
// Affixes of suits show their ranges for a worn item, preferably one of any suit.
const ItemData* GetReferenceItem() {
  std::vector<ItemData*> worn = Bag().GetAllEquippedItems();
  for (const ItemData* item : worn)
    if (const auto* equip = item->GetItemBaseInfo().EquipName_Ref; equip && equip->SuitId > 0) return item;
  return worn.empty() ? nullptr : worn.front();
}

class UIWidgetSuitEffectItem : public Widget {
 public:
  void OnCreate() override { _affixItem = CreateWidget<UIWidgetAffixItem>(m_itemAffixItem); }
  void InitSuitEffect(const Config::SuitBean& effect, int pieceCount) {
    bool isOn = pieceCount >= effect.Condition;
    m_goEffectOn->SetActive(isOn);
    m_goEffectOff->SetActive(!isOn);
    (isOn ? m_tmpNameOn : m_tmpNameOff)->SetText(Localization::GetString(effect.SuitAffixName));
    (isOn ? m_tmpNumberOn : m_tmpNumberOff)
        ->SetText(FormatText("({0}/{1})", std::min(pieceCount, effect.Condition), effect.Condition));
    if (const ItemData* item = GetReferenceItem())
      _affixItem->LoadAffixData(effect.AffixName, false, false, {}, item->GetItemBaseInfo());
  }

 private:
  UIWidgetAffixItem* _affixItem = nullptr;
  Bound<Node> m_goEffectOn{this, "m_goEffect/m_goEffectOn"};
  Bound<Label> m_tmpNameOn{this, "m_goEffect/m_goEffectOn/m_tmpNameOn"};
  Bound<Label> m_tmpNumberOn{this, "m_goEffect/m_goEffectOn/m_tmpNumberOn"};
  Bound<Node> m_goEffectOff{this, "m_goEffect/m_goEffectOff"};
  Bound<Label> m_tmpNameOff{this, "m_goEffect/m_goEffectOff/m_tmpNameOff"};
  Bound<Label> m_tmpNumberOff{this, "m_goEffect/m_goEffectOff/m_tmpNumberOff"};
  Bound<Node> m_itemAffixItem{this, "m_goEffect/m_itemAffixItem"};
};
REGISTER(Widget, UIWidgetSuitEffectItem);

class UISuitDetailPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top};
  void OnCreate() override {
    for (Node* node : {m_itemSuitEffectItem1.Get(), m_itemSuitEffectItem2.Get(), m_itemSuitEffectItem3.Get()})
      _effectItems.push_back(CreateWidget<UIWidgetSuitEffectItem>(node));
  }
  void OnRefresh() override {
    int suitId = Argument(0, 0);
    const Config::SuitBaseInfo* suit = Tables::TbSuitBaseInfo.GetOrDefault(suitId);
    if (!suit) {
      Log::Error("套装配置不存在: {}", suitId);
      return Close();
    }
    title->SetText(Localization::GetString(suit->SuitName));
    m_tmpSuitAccess->SetText(Localization::GetString(suit->SuitAccess));
    for (size_t i = 0; i < _effectItems.size(); i++) {
      bool isShown = i < suit->SuitData.size();
      _effectItems[i]->SetVisible(isShown);
      if (isShown) _effectItems[i]->InitSuitEffect(suit->SuitData[i], GetWornPieceCount(suitId));
    }
    ShowPieces(suitId);
  }

 private:
  void ShowPieces(int suitId) {
    constexpr size_t PerFrame = 20;
    OrderedMap<std::string, std::vector<int>> byEquip;
    for (const auto& equip : Tables::TbEquipBaseInfo.DataList())
      if (equip.SuitId == suitId) byEquip[equip.EquipName];
    for (const auto& item : Tables::TbItemBaseInfo.DataList())
      if (auto* ids = item.EquipName ? byEquip.Find(*item.EquipName) : nullptr) ids->push_back(item.Id);
    std::vector<int> pieces;
    for (const auto& [name, ids] : byEquip) pieces.insert(pieces.end(), ids.begin(), ids.end());
    size_t count = pieces.size();
    cells.Adjust(
        m_itemSuitItemList, count, PerFrame,
        [pieces = std::move(pieces)](UIWidgetDrawItemProb& cell, size_t i) { cell.InitDataForSuit(pieces[i]); });
  }
  void OnClickCloseBtn() { Close(); }
  void OnClickCloseMaskBtn() { Close(); }

  std::vector<UIWidgetSuitEffectItem*> _effectItems;
  WidgetList<UIWidgetDrawItemProb> cells{this};
  Bound<Button> m_btnCloseMask{this, "m_btnCloseMask", &UISuitDetailPanel::OnClickCloseMaskBtn};
  Bound<Label> title{this, "m_rectBg/cloth/title"};
  Bound<Label> m_tmpSuitAccess{this, "m_setEquipGroup/m_tmpSuitAccess"};
  Bound<Node> m_itemSuitItemList{this, "m_setEquipGroup/m_itemSuitItemList"};
  Bound<Node> m_itemSuitEffectItem1{this, "m_goEffectGroupLayer/m_itemSuitEffectItem1"};
  Bound<Node> m_itemSuitEffectItem2{this, "m_goEffectGroupLayer/m_itemSuitEffectItem2"};
  Bound<Node> m_itemSuitEffectItem3{this, "m_goEffectGroupLayer/m_itemSuitEffectItem3"};
  Bound<Button> m_btnClose{this, "returnGrp/m_btnClose", &UISuitDetailPanel::OnClickCloseBtn};
};
REGISTER(Window, UISuitDetailPanel);
}  // namespace
