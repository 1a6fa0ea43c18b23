#include "game/screens/store/UIWidgetMonthly.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/config/Pass.h"
#include "game/player/MonthlyCardData.h"

void UIWidgetVipFeature::InitByFeatureKey(const std::string& featureKey, const std::string& featureColor) {
  m_tmpRewardText->SetText(Localization::GetString(featureKey));
  if (auto color = ParseColor(featureColor)) m_imgBg->SetColor(*color);
}
REGISTER(Widget, UIWidgetVipFeature);

void UIWidgetMonthly::OnCreate() {
  _activeResItem = CreateWidget<UIWidgetResItemTipWithGot>(m_itemActiveItem);
  _dailyResItem1 = CreateWidget<UIWidgetResItemTipWithGot>(m_itemDailyItem1);
  _dailyResItem2 = CreateWidget<UIWidgetResItemTipWithGot>(m_itemDailyItem2);
  OnGiftClaimed.Add<&UIWidgetMonthly::RefreshState>(this);
  OnNewDay.Add<&UIWidgetMonthly::RefreshState>(this);
  OnMonthlyCardPurchased.Add<&UIWidgetMonthly::RefreshState>(this);
}

void UIWidgetMonthly::InitByMonthlyCardId(int cardId) {
  _monthlyCardId = cardId;
  const Config::MonthlyCardTemplate& card = Tables::TbMonthlyCardTemplate.Get(cardId);
  m_btnBuy->SetProductId(card.ProductId.value_or(""));
  _activeResItem->LoadResItem(card.ActiveReward.value_or(Config::RewardBean{}), card.FeatureIcon);
  m_tmpTitle->SetText(Localization::GetString(card.Name));
  m_tmpTerm->SetText(FormatText(Localization::GetString("UIWidgetMonthly:Term"), card.DurationDay));
  if (card.DailyRewards.size() != 2) return Log::Error("月卡的每日奖励应该配置2种!");
  _dailyResItem1->LoadResItem(card.DailyRewards[0], card.FeatureIcon);
  _dailyResItem2->LoadResItem(card.DailyRewards[1], card.FeatureIcon);
  RefreshState();
  features.Adjust(m_itemVipFeature, card.VipFeatureDesc.size(), card.VipFeatureDesc.size(),
                  [&card](UIWidgetVipFeature& line, size_t i) {
                    line.InitByFeatureKey(card.VipFeatureDesc[i], card.FeatureColor);
                  });
}

void UIWidgetMonthly::RefreshState() {
  std::string today = Util::DateUtils::GetFormattedDate();
  const PlayerMonthlyCardInfo* held = MonthlyCards().ActiveCards.FindIf([&](const PlayerMonthlyCardInfo& card) {
    return card.CardTemplateId == _monthlyCardId && !card.IsExpired(today);
  });
  for (Node* node : {&*m_goActive, &*m_goTimeGrp, &*m_goComplete}) node->SetActive(held);
  for (Node* node : {&*m_goNotActive, &m_btnBuy->GetNode()}) node->SetActive(!held);
  _activeResItem->SetGot(held);
  _dailyResItem1->SetGot(held && held->IsClaimedToday(today));
  _dailyResItem2->SetGot(held && held->IsClaimedToday(today));
  if (!held) return;
  int daysLeft = 9999;  // for ever
  DateTime last, now;
  if (held->ExpireDate != held->Forever && DateTime::FromText(held->ExpireDate, last) && DateTime::FromText(today, now))
    daysLeft = (last - now).Days() + 1;
  m_tmpLeftDay->SetText(FormatText(Localization::GetString("{0}天"), daysLeft));
}
REGISTER(Widget, UIWidgetMonthly);
