#include "game/screens/store/UIWidgetDailyGift.h"

#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/config/Pass.h"
#include "game/player/BagData.h"
#include "game/player/MonthlyCardData.h"

void UIWidgetResItemTipWithGot::LoadResItem(const Config::RewardBean& reward, const std::string& vipFeatureIcon) {
  UIWidgetResItemTip::LoadResItem(reward.ItemId, reward.Count);
  m_goVipType->SetActive(!vipFeatureIcon.empty());
  if (!vipFeatureIcon.empty()) Util::Res::LoadSprite(*m_imgVipTypeIcon, vipFeatureIcon);
}
REGISTER(Widget, UIWidgetResItemTipWithGot);

void UIWidgetDailyGift::OnCreate() {
  OnMonthlyCardPurchased.Add<&UIWidgetDailyGift::InitData>(this);
  OnNewDay.Add<&UIWidgetDailyGift::InitData>(this);
}
void UIWidgetDailyGift::InitBySource(const std::string& source) {
  _source = source;
  InitData();
}

void UIWidgetDailyGift::InitData() {
  struct Cell {
    Config::RewardBean reward;
    std::string icon;
    bool isGot;
  };
  std::vector<Cell> cells;
  std::string today = Util::DateUtils::GetFormattedDate();
  for (const PlayerMonthlyCardInfo* card : MonthlyCards().GetActiveCardInfoBySource(_source))
    if (!card->IsExpired(today))
      for (const Config::RewardBean& reward : MonthlyCardData::GetDailyRewards(*card))
        cells.push_back(
            {reward, Tables::TbMonthlyCardTemplate.Get(card->CardTemplateId).FeatureIcon, card->IsClaimedToday(today)});
  itemList.Adjust(m_itemContent, cells.size(), cells.size(), [cells](UIWidgetResItemTipWithGot& cell, size_t i) {
    cell.LoadResItem(cells[i].reward, cells[i].icon);
    cell.SetGot(cells[i].isGot);
  });
  bool isDue = !MonthlyCards().GetClaimableCards(_source).empty();
  m_btnGet->GetNode().SetActive(isDue);
  m_goGot->SetActive(!isDue);
}

// Rewards are looked up again and marked before they are given: no second tap and no new day pays twice.
void UIWidgetDailyGift::OnClickGetBtn() {
  const std::vector<Config::RewardBean> rewards = MonthlyCards().CollectDailyRewards(_source);
  if (!rewards.empty()) ShowRewardPanel(Bag().GetRewards(rewards), "");
  OnGiftClaimed.Send();
  InitData();
}
REGISTER(Widget, UIWidgetDailyGift);
