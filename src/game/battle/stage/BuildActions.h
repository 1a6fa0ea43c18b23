#pragma once
// What the player can do on a build slot for gold, between two waves. A window or a script asks first what is offered
// there and at what price, and then does it. What cannot be paid tells the player so and changes nothing.
#include <optional>

class BattleEntityPlaceHolder;
namespace Config {
struct CardDataBase;
}

// Prices in gold. What has none is not offered.
struct BuildOffers {
  std::optional<int> build;       // on an empty place, or something new where a building has fallen for good
  std::optional<int> rebuild;     // what has fallen there, as it was
  std::optional<int> upgrade;     // to the next building in its row
  std::optional<int> chooseCard;  // a card for the building
  std::optional<int> promotion;   // the next level of a building that has drawn all cards of its level
  std::optional<int> repair;
  int cardsLeft = 0;          // to draw at this level
  bool hasNextLevel = false;  // of those that come with cards
  int campNeeded = 0;         // the camp must have this level first; 0 when it has
};

namespace BuildActions {
BuildOffers OffersAt(const BattleEntityPlaceHolder& slot);

// For the price that the player was shown. On a place for towers he then chooses which one, as after a promotion; a
// card is chosen too. False when he has too little.
bool Build(BattleEntityPlaceHolder& slot, int price);
bool Upgrade(BattleEntityPlaceHolder& slot, int price);
bool ChooseCard(BattleEntityPlaceHolder& slot, int price);
bool Promote(BattleEntityPlaceHolder& slot, int price);
bool Repair(BattleEntityPlaceHolder& slot);
bool Rebuild(BattleEntityPlaceHolder& slot);

// What he has chosen there: the building of that card, or something more for the one that stands.
void TakeCard(BattleEntityPlaceHolder& slot, const Config::CardDataBase& card);
}  // namespace BuildActions
