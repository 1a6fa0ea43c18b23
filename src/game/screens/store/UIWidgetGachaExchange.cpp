#include "game/screens/store/UIWidgetGachaExchange.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/config/ResType.h"
#include "game/player/GachaSystemData.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"
#include "game/screens/equipment/CostCells.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/store/Wishing.h"

// ---- One piece of a pool

void UIWidgetExchangeItem::OnCreate() { OnGachaEquipExchanged.Add<&UIWidgetExchangeItem::RefreshData>(this); }
void UIWidgetExchangeItem::InitData(const std::string& exchangePool, int itemId) {
  _exchangePool = exchangePool;
  _itemId = itemId;
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
  m_goSuperLight->SetActive(item.Tire == Tire::Legendary);
  m_goLight->SetActive(item.Tire != Tire::Legendary);
  RefreshData();
}
void UIWidgetExchangeItem::RefreshData() {
  if (_itemId) m_goGotItem->SetActive(Gacha().GetExchangeCount(_exchangePool, _itemId) > 0);
}
void UIWidgetExchangeItem::OnClickTireBgBtn() { Windows::Show("UIExchangePanel", _exchangePool, _itemId); }
REGISTER(Widget, UIWidgetExchangeItem);

// ---- The pool

void UIWidgetGachaExchange::OnCreate() { GameResChangeEventByType.Add<&UIWidgetGachaExchange::CheckResEnough>(this); }
void UIWidgetGachaExchange::InitExchangePool(const std::string& poolKey) {
  constexpr size_t PerFrame = 10;
  const Config::GachaExchangeBase& row = Tables::TbGachaExchangeBase.Get(poolKey);
  _gachaExchangeBase = &row;
  if (std::optional<Color> colour = ParseColor(row.ShowBgColor)) m_imgDrawBg->SetColor(*colour);
  if (_showWidget) _showWidget->Destroy();
  _showWidget = CreateWidgetUnder<UIWidgetShowAsset>(m_itemGachaPoolShow, row.ShowPerfab);
  m_tmpTitle->SetText(Localization::GetString(row.PoolName));
  CheckResEnough(ResType::Mithril);
  LootItems.Adjust(m_itemExchangeRoot, row.ExchangeItem.size(), PerFrame,
                   [&row](UIWidgetExchangeItem& cell, size_t i) { cell.InitData(row.PoolKey, row.ExchangeItem[i]); });
}
void UIWidgetGachaExchange::CheckResEnough(const ResType& resType) {
  if (resType != ResType::Mithril || !_gachaExchangeBase) return;
  int owned = Resources().GetRes(ResType::Mithril), price = _gachaExchangeBase->ExchangePrice;
  m_imgProgress->fill = static_cast<float>(owned) / static_cast<float>(price);
  m_tmpProgress->SetText(FormatText("{0}/{1}", owned, price));
}
void UIWidgetGachaExchange::OnClickResTipBtn() {
  UIWidgetResDetailTip::Show(ResData::GetItemId(ResType::Mithril), m_btnResTip->GetRect());
}
REGISTER(Widget, UIWidgetGachaExchange);

// ---- One piece, its price, and the exchange button. Arguments: the exchange pool, the item's id in the tables.

namespace {
class UIExchangePanel : public Window {
 public:
  void OnCreate() override { InitData(Argument<std::string>(0, ""), Argument(1, 0)); }
  void InitData(const std::string& exchangePool, int exchangeItemId) {
    _exchangePool = exchangePool;
    _exchangeItemId = exchangeItemId;
    const Config::GachaExchangeBase& row = Pool().GetGachaExchangeBaseInfo();
    CreateWidget<UIWidgetExchangeEquipDetail>(m_itemExchangeEquipDetail)->LoadMysteryDetail(_exchangeItemId);
    CreateWidget<UIWidgetConsumeItem>(m_itemConsumeItem)->LoadConsumeRes(ResType::Mithril, row.ExchangePrice);
    m_textExchangeCount->SetText(FormatText("{0}/{1}", Pool().GetExchangeCount(_exchangeItemId), row.ExchangeLimit));
  }

 private:
  GachaExchangePoolData& Pool() const { return Gacha().GetGachaExchangePoolData(_exchangePool); }
  bool CanExchange() const {  // and tells the player why not
    const char* refusal = !Pool().CanExchangeItem(_exchangeItemId) ? "QuickTip:ExchangeTooMuch"
                          : Resources().GetRes(ResType::Mithril) < Pool().GetGachaExchangeBaseInfo().ExchangePrice
                              ? "UIQuickTips:ResNotEnough"
                              : nullptr;
    if (refusal) ShowQuickTip(refusal);
    return !refusal;
  }
  Task<> Exchange() {
    if (!CanExchange() || !co_await IsCloudInReach() || !CanExchange()) co_return;
    Resources().UseRes(ResType::Mithril, Pool().GetGachaExchangeBaseInfo().ExchangePrice);
    ShowExchanged({Pool().ExchangeItem(_exchangeItemId)});
    Close();
  }
  Task<> OnClickOkBtn() { return Exchange(); }
  void OnClickCancelBtn() { Close(); }

  std::string _exchangePool;
  int _exchangeItemId = 0;
  Bound<Node> m_itemExchangeEquipDetail{this, "center/m_goEquip/m_itemExchangeEquipDetail"};
  Bound<Node> m_itemConsumeItem{this, "center/m_goMiddle/m_goPriceGrp/m_itemConsumeItem"};
  Bound<Label> m_textExchangeCount{this, "center/m_goMiddle/m_goExchangeCount/m_textExchangeCount"};
  Bound<Button> m_btnCancel{this, "center/m_btnCancel", &UIExchangePanel::OnClickCancelBtn};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UIExchangePanel::OnClickOkBtn};
};
REGISTER(Window, UIExchangePanel);
}  // namespace
