#include "game/battle/stage/HandRules.h"

#include <algorithm>

#include "game/config/Card.h"

void HandRules::UpdateCardChooseRate(const std::vector<const Config::CardDataBase*>& hand) {
  const bool hasAction = std::ranges::any_of(hand, [](auto* card) { return card->CardType == CardType::WeaponAction; });
  WeaponActionRate = hasAction ? 0 : WeaponActionRate + 0.15f;
  SkillCardShowCount++;
}
