#include "game/config/Season.h"

#include "game/config/ResType.h"

namespace Config {
RECORD_DEFINE(ActivityInfo, Mode, ActivityId, SeasonName, SeasonDesc, StartTime, ProduceEnd, EndTime, DropResType,
              MaxDropCountLimit, DropRate)
RECORD_DEFINE(ActivityResExchange, Mode, Id, ConsumeType, Param, ExchangeFrom, ExchangeTo, Limit, ExchangeName, Icon,
              BgColorUp, BgColorDown)
RECORD_DEFINE(ActivityResSettle, Mode, Id, ExchangeFrom, ExchangeTo)
RECORD_DEFINE(LeaderboardRewardTires, Mode, Id, StartRank, EndRank, FeatureRewards, BgColor)
}  // namespace Config

namespace Tables {
decltype(TbActivityInfo) TbActivityInfo{"serverconfig_tbactivityinfo"};
decltype(TbActivityResExchange) TbActivityResExchange{"serverconfig_tbactivityresexchange"};
decltype(TbActivityResSettle) TbActivityResSettle{"serverconfig_tbactivityressettle"};
decltype(TbLeaderboardRewardTires) TbLeaderboardRewardTires{"serverconfig_tbleaderboardrewardtires"};
}  // namespace Tables
