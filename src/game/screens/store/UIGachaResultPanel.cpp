// The drawn items come out of the well in pouches, the best one last. Argument: their running ids.
#include <algorithm>

#include "base/Random.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Text.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetShareBtn.h"
#include "game/screens/equipment/CostCells.h"
#include "game/screens/equipment/Salvage.h"
#include "game/screens/store/PoolCells.h"
#include "game/screens/store/UIGachaSystemPanel.h"
#include "ui/Toggle.h"

namespace {
// The inner pouch of a tier, and seconds from the start of "OpenBagAni" until it bursts. See Moves_Seal...
struct Seal {
  Tire tire;
  double burst;
};
constexpr Seal Seals[] = {{Tire::Rare, 0.73}, {Tire::Legendary, 1.3}, {Tire::Myth, 2.15}};

class UIWidgetDrawResultItem : public Widget {
 public:
  void InitByData(const ItemData& itemData) {
    itemId = itemData.itemId;
    const Config::ItemBaseInfo& item = itemData.GetItemBaseInfo();
    tire = item.Tire;
    m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
    ShowItemTier(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
    m_tmpName->SetText(Localization::GetString(itemData.GetItemBaseTypeInfo().ItemShowName));
    m_goLight->SetActive(tire > Tire::Uncommon);
    if (tire >= Tire::Legendary)
      for (Node* part : {&m_btnTireBg->GetNode(), &*m_goRank}) part->SetScale({1.25f, 1.25f, 1});
    if (Node* seal = m_goLight->Find(EnumName(tire))) seal->SetActive(true);
  }
  Task<> OpenBagAni() {
    co_await DelayReal(Util::Looks.Range(1, 500) * 0.001);
    Animator::PlayOn(&GetNode(), "OpenBagAni");
    BreakSeal();
  }
  void RefreshStatus(const ItemIds& breakItems) { m_goBreakSelected->SetActive(breakItems.Contains(itemId)); }

 private:
  // Hides the item until its pouch bursts.
  Task<> BreakSeal() {
    const Seal* seal = std::ranges::find(Seals, tire, &Seal::tire);
    if (seal == std::end(Seals)) co_return;
    ShowThing(false);
    co_await DelayReal(seal->burst);
    ShowThing(true);
    PlayFind(tire);
  }
  void ShowThing(bool isShown) {
    m_btnTireBg->GetNode().Get<Image>()->SetEnabled(isShown);
    for (Node* part : {&*shine, &m_imgItemIcon->GetNode(), &*m_goRank, &m_tmpName->GetNode()}) part->SetActive(isShown);
  }
  void OnClickTireBgBtn() { ShowMadeEquipPanel(itemId); }

  int itemId = 0;
  Tire tire = Tire::None;
  Bound<Button> m_btnTireBg{this, "m_goFront/m_btnTireBg", &UIWidgetDrawResultItem::OnClickTireBgBtn};
  Bound<Node> m_goLight{this, "m_goFront/m_btnTireBg/m_goLight"};
  Bound<Node> shine{this, "m_goFront/shine"};
  Bound<Image> m_imgItemIcon{this, "m_goFront/m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goRank{this, "m_goFront/m_goRank"};
  Bound<Label> m_tmpRank{this, "m_goFront/m_goRank/Image/m_tmpRank"};
  Bound<Label> m_tmpName{this, "m_goFront/m_tmpName"};
  Bound<Node> m_goBreakSelected{this, "m_goFront/m_goBreakSelected"};
};
REGISTER(Widget, UIWidgetDrawResultItem);

class UIGachaResultPanel : public Window {
 public:
  void OnCreate() override {
    _drawResultList = Argument<std::vector<int>>(0, {});
    std::erase_if(_drawResultList, [](int itemId) { return !Bag().GetItemBaseData(itemId); });
    if (auto* share = CreateWidget<UIWidgetShareBtn>(m_itemShare))
      share->SetShareType(UIWidgetShareBtn::ShareType::GachaResult);
    m_toggleAutoRecycle->SetOn(Gacha().IsAutoRecycle);
    InitByDrawResultList();
  }
  Task<> CheckTutorial() {
    co_await Delay(0.2);
    Tutorial().CheckShow("gacha", "clickGetBtn", &m_btnClose->GetNode(), 0.5f);
  }

 private:
  static constexpr size_t MostInOneRow = 3;

  Task<> InitByDrawResultList() {
    bool isOneRow = _drawResultList.size() <= MostInOneRow;
    Node* grid = isOneRow ? m_itemDrawLess : m_itemDrawTen;
    grid->SetActive(true);
    Audio::PlayInterface(isOneRow ? "sfx_ui_singleDraw3" : "sfx_ui_singleDraw30");
    std::vector<Task<>> reveals;
    for (int itemId : _drawResultList) {
      auto* cell = CreateWidgetUnder<UIWidgetDrawResultItem>(grid);
      if (!cell) continue;
      cell->InitByData(*Bag().GetItemBaseData(itemId));
      LootItems.push_back(cell);
    }
    RefreshRecycleData();
    co_await DelayReal(UntilPouchesStand);
    for (UIWidgetDrawResultItem* cell : LootItems) reveals.push_back(cell->OpenBagAni());
    co_await WhenAll(std::move(reveals));
    IsShowFinish = true;
    CheckTutorial();
  }

  // The items that are salvaged when the player closes the window.
  ItemIds BreakItems() const {
    ItemIds items;
    if (!Gacha().IsAutoRecycle) return items;
    for (int itemId : _drawResultList)
      if (const ItemData* item = Bag().GetItemBaseData(itemId); item && item->GetItemBaseInfo().Tire == Tire::Uncommon)
        items.Add(itemId);
    return items;
  }
  void OnToggleAutoRecycleChange(bool isOn) {
    if (Gacha().IsAutoRecycle == isOn) return;
    Gacha().IsAutoRecycle = isOn;
    Gacha().SaveData();
    RefreshRecycleData();
  }
  void RefreshRecycleData() {
    ItemIds items = BreakItems();
    m_btnClose->key = items.empty() ? "Enter Escape" : "Enter";  // Escape salvages nothing
    m_goBreakRes->SetActive(Gacha().IsAutoRecycle);
    ShowRecycleRes(_recycleResItemList, m_goResContent, GetRecycleRes(items));
    for (UIWidgetDrawResultItem* cell : LootItems) cell->RefreshStatus(items);
  }

  void OnClickCloseBtn() {
    if (!IsShowFinish) return;
    Tutorial().FinishSmallStep("gacha", "clickGetBtn");
    if (auto* wishes = Windows::Find<UIGachaSystemPanel>()) wishes->CheckTutorial();
    RecycleItems(BreakItems());
    Close();
  }

  static constexpr double UntilPouchesStand = 0.55;  // as in Moves_Wishes
  std::vector<int> _drawResultList;
  bool IsShowFinish = false;
  std::vector<UIWidgetDrawResultItem*> LootItems;
  RecycleResCells _recycleResItemList{this};
  Bound<Node> m_itemDrawTen{this, "resultGrp/m_goDrawTen/m_itemDrawTen"};
  Bound<Node> m_itemDrawLess{this, "resultGrp/m_goDrawTen/m_itemDrawLess"};
  Bound<Button> m_btnClose{this, "resultGrp/buttonGrp/m_btnClose", &UIGachaResultPanel::OnClickCloseBtn};
  Bound<Node> m_itemShare{this, "resultGrp/buttonGrp/m_itemShare"};
  Bound<Toggle> m_toggleAutoRecycle{this, "resultGrp/m_toggleAutoRecycle",
                                    &UIGachaResultPanel::OnToggleAutoRecycleChange};
  Bound<Node> m_goBreakRes{this, "resultGrp/m_goBreakRes"};
  Bound<Node> m_goResContent{this, "resultGrp/m_goBreakRes/m_goResContent"};
};
REGISTER(Window, UIGachaResultPanel);
}  // namespace
