#pragma once
// Chapters, stages and what stands in them.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct CardDataBase;
struct ItemDropPool;
struct StageTask;
struct WaveDetailData;
struct WaveInfo;

struct ChapterInfo {
  int Chapter = 0;      // chapter number
  int StageNumber = 0;  // number of main-quest stages in the chapter
  std::string ImgBgColor;
  std::string ImgChapterBgColor;  // HTML colour text for the chapter background image of the same two windows
  std::string ImgTitleBgColor;    // HTML colour text for the title background image of the stage-choice window
  std::string ImgBonusBgColor;    // HTML colour text for the bonus background image of the same two windows
  RECORD_HERE()
};

struct StageData {
  int Chapter = 0;             // chapter number
  int Id = 0;                  // stage number within the chapter
  ::StageType StageType{};     // difficulty or mode of the row
  std::string WaveInfo;        // key of the stage's wave list in TbWaveInfo
  std::string WaveDetail;      // key of the stage's spawn schedule in TbWaveDetailData
  std::string StageName;       // localisation key of the stage's name, shown by the stage-choice window
  std::string StageSceneName;  // name of the scene that is loaded for the battle
  std::string StageIco;        // sprite location of the stage's picture in the stage-choice window
  int DefaultGold = 0;         // gold the player holds at the start of the battle
  std::vector<std::string> ItemDropPool;
  std::vector<int> ItemDropRankList;  // equipment ranks that the stage's drops may take
  Vec2 EquipDropTimes;  // range of the target number of equipment drops from normal enemies over the whole battle
  Vec2 ResDropTimes;
  int BossDropCount = 0;  // number of equipment drops a boss leaves when it dies
  OrderedMap<int, int> BossDropRule;
  int BossResDropCount = 0;   // number of resource draws a boss's death makes
  float DropRatioTimes = 0;   // copied into the battle's run data, which does not use it further
  float DropNumberTimes = 0;  // raises the amount of every resource drop in the battle
  int MaxCampLevel = 0;       // highest level the base camp can be raised to in this battle
  float HpTimes = 0;          // enemy hit-point factor of the stage
  float DmgRatioTimes = 0;
  std::vector<int> StageTask;
  std::string StageTrapName;
  float TrapDmgRatioTimes = 0;
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  std::vector<const Config::StageTask*> StageTask_Ref;
  RECORD_HERE()
};

struct StageGuideConfig {
  int Id = 0;      // number of the loadout
  int SkinNo = 0;  // skin number put on the hero for the guide battle
  int WeaponId = 0;
  int RingId = 0;      // item id of the ring added for the guide battle
  int NecklaceId = 0;  // item id of the necklace added for the guide battle
  int PetId = 0;       // item id of the pet added for the guide battle
  RECORD_HERE()
};

struct PreBuildingBean {
  std::string PlaceHolderName;  // name of the build slot that gets the building
  std::vector<int> Cards;
  int TargetLevel = 0;  // for slots other than towers
  std::vector<const CardDataBase*> Cards_Ref;
  RECORD_HERE()
};

struct StagePreGeneration {
  std::string Id;                        // the table key
  std::vector<PreBuildingBean> PreData;  // one entry per pre-built building
  const WaveInfo* Id_Ref = nullptr;
  RECORD_HERE()
};

struct StageInfoBean {
  int ChapterNo = 0;
  int StageNo = 0;
  ::StageType StageType{};
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::StageData::Chapter, &Config::StageData::Id, &Config::StageData::StageType> TbStageData;
extern MapTable<&Config::StagePreGeneration::Id> TbStagePreGeneration;
extern MapTable<&Config::ChapterInfo::Chapter> TbChapterInfo;
extern MapTable<&Config::StageGuideConfig::Id> TbStageGuideConfig;
}  // namespace Tables
