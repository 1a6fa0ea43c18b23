#include "game/config/ServerConfig.h"

namespace Config {
RECORD_THERE(ActivityInfo, Mode, ActivityId, SeasonName, SeasonDesc, StartTime, ProduceEnd, EndTime, DropResType,
             MaxDropCountLimit, DropRate)
RECORD_THERE(ActivityResExchange, Mode, Id, ConsumeType, Param, ExchangeFrom, ExchangeTo, Limit, ExchangeName, Icon,
             BgColorUp, BgColorDown)
RECORD_THERE(ActivityResSettle, Mode, Id, ExchangeFrom, ExchangeTo)
RECORD_THERE(LeaderboardRewardTires, Mode, Id, StartRank, EndRank, FeatureRewards, BgColor)
}  // namespace Config

namespace Tables {
decltype(TbActivityInfo) TbActivityInfo{"serverconfig_tbactivityinfo"};
decltype(TbActivityResExchange) TbActivityResExchange{"serverconfig_tbactivityresexchange"};
decltype(TbActivityResSettle) TbActivityResSettle{"serverconfig_tbactivityressettle"};
decltype(TbLeaderboardRewardTires) TbLeaderboardRewardTires{"serverconfig_tbleaderboardrewardtires"};
}  // namespace Tables
