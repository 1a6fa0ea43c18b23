#pragma once
// What the player can do on a build slot for gold, between two waves. A window or a script first asks for the offers
// and their prices, then calls an action. Without enough gold it tells the player so and changes nothing.
#include <optional>

class BattleEntityPlaceHolder;
namespace Config {
struct CardDataBase;
}

// The next thing to buy for the building of a slot.
struct BuildStep {
  enum Kind { None, Build, Upgrade, ChooseCard, Promotion } kind = None;
  int price = 0;              // in gold, before discounts
  int cardsLeft = 0;          // to draw at this level
  bool hasNextLevel = false;  // another level with cards follows
  int campNeeded = 0;         // the camp must have this level before that one; 0 when it has
  bool IsAllowed() const { return kind != None && (kind != Promotion || !campNeeded); }
};

// Prices in gold; none: not offered.
struct BuildOffers {
  std::optional<int> build;       // on an empty slot, or in place of a building destroyed for good
  std::optional<int> rebuild;     // the destroyed building, as it was
  std::optional<int> upgrade;     // to the next building in its row
  std::optional<int> chooseCard;  // a card for the building
  std::optional<int> promotion;   // the next level of a building that has drawn all cards of its level
  std::optional<int> repair;
  int cardsLeft = 0;  // these three as in BuildStep
  bool hasNextLevel = false;
  int campNeeded = 0;
};

namespace BuildActions {
BuildStep NextStep(const BattleEntityPlaceHolder& slot);
BuildOffers OffersAt(const BattleEntityPlaceHolder& slot);

// For the price that the player was shown; false when nothing was done. After Build on a tower slot, ChooseCard and
// Promote a window asks for the card.
bool Build(BattleEntityPlaceHolder& slot, int price);
bool Upgrade(BattleEntityPlaceHolder& slot, int price);
bool ChooseCard(BattleEntityPlaceHolder& slot, int price);
bool Promote(BattleEntityPlaceHolder& slot, int price);
bool Repair(BattleEntityPlaceHolder& slot);
bool Rebuild(BattleEntityPlaceHolder& slot);

// Applies a chosen card: constructs its building, or improves the one that stands.
void TakeCard(BattleEntityPlaceHolder& slot, const Config::CardDataBase& card);
}  // namespace BuildActions
