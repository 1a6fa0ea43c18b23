#include "game/player/MonthlyCardData.h"

#include "base/Contains.h"
#include "base/Log.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/config/Pass.h"
#include "game/player/GameUnlockData.h"
#include "game/player/PlayerFeatureData.h"

using Tables::TbMonthlyCardTemplate;

namespace {
constexpr int FreeCards[] = {1, 2};

std::string AddDays(const std::string& date, int days) {
  DateTime day = Util::DateUtils::GetFixedZoneTime();
  DateTime::FromText(date, day);
  return day.AddDays(days).DateText();
}
}  // namespace

Task<> MonthlyCardData::InitFreeData() {
  co_await Delay(0.35);
  for (int card : FreeCards)
    if (!IsCardActive(card)) ActivateOrExtendCard(card);
  CleanupExpiredCards();
  for (const PlayerMonthlyCardInfo& card : ActiveCards)
    if (!TbMonthlyCardTemplate.GetOrDefault(card.CardTemplateId))
      Log::Error("MonthlyCardTemplate not found for id: {}", card.CardTemplateId);
}

void MonthlyCardData::ActivateOrExtendCard(int cardTemplateId) {
  const Config::MonthlyCardTemplate* row = TbMonthlyCardTemplate.GetOrDefault(cardTemplateId);
  if (!row) return Log::Error("MonthlyCardTemplate not found for id: {}", cardTemplateId);
  std::string today = Util::DateUtils::GetFormattedDate();
  PlayerMonthlyCardInfo* card = ActiveCards.FindIf([&](const PlayerMonthlyCardInfo& held) {
    return held.CardTemplateId == cardTemplateId && !held.IsExpired(today);
  });
  if (card) {
    if (card->ExpireDate != card->Forever) card->ExpireDate = AddDays(card->ExpireDate, row->DurationDay);
  } else {
    card = &ActiveCards.emplace_back();
    card->CardTemplateId = cardTemplateId;
    card->PurchaseDate = today;
    card->ExpireDate = row->DurationDay == -1 ? card->Forever : AddDays(today, row->DurationDay - 1);
    for (const std::string& feature : row->VipFeature)
      PlayerFeatures().AddFeature(feature, std::to_string(cardTemplateId));
  }
  CleanupExpiredCards();
  SaveData();
}

// A feature ends with the last card that grants it. Expired cards stay listed: the clock may only be ahead.
void MonthlyCardData::CleanupExpiredCards() {
  const std::string today = Util::DateUtils::GetFormattedDate();
  OrderedMap<std::string, std::string> due;  // the card of each feature
  OrderedSet<std::string> ended;
  for (const PlayerMonthlyCardInfo& card : ActiveCards) {
    const std::string source = std::to_string(card.CardTemplateId);
    const auto* row = TbMonthlyCardTemplate.GetOrDefault(card.CardTemplateId);
    if (card.IsExpired(today)) ended.Add(source);
    if (!row || card.IsExpired(today)) continue;
    if (row->ProductId) Unlocks().Open("vipSystem");  // its daily rewards wait there
    for (const std::string& feature : row->VipFeature) due[feature] = source;
  }
  PlayerFeatureData& features = PlayerFeatures();
  const auto granted = features.ActiveFeatures;
  for (const auto& [feature, source] : granted)
    if (ended.Contains(source) && !due.Contains(feature)) features.RemoveFeature(feature);
  for (const auto& [feature, source] : due)
    if (!granted.Contains(feature)) features.AddFeature(feature, source);
}

bool MonthlyCardData::IsCardActive(int cardTemplateId) const {
  std::string today = Util::DateUtils::GetFormattedDate();
  for (const PlayerMonthlyCardInfo& card : ActiveCards)
    if (card.CardTemplateId == cardTemplateId && !card.IsExpired(today)) return true;
  return false;
}

std::vector<PlayerMonthlyCardInfo*> MonthlyCardData::GetActiveCardInfoBySource(const std::string& source) {
  std::vector<PlayerMonthlyCardInfo*> cards;
  for (PlayerMonthlyCardInfo& card : ActiveCards) {
    const auto* row = TbMonthlyCardTemplate.GetOrDefault(card.CardTemplateId);
    if (row && row->Source == source) cards.push_back(&card);
  }
  return cards;
}
std::vector<PlayerMonthlyCardInfo*> MonthlyCardData::GetClaimableCards(const std::string& source) {
  std::vector<PlayerMonthlyCardInfo*> cards = GetActiveCardInfoBySource(source);
  std::string today = Util::DateUtils::GetFormattedDate();
  std::erase_if(
      cards, [&](const PlayerMonthlyCardInfo* card) { return card->IsExpired(today) || card->IsClaimedToday(today); });
  return cards;
}
void MonthlyCardData::MarkCardAsClaimedToday(PlayerMonthlyCardInfo* cardInfo) {
  if (!cardInfo) return;
  cardInfo->LastClaimDate = Util::DateUtils::GetFormattedDate();
  SaveData();
}

std::vector<Config::RewardBean> MonthlyCardData::GetDailyRewards(const PlayerMonthlyCardInfo& card) {
  const Config::MonthlyCardTemplate& row = TbMonthlyCardTemplate.Get(card.CardTemplateId);
  std::vector<Config::RewardBean> rewards = row.DailyRewards;
  rewards.insert(rewards.end(), row.FeatureRewards.begin(), row.FeatureRewards.end());
  return rewards;
}
std::vector<Config::RewardBean> MonthlyCardData::CollectDailyRewards(const std::string& source) {
  std::vector<Config::RewardBean> rewards;
  for (PlayerMonthlyCardInfo* card : GetClaimableCards(source)) {
    MarkCardAsClaimedToday(card);
    const std::vector<Config::RewardBean> more = GetDailyRewards(*card);
    rewards.insert(rewards.end(), more.begin(), more.end());
  }
  if (!rewards.empty()) LogEvent("DailyGift", {{"source", source}});
  return rewards;
}
