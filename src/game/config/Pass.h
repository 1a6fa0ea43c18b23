#pragma once
// Monthly cards and the battle pass.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct IapProduct;
struct VipFeature;

struct MonthlyCardTemplate {
  int Id = 0;                              // card template id
  std::optional<std::string> ProductId;    // product that buys the card
  std::optional<RewardBean> ActiveReward;  // reward granted once when the card is delivered
  std::vector<RewardBean> DailyRewards;    // rewards that a held card yields once per day of the game's fixed time zone
  std::vector<RewardBean> FeatureRewards;
  std::vector<std::string> VipFeature;
  std::vector<std::string> VipFeatureDesc;  // localisation keys of the feature lines of the card widget, one line each
  std::string Name;                         // localisation key of the card's title in the card widget
  std::string Icon;
  std::string Prefab;
  int DurationDay = 0;
  bool Repeat = false;
  std::string FeatureIcon;   // sprite location of the badge that the card widget puts on each of its reward items
  std::string FeatureColor;  // HTML colour text of the background of the card's feature lines
  std::string Source;        // group of the card
  const IapProduct* ProductId_Ref = nullptr;
  std::vector<const Config::VipFeature*> VipFeature_Ref;
  RECORD_HERE()
};

struct BattlePassInfo {
  int SeaonId = 0;  // season id
  std::string SeasonName;
  std::string SeasonDesc;
  int64_t StartTime = 0;      // start of the season in Unix seconds
  int64_t EndTime = 0;        // end of the season in Unix seconds
  std::string ProductIdVip1;  // product that unlocks the first paid track (the rewards Pass2Reward and Pass2MaxReward)
  std::string ProductIdVip2;  // product that unlocks the second paid track (Pass3Reward and Pass3MaxReward)
  int MaxLevel = 0;           // highest level with its own rewards in TbBattlePassDetail
  int ExpPerLevel = 0;        // battle-pass experience per level
  RewardBean Pass1MaxReward;  // free-track reward of each level reached above MaxLevel
  RewardBean Pass2MaxReward;  // first-paid-track reward of each level reached above MaxLevel
  RewardBean Pass3MaxReward;  // second-paid-track reward of each level reached above MaxLevel
  const IapProduct* ProductIdVip1_Ref = nullptr;
  const IapProduct* ProductIdVip2_Ref = nullptr;
  RECORD_HERE()
};

struct BattlePassDetail {
  int SeaonId = 0;
  int Level = 0;
  RewardBean Pass1Reward;  // reward of the level on the free track
  RewardBean Pass2Reward;  // reward of the level on the first paid track
  RewardBean Pass3Reward;  // reward of the level on the second paid track
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::BattlePassDetail::SeaonId, &Config::BattlePassDetail::Level> TbBattlePassDetail;
extern MapTable<&Config::BattlePassInfo::SeaonId> TbBattlePassInfo;
extern MapTable<&Config::MonthlyCardTemplate::Id> TbMonthlyCardTemplate;
}  // namespace Tables
