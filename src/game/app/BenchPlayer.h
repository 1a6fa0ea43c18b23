#pragma once
// Shared by the benchmarks that play the game.
#include <stdexcept>

#include "base/Record.h"
#include "framework/Options.h"
#include "game/config/Card.h"
#include "game/console/AutoPlayer.h"

// What a player owns on reaching a stage.
struct Growth {
  float stage = 0;                                     // running number, 1-1 is 0
  float rank = 1, tier = 1, level = 1;                 // of the weapon
  float jewelRank = 1, jewelTier = 1, jewelLevel = 1;  // of necklace and ring
  float petTier = 0;                                   // 0 without a pet
  float nails = 0, talents = 0;                        // upgrades of each tower attribute; talents bought
  RECORD(Growth, stage, rank, tier, level, jewelRank, jewelTier, jewelLevel, petTier, nails, talents)
};

namespace AutoPlayer {
inline void Follow(const Options& options) {
  const bool isKind = options.towers > 0 && Tables::TbCardDataDetailBuilding.GetOrDefault(TowerCard(options.towers, 1));
  if (options.towers != -1 && options.towers != 0 && !isKind)
    throw std::invalid_argument("--towers: 0 or the number of a tower in constants.table");
  hasSense = options.sense;
  isStill = options.still;
  towerKind = options.towers;
}
}  // namespace AutoPlayer
