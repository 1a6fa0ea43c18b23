#pragma once
// Which cards the player may be offered in a battle, and the hands dealt from them. The card windows share these rules;
// each has a dealer of its own.
#include "game/config/Card.h"
#include "game/config/StageType.h"

using CardHand = std::vector<const Config::CardDataBase*>;

// The state of the battle that decides which cards are available.
struct CardTaker {
  std::vector<int> owned;  // card ids; one that was taken twice is listed twice
  StageType stageType = StageType::Normal;
  const Config::WeaponBaseInfo* weapon = nullptr;  // special moves are offered for this one only
};

bool IsCardAvailable(const Config::CardDataBase& card, const CardTaker& taker);
CardHand AvailableCards(std::initializer_list<CardType> types, const CardTaker& taker);  // in the order of the table

class CardDealer {
 public:
  CardHand lastChooseCard;     // the hand that was shown last: the next one avoids it as far as it can
  bool isHideRefresh = false;  // the cards do not suffice for another hand

  CardHand Deal(CardHand cards, size_t size);
  // For a level-up of the hero. A special move grows likelier with each hand without one; the hand after every third
  // one holds two skills, if there are any. BattleRunData counts the hands, those of contracts included.
  CardHand DealLevelUp(CardHand cards, size_t size);

 private:
  void AvoidLastHand(CardHand& cards, size_t size) const;
};
