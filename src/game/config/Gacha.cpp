#include "game/config/Gacha.h"

#include "game/config/Item.h"
#include "game/config/Shop.h"

namespace Config {
RECORD_DEFINE(GachaPoolBase, PoolKey, PoolType, PoolName, PoolDescKey, PoolDescValue, LimitDescKey, LimitDescValue,
              BgPerfab, ShowPerfab, ShowBgColor, ShowRuleColor, ShowPriority, SingleDrawPrice, TenDrawPrice,
              DrawItemCount, EnablePool, EnableDrawLimit, MaxDrawLimit, EnableDateLimit, StartTime, EndTime,
              EnableStageLimit, StageStart, StageEnd, DrawPool, PoolWeight, FixedRule)
REFERENCE(GachaPoolBase, PoolType, TbGachaPoolType)
REFERENCE(GachaPoolBase, DrawPool, TbGachaPoolDetail)
REFERENCE(GachaPoolBase, FixedRule, TbGachaPoolFixed)
RECORD_DEFINE(GachaPoolDetail, PoolName, PoolWeight, Rank, Tire, ItemWeightList)
RECORD_DEFINE(GachaPoolFixed, FixedRuleKey, FixedRules)
RECORD_DEFINE(GachaPoolType, PoolType, GuaranteeRules, VideoDrawCount, FreeDrawCount, FreeDrawHour, RewardVideoKey,
              CanExchange, ExchangePrice)
REFERENCE(GachaPoolType, RewardVideoKey, TbRewardVideoInfo)
RECORD_DEFINE(GachaExchangeBase, PoolKey, PoolType, PoolName, PoolDescKey, PoolDescValue, ShowPerfab, ShowBgColor,
              ShowPriority, ExchangePrice, ExchangeLimit, EnablePool, EnableDateLimit, StartTime, EndTime,
              EnableStageLimit, StageStart, StageEnd, ExchangeItem)
REFERENCE(GachaExchangeBase, PoolType, TbGachaPoolType)
REFERENCE(GachaExchangeBase, ExchangeItem, TbItemBaseInfo)
}  // namespace Config

namespace Tables {
decltype(TbGachaPoolBase) TbGachaPoolBase{"item_gachasystem_tbgachapoolbase"};
decltype(TbGachaPoolDetail) TbGachaPoolDetail{"item_gachasystem_tbgachapooldetail"};
decltype(TbGachaPoolFixed) TbGachaPoolFixed{"item_gachasystem_tbgachapoolfixed"};
decltype(TbGachaPoolType) TbGachaPoolType{"item_gachasystem_tbgachapooltype"};
decltype(TbGachaExchangeBase) TbGachaExchangeBase{"item_gachasystem_gachaexchange_tbgachaexchangebase"};
}  // namespace Tables
