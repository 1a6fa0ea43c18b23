#include "game/screens/battle/CardHand.h"

#include <algorithm>
#include <stdexcept>

#include "base/Contains.h"
#include "base/Random.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/config/GlobalConfig.h"
#include "game/player/GameUnlockData.h"

namespace {
bool Fits(const Config::CardDataBase& card, const Config::WeaponBaseInfo* weapon) {
  const auto* move = Tables::TbCardDataDetailWeaponAction.GetOrDefault(card.Id);
  return move && weapon &&
         (move->WeaponSubType == weapon->WeaponSubType || Contains(move->WeaponNameList, weapon->WeaponName));
}

bool Holds(const Config::CardPreConditionBean& condition, const std::vector<int>& owned) {
  const auto isOwned = [&](int card) { return Contains(owned, card); };
  switch (condition.PreConditionType) {
    case CardPreCondition::None:
      return true;
    case CardPreCondition::Any:
      return std::ranges::any_of(condition.Cards, isOwned);
    case CardPreCondition::All:
      return std::ranges::all_of(condition.Cards, isOwned);
    case CardPreCondition::Count:
      return std::ranges::count_if(condition.Cards, isOwned) >= condition.Count;
    case CardPreCondition::AnyCount:
      return static_cast<int>(owned.size()) >= condition.Count;
  }
  throw std::out_of_range("PreConditionType");
}
}  // namespace

bool IsCardAvailable(const Config::CardDataBase& card, const CardTaker& taker) {
  if (!card.IsEnable || Contains(card.ExcludeByStageType, taker.stageType)) return false;
  if (card.CardType == CardType::WeaponAction && !Fits(card, taker.weapon)) return false;
  if (card.Limit != 0 && std::ranges::count(taker.owned, card.Id) >= card.Limit) return false;
  for (const Config::CardPreConditionBean& condition : card.PreCondition)
    if (!Holds(condition, taker.owned)) return false;
  if (std::ranges::any_of(card.Mutex, [&](int other) { return Contains(taker.owned, other); })) return false;
  return !card.UnlockConfig_Ref || Unlocks().IsUseUnlock(card.UnlockConfig_Ref->FeatureKey);
}

CardHand AvailableCards(std::initializer_list<CardType> types, const CardTaker& taker) {
  CardHand cards;
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList())
    if (Contains(types, card.CardType) && IsCardAvailable(card, taker)) cards.push_back(&card);
  return cards;
}

// ---- Dealing

// Leaves enough for a hand.
void CardDealer::AvoidLastHand(CardHand& cards, size_t size) const {
  size_t spare = cards.size() > size ? cards.size() - size : 0;
  for (size_t i = 0; i < cards.size() && spare > 0;) {
    if (!Contains(lastChooseCard, cards[i])) {
      i++;
    } else {
      cards.erase(cards.begin() + static_cast<ptrdiff_t>(i));
      spare--;
    }
  }
}

CardHand CardDealer::Deal(CardHand cards, size_t size) {
  isHideRefresh = cards.size() <= size;
  AvoidLastHand(cards, size);
  Util::Random.Shuffle(cards);
  if (cards.size() > size) cards.resize(size);
  return lastChooseCard = cards;
}

CardHand CardDealer::DealLevelUp(CardHand cards, size_t size) {
  const BattleRunData& run = Run();
  CardHand hand;
  auto force = [&](std::initializer_list<CardType> types) {
    CardHand candidates;
    std::ranges::copy_if(cards, std::back_inserter(candidates),
                         [&](auto* card) { return Contains(types, card->CardType); });
    if (candidates.empty()) return;
    hand.push_back(Util::Random.Resuffle(candidates).front());
    std::erase(cards, hand.back());
  };
  if (Util::Random.RandomRoll(run.hands.WeaponActionRate)) force({CardType::WeaponAction});
  if (run.hands.SkillCardShowCount != 0 && run.hands.SkillCardShowCount % 3 == 0)
    for (int i = 0; i < 2; i++) force({CardType::Skill, CardType::GlobalSkill});

  Util::Random.Shuffle(cards);
  isHideRefresh = cards.size() <= size;
  AvoidLastHand(cards, size);
  for (size_t i = 0; i < cards.size() && hand.size() < size; i++) hand.push_back(cards[i]);
  Util::Random.Shuffle(hand);
  if (hand.size() > size) hand.resize(size);
  return lastChooseCard = hand;
}
