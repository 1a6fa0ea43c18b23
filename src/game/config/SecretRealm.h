#pragma once
// The secret realm: difficulties and stars.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct ItemBaseTypeInfo;
struct ItemDropPool;
struct WaveDetailData;
struct WaveInfo;

struct SecretStageInfo {
  int Chapter = 0;                        // chapter number
  std::vector<std::string> ItemDropPool;  // item drop pool names
  std::vector<int> UpItems;
  std::string StageName;      // localisation key of the chapter's title in the secret-realm chapter widget
  std::string StageIco;       // sprite location of the chapter's picture in that widget
  std::string StageTrapName;  // actor name of the trap of the chapter's secret-realm battles
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  std::vector<const ItemBaseTypeInfo*> UpItems_Ref;
  RECORD_HERE()
};

struct SecretStageDifficulty {
  int Chapter = 0;         // chapter number
  int Id = 0;              // difficulty chosen for the battle
  std::string WaveInfo;    // key of the battle's wave list in TbWaveInfo
  std::string WaveDetail;  // key of the battle's spawn schedule in TbWaveDetailData
  std::string StageSceneName;
  int DefaultGold = 0;                // gold at the start of the battle
  std::vector<int> ItemDropRankList;  // equipment ranks that the battle's drops may take
  int MaxCampLevel = 0;               // highest level the base camp can be raised to in the battle
  float HpTimes = 0;                  // multiplier of enemy hit points for the whole battle (waves add nothing here)
  float DmgRatioTimes = 0;            // multiplier of enemy damage for the whole battle
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  RECORD_HERE()
};

struct SecretStageStar {
  int Chapter = 0;                          // chapter number
  int Id = 0;                               // star level
  std::vector<std::string> NormalDropPool;  // item drop pool names for the battle's equipment drops
  std::vector<std::string> UpDropPool;
  std::vector<int> UpItems;  // item base type ids whose slots the chapter widget shows lit at this star level
  float UpRate = 0;          // chance (0 to 1) per boss equipment drop to draw from UpDropPool
  int NormalDropTime = 0;
  int BossDropCount = 0;              // number of equipment drops a boss leaves when it dies
  OrderedMap<int, int> BossDropRule;  // weights for how many of a boss's drops come from the rare tiers
  Vec2 ResDropTimes;
  int BossResDropCount = 0;   // number of resource draws a boss's death makes
  float DropNumberTimes = 0;  // factor on the amount of every resource drop, as StageData.DropNumberTimes
  float ShowDropRate = 0;
  float ShowRareRate = 0;  // rare-drop chance shown beside it in the same format
  std::vector<const ItemDropPool*> NormalDropPool_Ref;
  std::vector<const ItemDropPool*> UpDropPool_Ref;
  std::vector<const ItemBaseTypeInfo*> UpItems_Ref;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::SecretStageInfo::Chapter> TbSecretStageInfo;
extern MultiKeyTable<&Config::SecretStageDifficulty::Chapter, &Config::SecretStageDifficulty::Id>
    TbSecretStageDifficulty;
extern MultiKeyTable<&Config::SecretStageStar::Chapter, &Config::SecretStageStar::Id> TbSecretStageStar;
}  // namespace Tables
