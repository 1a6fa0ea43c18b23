#pragma once
// The resources of the wallet.
#include "base/Record.h"

ENUM(ResType, None = 0, Screw = 1, LockStone = 2, GotchaCoin = 3, RainbowLotteryTicket = 4, Gene = 5, Diamond = 6,
     Adsmoney = 7, Hourglass = 8, Soul = 9, AdTicket = 10, Mithril = 11, Hammer = 12, ResetCoin = 13, Energy = 14,
     WeaponUpgrade = 15, NecklaceUpgrade = 16, RingUpgrade = 17, BreakThrough1 = 18, BreakThrough2 = 19,
     BreakThrough3 = 20, BreakThrough4 = 21, BreakThrough5 = 22, ActivityTicket_InfiniteBullet = 23,
     ActivityTicket_CastleDefense = 24, ActivityTicket_NoEscape = 25, ActivityTicket_JumpJoy = 26,
     ActivityTicket_FinalStage = 27, SweepTicket = 28, EndlessTicket = 29, TowerTicket = 30, EndlessGotchaCoin = 31,
     EndlessExchangeCoin = 32, TowerExchangeCoin = 33, RankUpgrade = 34, ExpDaily = 35, ExpWeekly = 36,
     ExpBattlePass = 37, All = 38)
