// The shop: tokens for money, exchanges, and presents for a short video.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/player/BagData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/ProductButton.h"
#include "game/screens/common/RewardVideoBtn.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/store/UIConfirmDialogExchange.h"

namespace {
// ---- Presents of the day

// Players who removed ads get 1.5 times as much, rounded up.
void GiveDeal(const std::vector<Config::RewardBean>& rewards) {
  std::vector<ItemReward> granted;
  for (const Config::RewardBean& reward : rewards) {
    const float count = static_cast<float>(reward.Count) * (Purchases().IsRemoveAds() ? 1.5f : 1.f);
    granted.push_back({reward.ItemId, CeilToInt(count)});
  }
  ShowRewardPanel(Bag().GetRewards(granted), "");
}

class DailyDeal : public Widget {
 public:
  void OnCreate() override { ::OnIapPurchased.Add<&DailyDeal::OnIapPurchased>(this); }

 protected:
  DailyDeal(const char* videoPath, const char* tagPath) : m_goRewardBtn(this, videoPath), m_goGiftTag(this, tagPath) {}
  void Bind(const Config::ResDailyDeal& row, std::vector<Config::RewardBean> rewards) {
    m_goRewardBtn->InitByRewardKey(row.RewardVideoKey);
    // The bag owns the reward: it is given also when the shop was closed during the video.
    m_goRewardBtn->OnSuccess.Add(&Bag(), [rewards = std::move(rewards)] { GiveDeal(rewards); });
    OnIapPurchased();
  }
  Bound<RewardVideoBtn> m_goRewardBtn;

 private:
  void OnIapPurchased() { m_goGiftTag->SetActive(Purchases().IsRemoveAds()); }
  Bound<Node> m_goGiftTag;
};

class UIWidgetSimpleDailyDealItem : public DailyDeal {
 public:
  UIWidgetSimpleDailyDealItem() : DailyDeal("m_btnRewardBg/m_goRewardBtn", "m_btnRewardBg/m_goGiftTag") {}
  void InitByData(const Config::ResDailyDeal& row) {
    Bind(row, {*row.SimpleExchange});
    Util::Res::LoadSprite(*m_imgResTypeExchangeTo, row.Icon);
    Util::Res::LoadSprite(*m_btnRewardBg->GetNode().Get<Image>(), row.BgImg);
    m_tmpResCountExchangeTo->SetText(std::to_string(row.SimpleExchange->Count));
    m_tmpExchangeName->SetText(Localization::GetString(row.ExchangeName));
  }

 private:
  void OnClickRewardBgBtn() { m_goRewardBtn->OnRewardClick(); }
  Bound<Button> m_btnRewardBg{this, "m_btnRewardBg", &UIWidgetSimpleDailyDealItem::OnClickRewardBgBtn};
  Bound<Image> m_imgResTypeExchangeTo{this, "m_btnRewardBg/show/icoGrp/m_imgResTypeExchangeTo"};
  Bound<Label> m_tmpResCountExchangeTo{this, "m_btnRewardBg/m_tmpResCountExchangeTo"};
  Bound<Label> m_tmpExchangeName{this, "m_btnRewardBg/m_tmpExchangeName"};
};
REGISTER(Widget, UIWidgetSimpleDailyDealItem);

class UIWidgetMultiDailyDealItem : public DailyDeal {
 public:
  UIWidgetMultiDailyDealItem() : DailyDeal("m_goRewardBtn", "m_goGiftTag") {}
  void InitByData(const Config::ResDailyDeal& row) {
    Bound<Node>* const cells[] = {&m_itemRes1, &m_itemRes2, &m_itemRes3, &m_itemRes4, &m_itemRes5};
    if (row.MultiExchange.size() != std::size(cells))
      return Log::Error("dailyDeal {} MultiExchange 应该配置5个奖励资源", row.Id);
    for (size_t i = 0; i < std::size(cells); i++)
      CreateWidget<UIWidgetResItemTip>(*cells[i])->LoadResItem(row.MultiExchange[i].ItemId, row.MultiExchange[i].Count);
    Bind(row, row.MultiExchange);
  }

 private:
  void OnClickRewardBtnBtn() { m_goRewardBtn->OnRewardClick(); }
  Bound<Button> m_btnRewardBtn{this, "m_btnRewardBtn", &UIWidgetMultiDailyDealItem::OnClickRewardBtnBtn};
  Bound<Node> m_itemRes1{this, "m_btnRewardBtn/show/m_itemRes1"};
  Bound<Node> m_itemRes2{this, "m_btnRewardBtn/show/m_itemRes2"};
  Bound<Node> m_itemRes3{this, "m_btnRewardBtn/show/m_itemRes3"};
  Bound<Node> m_itemRes4{this, "m_btnRewardBtn/show/m_itemRes4"};
  Bound<Node> m_itemRes5{this, "m_btnRewardBtn/show/m_itemRes5"};
};
REGISTER(Widget, UIWidgetMultiDailyDealItem);

class UIWidgetDailyDealGroup : public Widget {
 public:
  void OnCreate() override {
    for (const Config::ResDailyDeal& row : Tables::TbResDailyDeal.DataList())
      if (row.IsSimple)
        CreateWidgetUnder<UIWidgetSimpleDailyDealItem>(m_itemSimpleContent)->InitByData(row);
      else
        CreateWidget<UIWidgetMultiDailyDealItem>(m_itemMultiDailyDealItem)->InitByData(row);
  }

 private:
  Bound<Node> m_itemSimpleContent{this, "m_goAllContent/m_itemSimpleContent"};
  Bound<Node> m_itemMultiDailyDealItem{this, "m_goAllContent/m_itemMultiDailyDealItem"};
};
REGISTER(Widget, UIWidgetDailyDealGroup);

// ---- Tokens for money

class UIWidgetResPurchaseItem : public Widget {
 public:
  void InitByData(const Config::ResPurchase& row) {
    Util::Res::LoadSprite(*m_imgIcon, row.Icon);
    m_tmpBaseAmount->SetText(std::to_string(row.BaseItem.Count));
    m_tmpExtraAmount->SetText(FormatText(Localization::GetString("UIWidgetResPurchaseItem:Gift"), row.ExtraItem.Count));
    m_tmpName->SetText(Localization::GetString(row.PackageName));
    m_btnPurchase->SetProductId(row.ProductId);
  }

 private:
  Bound<ProductButton> m_btnPurchase{this, "m_btnPurchase"};
  Bound<Label> m_tmpExtraAmount{this, "m_btnPurchase/giftTag/m_tmpExtraAmount"};
  Bound<Image> m_imgIcon{this, "show/icoGrp/m_imgIcon"};
  Bound<Label> m_tmpBaseAmount{this, "m_tmpBaseAmount"};
  Bound<Label> m_tmpName{this, "m_tmpName"};
};
REGISTER(Widget, UIWidgetResPurchaseItem);

class UIWidgetResPurchaseGroup : public Widget {
 public:
  void OnCreate() override {
    for (const Config::ResPurchase& row : Tables::TbResPurchase.DataList())
      CreateWidgetUnder<UIWidgetResPurchaseItem>(m_itemContentResPruchase)->InitByData(row);
  }

 private:
  Bound<Node> m_itemContentResPruchase{this, "m_itemContentResPruchase"};
};
REGISTER(Widget, UIWidgetResPurchaseGroup);

// ---- Exchanges

class UIWidgetResExchangeItem : public Widget {
 public:
  void InitByData(const Config::ResExchange& row) {
    _resExchangeInfo = &row;
    const Config::ItemBaseInfo& cost = Tables::TbItemBaseInfo.Get(row.ExchangeFrom.ItemId);
    Util::Res::LoadSprite(*m_imgResTypeExchangeFrom, cost.ItemBaseType_Ref->ItemIcon);
    m_tmpResCountExchangeFrom->SetText(std::to_string(row.ExchangeFrom.Count));
    Util::Res::LoadSprite(*m_imgResTypeExchangeTo, row.Icon);
    m_tmpResCountExchangeTo->SetText(std::to_string(row.ExchangeTo.Count));
    m_tmpExchangeName->SetText(Localization::GetString(row.ExchangeName));
    Util::Res::LoadSprite(*m_btnExchangeBg->GetNode().Get<Image>(), row.BgImg);
    GameResChangeEvent.Add<&UIWidgetResExchangeItem::CheckResEnough>(this);
    CheckResEnough();
  }

 private:
  bool CanPay() const {
    return Resources().GetRes(_resExchangeInfo->ExchangeFrom.ItemId) >= _resExchangeInfo->ExchangeFrom.Count;
  }
  void CheckResEnough() { m_tmpResCountExchangeFrom->SetColor(PriceColor(CanPay())); }
  void OnClickExchangeBgBtn() {
    if (!CanPay()) return ShowQuickTip("UIQuickTips:ResNotEnough");
    UIConfirmDialogExchange::ShowConfirmDialogExchange(_resExchangeInfo->Id);
  }

  const Config::ResExchange* _resExchangeInfo = nullptr;
  Bound<Button> m_btnExchangeBg{this, "m_btnExchangeBg", &UIWidgetResExchangeItem::OnClickExchangeBgBtn};
  Bound<Image> m_imgResTypeExchangeFrom{this, "m_btnExchangeBg/m_goPrice/m_imgResTypeExchangeFrom"};
  Bound<Label> m_tmpResCountExchangeFrom{this, "m_btnExchangeBg/m_goPrice/m_tmpResCountExchangeFrom"};
  Bound<Image> m_imgResTypeExchangeTo{this, "m_btnExchangeBg/show/icoGrp/m_imgResTypeExchangeTo"};
  Bound<Label> m_tmpResCountExchangeTo{this, "m_btnExchangeBg/m_tmpResCountExchangeTo"};
  Bound<Label> m_tmpExchangeName{this, "m_btnExchangeBg/m_tmpExchangeName"};
};
REGISTER(Widget, UIWidgetResExchangeItem);

class UIWidgetResExchangeGroup : public Widget {
 public:
  void OnCreate() override {
    enum { Owners = 1, Others = 2 };  // RequireRemoveAd: for players who removed ads, and for others
    const int player = Purchases().IsRemoveAds() ? Owners : Others;
    for (const Config::ResExchange& row : Tables::TbResExchange.DataList())
      if (row.RequireRemoveAd.value_or(player) == player)
        CreateWidgetUnder<UIWidgetResExchangeItem>(m_itemContent)->InitByData(row);
  }

 private:
  Bound<Node> m_itemContent{this, "m_itemContent"};
};
REGISTER(Widget, UIWidgetResExchangeGroup);

// ---- The window

class UIShopSystemPanel : public Window {
 public:
  void OnCreate() override {
    UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::Diamond);
    UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::AdTicket);
    CreateWidgetUnder<UIWidgetResPurchaseGroup>(m_itemPoolContent);
    CreateWidgetUnder<UIWidgetResExchangeGroup>(m_itemPoolContent);
    CreateWidgetUnder<UIWidgetDailyDealGroup>(m_itemPoolContent);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Bound<Node> m_itemPoolContent{this, "item/m_goShopScroll/Viewport/m_itemPoolContent"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIShopSystemPanel::OnClickCloseBtn};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
};
REGISTER(Window, UIShopSystemPanel);
}  // namespace
