#pragma once
// The modes of battle.
#include "base/Record.h"

ENUM(StageType, None = 0, Normal = 1, Middle = 2, Hard = 3, Expert = 4, Endless = 5, Bonus = 6,
     Activity_InfiniteBullet = 7, Activity_CastleDefense = 8, Activity_NoEscape = 9, Activity_JumpJoy = 10,
     Activity_FinalStage = 11, Tower = 12, All = 13)

// An activity battle: one weapon for all, neither equipment nor talents.
constexpr bool IsActivity(StageType type) {
  return type >= StageType::Activity_InfiniteBullet && type <= StageType::Activity_JumpJoy;
}
