#include "game/config/Activity.h"

#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/config/Wave.h"

namespace Config {
RECORD_DEFINE(ActivityBaseInfo, ActivityType, ActivityName, ActivityTip, ActivityDesc, ActivityIcon, TicketResType,
              TicketPrice, SweepTicketResType, SweepTicketPrice, RewardList, IsEnabled, HeroWeapon, StageTrapName,
              TrapDmgRatioTimes)
RECORD_DEFINE(ActivityStageDetail, ActivityType, SubId, WaveInfo, WaveDetail, StageSceneName, DefaultGold, MaxCampLevel,
              HpTimes, DmgRatioTimes)
REFERENCE(ActivityStageDetail, WaveInfo, TbWaveInfo)
REFERENCE(ActivityStageDetail, WaveDetail, TbWaveDetailData)
}  // namespace Config

namespace Tables {
decltype(TbActivityBaseInfo) TbActivityBaseInfo{"battle_stage_activity_tbactivitybaseinfo"};
decltype(TbActivityStageDetail) TbActivityStageDetail{"battle_stage_activity_tbactivitystagedetail"};
}  // namespace Tables
