// Every draw is counted. Enough of them buy any piece of tier Myth that the pool has.
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/common/Text.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/store/UIWidgetGachaDraw.h"

namespace {
class UIWidgetDrawCountExchangeEquipItem : public Widget {
 public:
  void InitByData(const std::string& poolKey, int refItemId) {
    _poolKey = poolKey;
    _refItemId = refItemId;
    const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(refItemId);
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
    m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
    m_tmpName->SetText(Localization::GetString(item.ItemBaseType_Ref->ItemShowName));
  }

 private:
  void OnClickTireBgBtn() { Windows::Show("UIDrawExchangePanel", _poolKey, _refItemId); }
  std::string _poolKey;
  int _refItemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetDrawCountExchangeEquipItem::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_tmpRank{this, "m_goRank/Image/m_tmpRank"};
  Bound<Label> m_tmpName{this, "m_tmpName"};
};
REGISTER(Widget, UIWidgetDrawCountExchangeEquipItem);

// ---- All of them. Argument: the draw pool.

class UIGachaPoolDrawCountExchangePanel : public Window {
 public:
  void OnCreate() override {
    constexpr size_t PerFrame = 20;
    const Config::GachaPoolBase& pool = Tables::TbGachaPoolBase.Get(Argument<std::string>(0, ""));
    _gachaPoolBase = &pool;
    m_tmpPoolName->SetText(Localization::GetString(pool.PoolName));
    OnGachaEquipExchanged.Add<&UIGachaPoolDrawCountExchangePanel::UpdateExchangeDrawCount>(this);
    UpdateExchangeDrawCount();
    OrderedSet<int> found;
    for (const Config::GachaPoolDetail* subPool : pool.DrawPool_Ref)
      if (subPool->Tire == Tire::Myth)
        for (const Config::ItemDropWeightBean& item : subPool->ItemWeightList) found.Add(item.ItemId);
    std::vector<int> itemIds(found.begin(), found.end());
    size_t count = itemIds.size();
    cells.Adjust(m_itemExchangeContent, count, PerFrame,
                 [&pool, itemIds = std::move(itemIds)](UIWidgetDrawCountExchangeEquipItem& cell, size_t i) {
                   cell.InitByData(pool.PoolKey, itemIds[i]);
                 });
  }

 private:
  void UpdateExchangeDrawCount() { ShowDrawCount(_gachaPoolBase->PoolType, *m_imgProgress, *m_tmpProgress); }
  void OnClickPoolTipBtn() { ShowAlertDialog("UIConfirmDialog:DrawCountTitle", "UIConfirmDialog:DrawCountContent"); }
  void OnClickCloseBtn() { Close(); }

  const Config::GachaPoolBase* _gachaPoolBase = nullptr;
  WidgetList<UIWidgetDrawCountExchangeEquipItem> cells{this};
  Bound<Label> m_tmpPoolName{this, "title/m_tmpPoolName"};
  Bound<Node> m_itemExchangeContent{this, "Scroll View/Viewport/m_itemExchangeContent"};
  Bound<Button> m_btnClose{this, "confirmButton/m_btnClose", &UIGachaPoolDrawCountExchangePanel::OnClickCloseBtn};
  Bound<Image> m_imgProgress{this, "m_goDrawExchange/progressBarGrp/Bg/m_imgProgress"};
  Bound<Label> m_tmpProgress{this, "m_goDrawExchange/m_tmpProgress"};
  Bound<Button> m_btnPoolTip{this, "m_btnPoolTip", &UIGachaPoolDrawCountExchangePanel::OnClickPoolTipBtn};
};
REGISTER(Window, UIGachaPoolDrawCountExchangePanel);

// ---- The chosen one. Arguments: the draw pool, the item's id in the tables.

class UIDrawExchangePanel : public Window {
 public:
  void OnCreate() override {
    _poolKey = Argument<std::string>(0, "");
    _refItemId = Argument(1, 0);
    CreateWidget<UIWidgetExchangeEquipDetail>(m_itemExchangeEquipDetail)->LoadMysteryDetail(_refItemId);
    ShowDrawCount(PoolType(), *m_imgProgress, *m_tmpProgress);
  }

 private:
  const std::string& PoolType() const { return Tables::TbGachaPoolBase.Get(_poolKey).PoolType; }
  bool CanExchange() const {  // and tells the player why not
    const int available = Gacha().GetGachaPoolTypeData(PoolType()).UnspentDraws();
    const char* refusal = !GachaSystemData::CanExchangeDrawCount(_poolKey) ? "UIQuickTips:NotAvailable"
                          : available < GetExchangePrice(PoolType())       ? "UIQuickTips:ResNotEnough"
                                                                           : nullptr;
    if (refusal) ShowQuickTip(refusal);
    return !refusal;
  }
  Task<> DoExchangeAsync() {
    if (!CanExchange() || !co_await IsCloudInReach() || !CanExchange()) co_return;
    Gacha().GetGachaPoolTypeData(PoolType()).consumeCount += GetExchangePrice(PoolType());
    Gacha().SaveData();
    ShowExchanged({Bag().CreateEquipByItemId(_refItemId, ItemSource::Exchange)});
    Close();
  }
  Task<> OnClickOkBtn() { return DoExchangeAsync(); }
  void OnClickCancelBtn() { Close(); }

  std::string _poolKey;
  int _refItemId = 0;
  Bound<Node> m_itemExchangeEquipDetail{this, "center/m_goEquip/m_itemExchangeEquipDetail"};
  Bound<Button> m_btnCancel{this, "center/m_btnCancel", &UIDrawExchangePanel::OnClickCancelBtn};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UIDrawExchangePanel::OnClickOkBtn};
  Bound<Image> m_imgProgress{this, "center/m_goDrawExchange/progressBarGrp/Bg/m_imgProgress"};
  Bound<Label> m_tmpProgress{this, "center/m_goDrawExchange/m_tmpProgress"};
};
REGISTER(Window, UIDrawExchangePanel);
}  // namespace
