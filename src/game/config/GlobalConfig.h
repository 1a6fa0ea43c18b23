#pragma once
// Settings of the whole game, attributes, tutorials and unlocks.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct GameConfig {
  std::vector<RewardBean> DefaultRes;  // starting resources
  int DefaultGold = 0;
  std::vector<float> PetAffixRemixSuccessRatio;
  std::vector<float> PetAffixRemixPriceRatio;  // price factor of that remix, same index
  int WeeklyMaxExp = 0;                        // weekly task experience of a full weekly progress bar
  int DailyMaxExp = 0;                         // the same for the daily bar and the daily chests
  std::vector<float> AffixRankRatio;           // raise of an equipment affix's value range by rank, indexed by rank − 1
  std::vector<float> AffixTireRatio;           // raise of that range by item tier, indexed by tier value − 1
  std::vector<std::string>
      StageTypeStarColors;    // star colour of each stage mode as an HTML colour text, indexed by the StageType value
  int DefaultMaxEnergy = 0;   // energy cap before VIP features raise it
  int EnergyAddTime = 0;      // seconds for one energy point to refill
  int EnterSecretEnergy = 0;  // energy cost shown for entering and for sweeping a secret-realm stage (Main screen
  int RebornTime = 0;         // base revive time of the hero
  RewardBean SideBarReward;   // reward shown on the mini-game platform's side-bar reward panel (Main screen)
  RewardBean AddShortcutReward;  // reward shown on the add-shortcut reward panel (Main screen)
  RewardBean ShareReward;        // reward of the share button (Battle UI)
  int ShareRewardLimit = 0;      // number of share rewards the player can collect
  int MaxContractCount = 0;      // contract limit of a battle
  RECORD_HERE()
};

struct AttributeConfig {
  ::AttributeType AttributeType{};  // the battle attribute
  bool IsInt = false;
  ::ShowFormat ShowFormat{};
  std::string AttName;  // localisation key of the attribute's name
  std::string Icon;     // asset location of the attribute's icon sprite (attribute widgets)
  bool EnableLimitChangeMin = false;
  float LimitChangeMin = 0;
  bool EnableLimitChangeMax = false;  // true keeps the final value at or below LimitChangeMax
  float LimitChangeMax = 0;           // that upper bound
  RECORD_HERE()
};

struct GameTutorial {
  std::string BigStep;                 // name of the tutorial
  ::GuideType GuideType{};             // main rows form the main tutorial chain, started in file order
  std::string TriggerParams;           // trigger of a condition guide
  std::string StartStageCondition;     // JSON config text naming the stage that must be won first
  std::vector<std::string> SmallStep;  // names of the tutorial's sub-steps, in order
  std::vector<std::string> HintText;   // localisation key of the hint of each sub-step, at the sub-step's index
  std::vector<Vec2> HintPos;           // screen position of the hint of each sub-step, at the same index
  RECORD_HERE()
};

struct UnlockBean {
  ::FeatureLockType LockType{};  // kind of the unlock condition
  std::string LockParam;         // JSON config text with the condition's parameters, by LockType
  RECORD_HERE()
};

struct UnlockConfig {
  std::string PhaseID;                 // id of this unlock phase
  std::string FeatureKey;              // the feature the phase governs (for example "contractSystem", "stageMiddle")
  ::FeatureLockPhaseType PhaseType{};  // usability rows decide whether the feature can be used
  UnlockBean UnlockData;               // the unlock condition
  bool IsShowUnlockInfo = false;  // when a Usability phase unlocks, true queues the new-feature pop-up for this feature
  std::string FeatureTypeKey;     // localisation key of the feature's type caption in the new-feature pop-up
  std::string FeatureIcon;        // asset location of the feature's icon sprite in that pop-up
  std::string FeatureNameKey;     // localisation key of the feature's name in that pop-up
  std::string FeatureDescKey;     // localisation key of the feature's description in that pop-up
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern OneTable<Config::GameConfig> TbGameConfig;
extern MapTable<&Config::AttributeConfig::AttributeType> TbAttributeConfig;
extern MapTable<&Config::GameTutorial::BigStep> TbGameTutorial;
extern MapTable<&Config::UnlockConfig::PhaseID> TbUnlockConfig;
}  // namespace Tables
