#pragma once
// The secret realm: difficulties and stars.
#include "game/config/Table.h"

namespace Config {
struct ItemBaseTypeInfo;
struct ItemDropPool;
struct WaveDetailData;
struct WaveInfo;

struct SecretStageInfo {
  int Chapter = 0;
  std::vector<std::string> ItemDropPool;  // without effect: see SecretStageStar
  std::vector<int> UpItems;               // ids of TbItemBaseTypeInfo: what is found here more often
  std::string StageName;
  std::string StageIco;
  std::string StageTrapName;  // an actor; "" for no trap
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  std::vector<const ItemBaseTypeInfo*> UpItems_Ref;
  RECORD_DECLARE()
};

struct SecretStageDifficulty {
  int Chapter = 0;
  int Id = 0;  // the difficulty, from 1 on
  std::string WaveInfo;
  std::string WaveDetail;
  Unread<std::string> StageSceneName;  // see the Bonus stage in TbStageData
  int DefaultGold = 0;
  std::vector<int> ItemDropRankList;
  int MaxCampLevel = 0;
  float HpTimes = 0;  // the same in every wave
  float DmgRatioTimes = 0;
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  RECORD_DECLARE()
};

struct SecretStageStar {
  int Chapter = 0;
  int Id = 0;  // stars that the player has in the chapter
  std::vector<std::string> NormalDropPool;
  std::vector<std::string> UpDropPool;  // replace the normal ones for boss drops, with the chance UpRate
  std::vector<int> UpItems;             // those of the chapter that are open with so many stars
  float UpRate = 0;
  int NormalDropTime = 0;  // pieces from normal enemies
  int BossDropCount = 0;   // as in StageData, like all drops below
  OrderedMap<int, int> BossDropRule;
  Vec2 ResDropTimes;
  int BossResDropCount = 0;
  float DropNumberTimes = 0;
  float ShowDropRate = 0;  // these two are only shown
  float ShowRareRate = 0;
  std::vector<const ItemDropPool*> NormalDropPool_Ref;
  std::vector<const ItemDropPool*> UpDropPool_Ref;
  std::vector<const ItemBaseTypeInfo*> UpItems_Ref;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::SecretStageInfo::Chapter> TbSecretStageInfo;
extern MultiKeyTable<&Config::SecretStageDifficulty::Chapter, &Config::SecretStageDifficulty::Id>
    TbSecretStageDifficulty;
extern MultiKeyTable<&Config::SecretStageStar::Chapter, &Config::SecretStageStar::Id> TbSecretStageStar;
}  // namespace Tables
