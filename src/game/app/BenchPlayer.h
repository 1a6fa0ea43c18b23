#pragma once
// What the players of measurements have in common.
#include "base/Record.h"
#include "game/battle/stage/ScriptPlayer.h"

namespace Config {
struct TalentBaseInfo;
}

// What a player owns when he comes to a stage.
struct Growth {
  float stage = 0;                                     // counted through, 1-1 is 0
  float rank = 1, tier = 1, level = 1;                 // of his weapon
  float jewelRank = 1, jewelTier = 1, jewelLevel = 1;  // of necklace and ring
  float petTier = 0;                                   // 0 without a pet
  float nails = 0, talents = 0;                        // in each attribute of his towers; bought
  RECORD(Growth, stage, rank, tier, level, jewelRank, jewelTier, jewelLevel, petTier, nails, talents)
};

// The cheapest talent that the player could buy now; null when every open grid has all that it takes.
const Config::TalentBaseInfo* NextTalent();
