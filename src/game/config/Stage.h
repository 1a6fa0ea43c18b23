#pragma once
// Chapters, stages and what stands in them.
#include "game/config/Table.h"

enum class StageType;

namespace Config {
struct CardDataBase;
struct ItemDropPool;
struct StageTask;
struct WaveDetailData;
struct WaveInfo;

struct ChapterInfo {
  int Chapter = 0;
  int StageNumber = 0;  // of its normal stages
  std::string ImgBgColor;
  std::string ImgChapterBgColor;
  std::string ImgTitleBgColor;
  std::string ImgBonusBgColor;
  RECORD_DECLARE()
};

struct StageData {
  int Chapter = 0;
  int Id = 0;
  ::StageType StageType{};
  std::string WaveInfo;
  std::string WaveDetail;
  std::string StageName;
  std::string StageSceneName;
  std::string StageIco;
  int DefaultGold = 0;
  std::vector<std::string> ItemDropPool;  // each find comes from one of these
  std::vector<int> ItemDropRankList;
  Vec2 EquipDropTimes;                // pieces from normal enemies in the whole battle: random between both
  Vec2 ResDropTimes;                  // normal enemies with resources: random between both
  int BossDropCount = 0;              // pieces from each boss
  OrderedMap<int, int> BossDropRule;  // weights of how many of these are of the rare tiers: {0=3, 1=1}
  int BossResDropCount = 0;           // rolls for resources from each boss; none once ResDropTimes is reached
  Unread<float> DropRatioTimes;
  float DropNumberTimes = 0;  // raises amounts of resources; 0: not at all
  int MaxCampLevel = 0;
  float HpTimes = 0;           // added to that of the wave; the tower multiplies both
  float DmgRatioTimes = 0;     // the same for their attack
  std::vector<int> StageTask;  // the goals
  std::string StageTrapName;   // an actor; "" for no trap
  Unread<float> TrapDmgRatioTimes;
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  std::vector<const Config::StageTask*> StageTask_Ref;
  RECORD_DECLARE()
};

struct StageGuideConfig {
  int Id = 0;
  int SkinNo = 0;  // 0 leaves what the hero has, here and below
  int WeaponId = 0;
  int RingId = 0;
  int NecklaceId = 0;
  int PetId = 0;
  RECORD_DECLARE()
};

struct PreBuildingBean {
  std::string PlaceHolderName;
  std::vector<int> Cards;  // for towers: the first one tells which
  int TargetLevel = 0;     // for everything else
  std::vector<const CardDataBase*> Cards_Ref;
  RECORD_DECLARE()
};

struct StagePreGeneration {
  std::string Id;  // of the waves it belongs to
  std::vector<PreBuildingBean> PreData;
  const WaveInfo* Id_Ref = nullptr;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::StageData::Chapter, &Config::StageData::Id, &Config::StageData::StageType> TbStageData;
extern MapTable<&Config::StagePreGeneration::Id> TbStagePreGeneration;
extern MapTable<&Config::ChapterInfo::Chapter> TbChapterInfo;
extern MapTable<&Config::StageGuideConfig::Id> TbStageGuideConfig;
}  // namespace Tables
