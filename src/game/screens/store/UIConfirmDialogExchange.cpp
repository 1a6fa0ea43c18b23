#include "game/screens/store/UIConfirmDialogExchange.h"

#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"

REGISTER(Window, UIConfirmDialogExchange);

void UIConfirmDialogExchange::ShowConfirmDialogExchange(int exchangeId, const std::string& title,
                                                        const std::string& content, const Action& okAction,
                                                        const Action& cancelAction, const std::string& okText,
                                                        const std::string& cancelText) {
  Windows::Open<UIConfirmDialogExchange>(title, content, okAction, cancelAction, okText, cancelText, exchangeId);
}
void UIConfirmDialogExchange::ShowConfirmDialogActivityExchange(const std::string& mode, int exchangeId,
                                                                const std::string& title, const std::string& content,
                                                                const Action& okAction, const Action& cancelAction,
                                                                const std::string& okText,
                                                                const std::string& cancelText) {
  Windows::Open<UIConfirmDialogExchange>(title, content, okAction, cancelAction, okText, cancelText, mode, exchangeId);
}

// A new question replaces the old one, also while that one closes.
void UIConfirmDialogExchange::OnRefresh() {
  SetText(*m_tmpTitle, 0, "兑换确认");
  SetText(*m_tmpContent, 1, "是否确认兑换？");
  m_okAction = Argument<Action>(2, {});
  m_cancelAction = Argument<Action>(3, {});
  SetText(*m_tmpOk, 4, "确定");
  SetText(*m_tmpCancel, 5, "取消");
  m_activityMode = Argument<std::string>(6).value_or("");  // else the exchange
  exchangeId = Argument(m_activityMode.empty() ? 6 : 7, 0);
  isAnswered = false;
  from = to = {};
  if (m_activityMode.empty()) {
    if (!Offer(Tables::TbResExchange.GetOrDefault(exchangeId))) Log::Error("未找到资源兑换配置: id={}", exchangeId);
  } else if (!Offer(Tables::TbActivityResExchange.Get(m_activityMode, exchangeId))) {
    Log::Error("未找到活动兑换配置: mode={}, id={}", m_activityMode, exchangeId);
  }
  ShowThings();
  Animator::PlayOn(Find("center"), "Show");
}

template <class Row>
bool UIConfirmDialogExchange::Offer(const Row* row) {
  if (!row) return false;
  from = row->ExchangeFrom;
  to = row->ExchangeTo;
  return true;
}

void UIConfirmDialogExchange::SetText(Label& label, size_t argument, const char* fallback) {
  const auto text = Argument<std::string>(argument, "");
  label.SetText(Localization::GetString(text.empty() ? fallback : text));
}

void UIConfirmDialogExchange::ShowThings() {
  CreateWidget<UIWidgetResItemTip>(m_itemResFrom)->LoadResItem(from ? from->ItemId : 0, from ? from->Count : 0);
  const Config::ItemBaseInfo* good = to ? Tables::TbItemBaseInfo.GetOrDefault(to->ItemId) : nullptr;
  const bool isEquip = good && good->ItemBaseType_Ref->ItemType == ItemType::Equip;
  CreateWidget<UIWidgetResItemTip>(m_itemResTo, !isEquip)->LoadResItem(good ? to->ItemId : 0, good ? to->Count : 0);
  auto* equip = CreateWidget<UIWidgetEquipItemTip>(m_itemEquipTo, isEquip);
  if (isEquip) equip->InitByData(to->ItemId);
}

// Pays, gives and counts in one step, so that a save holds all of it or nothing.
void UIConfirmDialogExchange::Exchange() {
  if (!from || !to) return;
  ResData& wallet = Resources();
  if (wallet.GetRes(from->ItemId) < from->Count) return ShowQuickTip("UIQuickTips:ResNotEnough");
  wallet.UseRes(ResData::GetResType(from->ItemId), from->Count);
  const std::vector<ItemReward> rewards = Bag().GetRewards(std::vector<ItemReward>{{to->ItemId, to->Count}});
  if (!m_activityMode.empty()) {
    Activities().AddExchangeCount(m_activityMode, exchangeId, 1);
    Activities().AddExchangeConsume(m_activityMode, from->Count);
  }
  ShowRewardPanel(rewards, "");
}

void UIConfirmDialogExchange::OnClickOkBtn() {
  if (isAnswered) return;
  try {
    Exchange();
  } catch (const std::exception& e) {
    Log::Error("兑换执行失败: {}", e.what());
    return ShowQuickTip("兑换失败，请重试");
  }
  Answer(m_okAction);
}
void UIConfirmDialogExchange::Answer(Action& chosen) {
  if (std::exchange(isAnswered, true)) return;
  const Action action = std::exchange(chosen, {});
  Windows::Hide<UIConfirmDialogExchange>();  // first: the action may ask the next question
  if (action) action();
}
