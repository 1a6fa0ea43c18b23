#pragma once
// Seasons of the time-limited modes: periods, exchange, settlement, ranks.
#include "game/config/Item.h"
#include "game/config/Table.h"

enum class ResType;

ENUM(ConsumeType, None = 0, Consume = 1, Stage = 2)

namespace Config {
struct ActivityInfo {
  std::string Mode;  // "endless" or "tower"
  int ActivityId = 0;
  Unread<std::string> SeasonName;
  Unread<std::string> SeasonDesc;
  int64_t StartTime = 0;
  int64_t ProduceEnd = 0;  // until then its resource can be earned, later only spent
  int64_t EndTime = 0;
  ::ResType DropResType{};    // the season's own resource
  int MaxDropCountLimit = 0;  // a day
  float DropRate = 0;         // without effect: endless floors drop none of it, the tower uses ExtraResDropTimes
  RECORD_DECLARE()
};

struct ActivityResExchange {
  std::string Mode;
  int Id = 0;
  ::ConsumeType ConsumeType{};  // what opens it: so much spent here, or a stage reached
  std::optional<int> Param;     // how much, or which
  RewardBean ExchangeFrom;
  RewardBean ExchangeTo;
  int Limit = 0;  // times; 0 for no limit
  std::string ExchangeName;
  std::string Icon;
  std::string BgColorUp;
  std::string BgColorDown;
  RECORD_DECLARE()
};

struct ActivityResSettle {
  std::string Mode;
  int Id = 0;
  RewardBean ExchangeFrom;  // what is left at the end of the season
  RewardBean ExchangeTo;    // becomes this
  RECORD_DECLARE()
};

struct LeaderboardRewardTires {
  std::string Mode;  // "endless" or "tower"
  int Id = 0;
  int StartRank = 0;
  int EndRank = 0;  // included; 0: all ranks below
  std::vector<RewardBean> FeatureRewards;
  std::string BgColor;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::ActivityInfo::Mode, &Config::ActivityInfo::ActivityId> TbActivityInfo;
extern MultiKeyTable<&Config::ActivityResExchange::Mode, &Config::ActivityResExchange::Id> TbActivityResExchange;
extern MultiKeyTable<&Config::ActivityResSettle::Mode, &Config::ActivityResSettle::Id> TbActivityResSettle;
extern MultiKeyTable<&Config::LeaderboardRewardTires::Mode, &Config::LeaderboardRewardTires::Id>
    TbLeaderboardRewardTires;
}  // namespace Tables
