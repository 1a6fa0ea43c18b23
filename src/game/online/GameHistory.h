#pragma once
// Tells which of two copies of a game has gone on from the other.
//
// Each run of the program gives the changes that it makes a number, and a copy names the last one of every run that has
// changed it. So a copy has gone on from another one when it knows that one's last change. When neither knows the
// other's, both have gone on since they were the same, and only the player can say which one he wants.
#include <string>

#include "base/OrderedMap.h"
#include "base/Record.h"

struct GameHistory {
  OrderedMap<std::string, int> changes;  // by run; the last change is the one at the end
  std::string mark;                      // of the game after it, as MarkOfGame has it
  RECORD(GameHistory, changes, mark)

  static constexpr char Member[] = "history";          // of the save document
  static GameHistory Of(const std::string& document);  // an empty one when it has none

  void Add(const std::string& run, int change);
  void Join(const GameHistory& other);
  bool Knows(const GameHistory& other) const;  // false for one without changes
};
