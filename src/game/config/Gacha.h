#pragma once
// Draws: pools, odds, fixed results, exchange.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct GachaPoolDetail;
struct GachaPoolFixed;
struct GachaPoolType;
struct ItemBaseInfo;
struct RewardVideoInfo;

struct GachaPoolBase {
  std::string PoolKey;                     // the pool key, the table key
  std::string PoolType;                    // key of the pool's type in TbGachaPoolType
  std::string PoolName;                    // localisation key of the pool name (draw widget, probability view)
  std::string PoolDescKey;                 // localisation key of the pool description
  std::vector<std::string> PoolDescValue;  // texts for the placeholders of PoolDescKey, in order
  std::string LimitDescKey;
  std::vector<std::string> LimitDescValue;
  std::string BgPerfab;    // path of the draw widget template created for the pool in the gacha window
  std::string ShowPerfab;  // path of the display widget template created inside the pool's draw widget
  std::string ShowBgColor;
  std::string ShowRuleColor;
  int ShowPriority = 0;               // order of the enabled pools
  int SingleDrawPrice = 0;            // gacha coins (resource GotchaCoin) paid for one draw
  int TenDrawPrice = 0;               // gacha coins for ten draws
  int DrawItemCount = 0;              // number of items one draw yields (one draw of a sub-pool and one item per count)
  bool EnablePool = false;            // false disables the pool
  bool EnableDrawLimit = false;       // the pool has a draw limit
  int MaxDrawLimit = 0;               // most draws of the pool
  bool EnableDateLimit = false;       // the pool is open only between StartTime and EndTime
  std::optional<int64_t> StartTime;   // opening time in Unix seconds, compared with the game's fixed-zone time
  std::optional<int64_t> EndTime;     // closing time in Unix seconds
  bool EnableStageLimit = false;      // open between two stages; counts without a date limit only
  std::string StageStart;             // JSON config text naming the stage whose win opens the pool
  std::string StageEnd;               // and the one whose win closes it
  std::vector<std::string> DrawPool;  // names of the sub-pools (TbGachaPoolDetail) drawn from
  std::vector<int> PoolWeight;
  std::optional<std::string> FixedRule;  // key of the pool's fixed results in TbGachaPoolFixed
  const GachaPoolType* PoolType_Ref = nullptr;
  std::vector<const GachaPoolDetail*> DrawPool_Ref;
  const GachaPoolFixed* FixedRule_Ref = nullptr;
  RECORD_HERE()
};

struct GachaPoolDetail {
  std::string PoolName;  // name of the sub-pool, the table key
  int PoolWeight = 0;
  int Rank = 0;                                    // item rank of the sub-pool
  ::Tire Tire{};                                   // tier of the sub-pool's items
  std::vector<ItemDropWeightBean> ItemWeightList;  // the items of the sub-pool
  RECORD_HERE()
};

struct GachaPoolFixed {
  std::string FixedRuleKey;                // the key, the table key
  std::vector<GachaFixedBean> FixedRules;  // fixed results
  RECORD_HERE()
};

struct GachaPoolType {
  std::string PoolType;        // the pool type, the table key
  std::string GuaranteeRules;  // JSON config text
  int VideoDrawCount = 0;      // video draws a day
  int FreeDrawCount = 0;       // free draws per day
  int FreeDrawHour = 0;        // hours between free draws
  std::string RewardVideoKey;  // key of the reward-video entry of the video-draw button
  bool CanExchange = false;    // the type offers the draw-count exchange
  int ExchangePrice = 0;       // draws of the type needed for one draw-count exchange
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  RECORD_HERE()
};

struct GachaExchangeBase {
  std::string PoolKey;   // the exchange pool key, the table key
  std::string PoolType;  // key of a row of TbGachaPoolType, resolved into PoolType_Ref
  std::string PoolName;  // localisation key of the exchange pool title
  std::string PoolDescKey;
  std::vector<std::string> PoolDescValue;
  std::string ShowPerfab;   // path of the display widget template created in the exchange widget
  std::string ShowBgColor;  // HTML colour text of the exchange widget's background
  int ShowPriority = 0;     // order of the enabled exchange pools
  int ExchangePrice = 0;    // mithril (resource Mithril) paid per exchange
  int ExchangeLimit = 0;    // times each item of the pool can be exchanged
  bool EnablePool = false;  // false disables the exchange pool
  bool EnableDateLimit = false;
  std::optional<int64_t> StartTime;
  std::optional<int64_t> EndTime;
  bool EnableStageLimit = false;
  std::string StageStart;
  std::string StageEnd;
  std::vector<int> ExchangeItem;  // item ids offered, shown in list order
  const GachaPoolType* PoolType_Ref = nullptr;
  std::vector<const ItemBaseInfo*> ExchangeItem_Ref;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::GachaPoolBase::PoolKey> TbGachaPoolBase;
extern MapTable<&Config::GachaPoolDetail::PoolName> TbGachaPoolDetail;
extern MapTable<&Config::GachaPoolFixed::FixedRuleKey> TbGachaPoolFixed;
extern MapTable<&Config::GachaPoolType::PoolType> TbGachaPoolType;
extern MapTable<&Config::GachaExchangeBase::PoolKey> TbGachaExchangeBase;
}  // namespace Tables
