#pragma once
// A version vector: tells which of two copies of a game is newer.
//
// Each run of the program numbers its changes, and a copy lists the last change of every run that has changed it. A
// copy continues another one when it knows that one's last change. When neither knows the other's, both have changed
// since they were the same, and only the player can choose.
#include <string>

#include "base/OrderedMap.h"
#include "base/Record.h"

struct GameHistory {
  OrderedMap<std::string, int> changes;  // by run; the last change is the one at the end
  std::string mark;                      // ProgressChecksum after the last change
  RECORD(GameHistory, changes, mark)

  static constexpr char Member[] = "history";          // of the save document
  static GameHistory Of(const std::string& document);  // an empty one when it has none
  static GameHistory Load();                           // of the save on this device
  void Store() const;

  void Add(const std::string& run, int change);
  void Join(const GameHistory& other);
  bool Contains(const GameHistory& other) const;  // false for one without changes
};
