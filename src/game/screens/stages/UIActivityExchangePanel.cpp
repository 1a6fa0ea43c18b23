// What the stamps of an activity buy.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/ActivityWindow.h"
#include "game/screens/store/UIConfirmDialogExchange.h"

namespace {
class UIWidgetActivityExchangeItem : public Widget {
 public:
  void InitData(const Config::ActivityResExchange& row) {
    m_exchangeInfo = &row;
    if (auto color = ParseColor(row.BgColorUp)) m_btnBgUp->GetNode().Get<Image>()->SetColor(*color);
    if (auto color = ParseColor(row.BgColorDown)) m_imgBgDown->SetColor(*color);
    m_tmpItemName->SetText(Localization::GetString(row.ExchangeName));
    Util::Res::LoadSprite(*m_imgItemIcon, row.Icon);
    m_tmpItemCount->SetText(FormatText("x{0}", row.ExchangeTo.Count));
    ShowPrice(*m_imgResIcon, *m_tmpResNumber, ResData::GetResType(row.ExchangeFrom.ItemId), row.ExchangeFrom.Count);
    GameResChangeEvent.Add<&UIWidgetActivityExchangeItem::CheckResEnough>(this);
    RefreshUI();
  }

 private:
  void RefreshUI() {
    const auto& [mode, id] = std::tie(m_exchangeInfo->Mode, m_exchangeInfo->Id);
    m_goLimit->SetActive(m_exchangeInfo->Limit > 0);
    m_tmpLimitNumber->SetText(FormatText("{0}/{1}", Activities().GetExchangeCount(mode, id), m_exchangeInfo->Limit));
    m_goLock->SetActive(IsLocked() || IsExchangeLimitReached());
    m_tmpLockInfo->SetText(IsLocked() ? GetLockInfo() : Localization::GetString("达到兑换上限"));
    m_btnBgUp->interactable = !IsLocked();
    CheckResEnough();
  }
  void CheckResEnough() { m_tmpResNumber->SetColor(PriceColor(CanPay())); }

  bool CanPay() const {
    return Resources().GetRes(m_exchangeInfo->ExchangeFrom.ItemId) >= m_exchangeInfo->ExchangeFrom.Count;
  }
  bool IsLocked() const { return !ActivityRedDotManager::IsExchangeItemUnlocked(*m_exchangeInfo); }
  bool IsExchangeLimitReached() const { return ActivityRedDotManager::IsExchangeLimitReached(*m_exchangeInfo); }
  std::string GetLockInfo() const {
    const bool isStage = m_exchangeInfo->ConsumeType == ConsumeType::Stage;
    const char* text = !isStage                            ? "需要消耗{0}个资源"
                       : m_exchangeInfo->Mode == "endless" ? "需要完成第{0}层"
                                                           : "需要完成第{0}波";
    return FormatText(Localization::GetString(text), m_exchangeInfo->Param.value_or(0));
  }

  void OnClickBgUpBtn() {
    if (IsLocked()) return ShowQuickTip("该兑换项尚未解锁");
    if (IsExchangeLimitReached()) return ShowQuickTip("已达到兑换次数上限");
    if (!CanPay()) return ShowQuickTip("UIQuickTips:ResNotEnough");
    UIConfirmDialogExchange::ShowConfirmDialogActivityExchange(m_exchangeInfo->Mode, m_exchangeInfo->Id, "", "",
                                                               [self = Ref(this)] {
                                                                 if (self) self->RefreshUI();
                                                               });
  }
  void OnClickLockMaskBtn() {
    if (IsLocked()) ShowQuickTipText(GetLockInfo());
    if (IsExchangeLimitReached()) ShowQuickTip("已达到兑换次数上限");
  }

  const Config::ActivityResExchange* m_exchangeInfo = nullptr;
  Bound<Button> m_btnBgUp{this, "m_btnBgUp", &UIWidgetActivityExchangeItem::OnClickBgUpBtn};
  Bound<Label> m_tmpItemName{this, "m_btnBgUp/m_tmpItemName"};
  Bound<Image> m_imgItemIcon{this, "m_btnBgUp/m_imgItemIcon"};
  Bound<Label> m_tmpItemCount{this, "m_btnBgUp/m_tmpItemCount"};
  Bound<Node> m_goLimit{this, "m_btnBgUp/m_goLimit"};
  Bound<Label> m_tmpLimitNumber{this, "m_btnBgUp/m_goLimit/m_tmpLimitNumber"};
  Bound<Image> m_imgBgDown{this, "m_btnBgUp/m_imgBgDown"};
  Bound<Image> m_imgResIcon{this, "m_btnBgUp/m_imgBgDown/m_imgResIcon"};
  Bound<Label> m_tmpResNumber{this, "m_btnBgUp/m_imgBgDown/m_tmpResNumber"};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Button> m_btnLockMask{this, "m_goLock/m_btnLockMask", &UIWidgetActivityExchangeItem::OnClickLockMaskBtn};
  Bound<Label> m_tmpLockInfo{this, "m_goLock/m_btnLockMask/m_tmpLockInfo"};
};
REGISTER(Widget, UIWidgetActivityExchangeItem);

class UIActivityExchangePanel : public ActivityWindow {
 public:
  void OnCreate() override {
    const bool isEndless = m_mode == "endless";
    UIWidgetResItem::CreateResItem(*this, *resources,
                                   isEndless ? ResType::EndlessExchangeCoin : ResType::TowerExchangeCoin);
    m_goBgEndless->SetActive(isEndless);
    m_goBgTower->SetActive(!isEndless);
    std::vector<const Config::ActivityResExchange*> rows;
    for (const Config::ActivityResExchange& row : Tables::TbActivityResExchange.DataList())
      if (row.Mode == m_mode) rows.push_back(&row);
    m_itemList.Adjust(m_itemContent, rows.size(), NewItemsPerFrame,
                      [rows](UIWidgetActivityExchangeItem& item, size_t i) { item.InitData(*rows[i]); });
    UpdateRedDotStates();
  }

 private:
  static constexpr size_t NewItemsPerFrame = 3;

  void UpdateRedDotStates() override {
    m_goTaskRedDot->SetActive(ActivityRedDotManager::HasCollectableTaskRewards(m_mode));
    m_goShopRedDot->SetActive(ActivityRedDotManager::HasFreeGiftsToCollect(m_mode));
  }
  void OnClickTaskBtn() { Windows::Show("UIActivityTaskPanel", m_mode); }
  void OnClickShopBtn() { Windows::Show("UIActivityGiftPanel", m_mode); }
  void OnClickCloseBtn() { Close(); }

  WidgetList<UIWidgetActivityExchangeItem> m_itemList{this};
  Bound<Node> resources{this, "resources"};
  Bound<Node> m_goBgEndless{this, "m_goBgEndless"};
  Bound<Node> m_goBgTower{this, "m_goBgTower"};  // the stairs have no wheel that leads to tasks and gifts
  Bound<Button> m_btnTask{this, "m_goBgTower/functionGrp/m_btnTask", &UIActivityExchangePanel::OnClickTaskBtn};
  Bound<Node> m_goTaskRedDot{this, "m_goBgTower/functionGrp/m_btnTask/m_goTaskRedDot"};
  Bound<Button> m_btnShop{this, "m_goBgTower/functionGrp/m_btnShop", &UIActivityExchangePanel::OnClickShopBtn};
  Bound<Node> m_goShopRedDot{this, "m_goBgTower/functionGrp/m_btnShop/m_goShopRedDot"};
  Bound<Node> m_itemContent{this, "itemGrp/Scroll View/Viewport/m_itemContent"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIActivityExchangePanel::OnClickCloseBtn};
};
REGISTER(Window, UIActivityExchangePanel);
}  // namespace
