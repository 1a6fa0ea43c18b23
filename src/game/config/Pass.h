#pragma once
// Monthly cards and the battle pass.
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct IapProduct;
struct VipFeature;

struct MonthlyCardTemplate {
  int Id = 0;
  std::optional<std::string> ProductId;
  std::optional<RewardBean> ActiveReward;  // once, with the purchase
  std::vector<RewardBean> DailyRewards;
  std::vector<RewardBean> FeatureRewards;   // every day too
  std::vector<std::string> VipFeature;      // while it is active
  std::vector<std::string> VipFeatureDesc;  // a line each
  std::string Name;
  Unread<std::string> Icon;
  Unread<std::string> Prefab;
  int DurationDay = 0;  // -1 for ever
  Unread<bool> Repeat;
  std::string FeatureIcon;  // a badge on its rewards
  std::string FeatureColor;
  std::string Source;  // "Vip" or "Gift"
  const IapProduct* ProductId_Ref = nullptr;
  std::vector<const Config::VipFeature*> VipFeature_Ref;
  RECORD_DECLARE()
};

struct BattlePassInfo {
  int SeaonId = 0;
  Unread<std::string> SeasonName;
  Unread<std::string> SeasonDesc;
  int64_t StartTime = 0;
  int64_t EndTime = 0;
  std::string ProductIdVip1;  // opens the second track
  std::string ProductIdVip2;  // opens the third track
  int MaxLevel = 0;           // the last with rewards of its own
  int ExpPerLevel = 0;
  RewardBean Pass1MaxReward;  // of each level beyond it, by track
  RewardBean Pass2MaxReward;
  RewardBean Pass3MaxReward;
  const IapProduct* ProductIdVip1_Ref = nullptr;
  const IapProduct* ProductIdVip2_Ref = nullptr;
  RECORD_DECLARE()
};

struct BattlePassDetail {
  int SeaonId = 0;
  int Level = 0;
  RewardBean Pass1Reward;  // by track, the first one free
  RewardBean Pass2Reward;
  RewardBean Pass3Reward;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::BattlePassDetail::SeaonId, &Config::BattlePassDetail::Level> TbBattlePassDetail;
extern MapTable<&Config::BattlePassInfo::SeaonId> TbBattlePassInfo;
extern MapTable<&Config::MonthlyCardTemplate::Id> TbMonthlyCardTemplate;
}  // namespace Tables
