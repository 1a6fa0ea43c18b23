#pragma once
// Seasons of the time-limited modes: periods, exchange, settlement, ranks.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct ActivityInfo {
  std::string Mode;    // activity mode name, first key field
  int ActivityId = 0;  // number of the period within its mode, second key field
  std::string SeasonName;
  std::string SeasonDesc;
  int64_t StartTime = 0;  // start of the period, in seconds since 1970-01-01 UTC, compared with the server time
  int64_t ProduceEnd = 0;
  int64_t EndTime = 0;        // end of the period (same unit)
  ::ResType DropResType{};    // activity resource that battles drop while the period is active (battle flow
  int MaxDropCountLimit = 0;  // daily cap on the activity resource dropped in battles
  float DropRate = 0;         // chance, from 0 to 1, that a battle drop opportunity drops the activity resource
  RECORD_HERE()
};

struct ActivityResExchange {
  std::string Mode;             // activity mode name, first key field
  int Id = 0;                   // exchange id within the mode, second key field
  ::ConsumeType ConsumeType{};  // unlock condition of the good
  std::optional<int> Param;     // threshold of that condition
  RewardBean ExchangeFrom;      // price
  RewardBean ExchangeTo;        // good
  int Limit = 0;                // most exchanges allowed
  std::string ExchangeName;     // localisation key of the good's name
  std::string Icon;             // asset location of the good's icon sprite
  std::string BgColorUp;        // HTML colour text of the good's upper background (button image)
  std::string BgColorDown;      // HTML colour text of the good's lower background, same rule
  RECORD_HERE()
};

struct ActivityResSettle {
  std::string Mode;         // activity mode name, first key field
  int Id = 0;               // second key field
  RewardBean ExchangeFrom;  // the leftover resource and the amount of it that makes one conversion
  RewardBean ExchangeTo;    // the item and count given per conversion
  RECORD_HERE()
};

struct LeaderboardRewardTires {
  std::string Mode;                        // leaderboard mode name ("endless" or "tower"), first key field
  int Id = 0;                              // band id within the mode, second key field
  int StartRank = 0;                       // first rank of the band, included
  int EndRank = 0;                         // last rank of the band, included
  std::vector<RewardBean> FeatureRewards;  // rewards of the band
  std::string BgColor;                     // HTML colour text of the band's row background
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::ActivityInfo::Mode, &Config::ActivityInfo::ActivityId> TbActivityInfo;
extern MultiKeyTable<&Config::ActivityResExchange::Mode, &Config::ActivityResExchange::Id> TbActivityResExchange;
extern MultiKeyTable<&Config::ActivityResSettle::Mode, &Config::ActivityResSettle::Id> TbActivityResSettle;
extern MultiKeyTable<&Config::LeaderboardRewardTires::Mode, &Config::LeaderboardRewardTires::Id>
    TbLeaderboardRewardTires;
}  // namespace Tables
