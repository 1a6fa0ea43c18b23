#include "game/config/Pass.h"

#include "game/config/Shop.h"

namespace Config {
RECORD_DEFINE(MonthlyCardTemplate, Id, ProductId, ActiveReward, DailyRewards, FeatureRewards, VipFeature,
              VipFeatureDesc, Name, Icon, Prefab, DurationDay, Repeat, FeatureIcon, FeatureColor, Source)
REFERENCE(MonthlyCardTemplate, ProductId, TbIapProduct)
REFERENCE(MonthlyCardTemplate, VipFeature, TbVipFeature)
RECORD_DEFINE(BattlePassInfo, SeaonId, SeasonName, SeasonDesc, StartTime, EndTime, ProductIdVip1, ProductIdVip2,
              MaxLevel, ExpPerLevel, Pass1MaxReward, Pass2MaxReward, Pass3MaxReward)
REFERENCE(BattlePassInfo, ProductIdVip1, TbIapProduct)
REFERENCE(BattlePassInfo, ProductIdVip2, TbIapProduct)
RECORD_DEFINE(BattlePassDetail, SeaonId, Level, Pass1Reward, Pass2Reward, Pass3Reward)
}  // namespace Config

namespace Tables {
decltype(TbBattlePassDetail) TbBattlePassDetail{"item_battlepasssystem_tbbattlepassdetail"};
decltype(TbBattlePassInfo) TbBattlePassInfo{"item_battlepasssystem_tbbattlepassinfo"};
decltype(TbMonthlyCardTemplate) TbMonthlyCardTemplate{"item_iap_monthlycard_tbmonthlycardtemplate"};
}  // namespace Tables
