#pragma once
// Draws: pools, odds, fixed results, exchange.
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct GachaPoolDetail;
struct GachaPoolFixed;
struct GachaPoolType;
struct ItemBaseInfo;
struct RewardVideoInfo;

struct GachaPoolBase {
  std::string PoolKey;
  std::string PoolType;
  std::string PoolName;
  std::string PoolDescKey;
  std::vector<std::string> PoolDescValue;  // fill the placeholders of PoolDescKey
  Unread<std::string> LimitDescKey;
  Unread<std::vector<std::string>> LimitDescValue;
  std::string BgPerfab;    // the layout of its widget
  std::string ShowPerfab;  // the showcase inside it
  Unread<std::string> ShowBgColor;
  Unread<std::string> ShowRuleColor;
  int ShowPriority = 0;
  int SingleDrawPrice = 0;  // GotchaCoin
  int TenDrawPrice = 0;
  int DrawItemCount = 0;  // for each draw
  bool EnablePool = false;
  bool EnableDrawLimit = false;
  int MaxDrawLimit = 0;
  bool EnableDateLimit = false;
  std::optional<int64_t> StartTime;
  std::optional<int64_t> EndTime;
  bool EnableStageLimit = false;      // ignored when there is a date limit
  std::string StageStart;             // opens when this one is won
  std::string StageEnd;               // closes when this one is won
  std::vector<std::string> DrawPool;  // each item comes from one of these
  std::vector<int> PoolWeight;        // one for each of them
  std::optional<std::string> FixedRule;
  const GachaPoolType* PoolType_Ref = nullptr;
  std::vector<const GachaPoolDetail*> DrawPool_Ref;
  const GachaPoolFixed* FixedRule_Ref = nullptr;
  RECORD_DECLARE()
};

struct GachaPoolDetail {
  std::string PoolName;
  Unread<int> PoolWeight;  // see GachaPoolBase
  int Rank = 0;
  ::Tire Tire{};
  std::vector<ItemDropWeightBean> ItemWeightList;
  RECORD_DECLARE()
};

struct GachaPoolFixed {
  std::string FixedRuleKey;
  std::vector<GachaFixedBean> FixedRules;  // fixed items by draw number, whatever the odds
  RECORD_DECLARE()
};

struct GachaPoolType {
  std::string PoolType;
  std::string GuaranteeRules;  // tiers guaranteed within some draws, as JSON
  int VideoDrawCount = 0;      // a day
  int FreeDrawCount = 0;       // a day
  int FreeDrawHour = 0;        // hours between two of them
  std::string RewardVideoKey;
  bool CanExchange = false;  // draws can be exchanged for a piece of one's choice
  int ExchangePrice = 0;     // draws
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  RECORD_DECLARE()
};

struct GachaExchangeBase {
  std::string PoolKey;
  std::string PoolType;  // without effect
  std::string PoolName;
  Unread<std::string> PoolDescKey;
  Unread<std::vector<std::string>> PoolDescValue;
  std::string ShowPerfab;
  std::string ShowBgColor;
  int ShowPriority = 0;
  int ExchangePrice = 0;  // Mithril
  int ExchangeLimit = 0;  // times, for each item
  bool EnablePool = false;
  bool EnableDateLimit = false;  // this and what follows: as for draw pools
  std::optional<int64_t> StartTime;
  std::optional<int64_t> EndTime;
  bool EnableStageLimit = false;
  std::string StageStart;
  std::string StageEnd;
  std::vector<int> ExchangeItem;
  const GachaPoolType* PoolType_Ref = nullptr;
  std::vector<const ItemBaseInfo*> ExchangeItem_Ref;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::GachaPoolBase::PoolKey> TbGachaPoolBase;
extern MapTable<&Config::GachaPoolDetail::PoolName> TbGachaPoolDetail;
extern MapTable<&Config::GachaPoolFixed::FixedRuleKey> TbGachaPoolFixed;
extern MapTable<&Config::GachaPoolType::PoolType> TbGachaPoolType;
extern MapTable<&Config::GachaExchangeBase::PoolKey> TbGachaExchangeBase;
}  // namespace Tables
