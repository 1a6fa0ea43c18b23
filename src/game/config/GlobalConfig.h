#pragma once
// Settings of the whole game, attributes, tutorials and unlocks.
#include "game/config/Item.h"
#include "game/config/Table.h"

enum class AttributeType;
enum class ShowFormat;

ENUM(GuideType, Main = 0, Condition = 1, Event = 2)

ENUM(FeatureLockPhaseType, None = 0, Visibility = 1, Usability = 2, All = 3)

ENUM(FeatureLockType, None = 0, DefaultUnlock = 1, ResUnlock = 2, StageUnlock = 3, EnterStage = 4, TalentUnlock = 5,
     VipFeature = 6, StarUnlock = 7, All = 8)

namespace Config {
struct GameConfig {
  std::vector<RewardBean> DefaultRes;  // of a new player
  Unread<int> DefaultGold;
  std::vector<float> PetAffixRemixSuccessRatio;  // by the tier of the affix
  std::vector<float> PetAffixRemixPriceRatio;    // by the tier of the affix
  int WeeklyMaxExp = 0;                          // fills the bar of the tasks
  int DailyMaxExp = 0;
  std::vector<float> AffixRankRatio;             // raises what an affix rolls, by rank from 1 on
  std::vector<float> AffixTireRatio;             // and by tier from Common on
  std::vector<std::string> StageTypeStarColors;  // by StageType
  int DefaultMaxEnergy = 0;                      // without cards that raise it
  int EnergyAddTime = 0;                         // seconds until a point comes back
  int EnterSecretEnergy = 0;                     // for a run in the secret realm, played or swept
  int RebornTime = 0;                            // seconds until the hero gets up
  RewardBean SideBarReward;                      // once a day, on platforms that have a sidebar
  RewardBean AddShortcutReward;                  // once, on platforms that have home-screen shortcuts
  Unread<RewardBean> ShareReward;
  int ShareRewardLimit = 0;  // a day
  int MaxContractCount = 0;  // in a battle
  RECORD_DECLARE()
};

struct AttributeConfig {
  ::AttributeType AttributeType{};
  Unread<bool> IsInt;
  ::ShowFormat ShowFormat{};
  std::string AttName;
  std::string Icon;
  bool EnableLimitChangeMin = false;
  float LimitChangeMin = 0;
  bool EnableLimitChangeMax = false;
  float LimitChangeMax = 0;
  RECORD_DECLARE()
};

struct GameTutorial {
  std::string BigStep;
  ::GuideType GuideType{};          // Main: one at a time, the first unfinished one here that is due
  std::string TriggerParams;        // the occasion of a Condition guide
  std::string StartStageCondition;  // a stage that must be won before; "" for none
  std::vector<std::string> SmallStep;
  std::vector<std::string> HintText;  // one for each small step
  std::vector<Vec2> HintPos;          // where it stands, from the middle of the screen
  RECORD_DECLARE()
};

struct UnlockBean {
  ::FeatureLockType LockType{};
  std::string LockParam;  // JSON, by type: see GameUnlockData.cpp
  RECORD_DECLARE()
};

struct UnlockConfig {
  std::string PhaseID;
  std::string FeatureKey;              // as the game asks for it: "petSystem"
  ::FeatureLockPhaseType PhaseType{};  // whether this row decides that the feature can be seen, or used
  UnlockBean UnlockData;
  bool IsShowUnlockInfo = false;  // a pop-up presents it, with the texts below
  std::string FeatureTypeKey;
  std::string FeatureIcon;
  std::string FeatureNameKey;
  std::string FeatureDescKey;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern OneTable<Config::GameConfig> TbGameConfig;
extern MapTable<&Config::AttributeConfig::AttributeType> TbAttributeConfig;
extern MapTable<&Config::GameTutorial::BigStep> TbGameTutorial;
extern MapTable<&Config::UnlockConfig::PhaseID> TbUnlockConfig;
}  // namespace Tables
