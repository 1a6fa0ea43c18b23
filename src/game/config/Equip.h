#pragma once
// Equipment as an owned item: affixes, levels, suits.
#include "game/config/Affix.h"
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct AffixBaseInfo;
struct EquipAffixPool;

struct EquipBaseInfo {
  std::string EquipName;  // name of the equipment definition
  std::vector<std::string> FixedAffix;
  std::vector<std::string> FixedAffixPool;  // names of TbEquipAffixPool pools
  std::vector<std::string> AffixPool;
  int AffixCount = 0;  // total number of affixes of a new piece
  std::vector<std::string> Tag;
  int SuitId = 0;      // suit of the piece in TbSuitBaseInfo
  int RecycleRes = 0;  // amount returned when the piece is salvaged
  int SuperRecyleRes = 0;
  std::vector<RewardBean>
      RecycleResList;   // further resources returned on salvage, added to the salvage list by resource kind
  int ReformPrice = 0;  // amount of Screw that one affix re-roll of the piece costs
  std::vector<const AffixBaseInfo*> FixedAffix_Ref;
  std::vector<const EquipAffixPool*> FixedAffixPool_Ref;
  std::vector<const EquipAffixPool*> AffixPool_Ref;
  RECORD_HERE()
};

struct EquipAffixPool {
  std::string PoolName;   // name of the pool
  bool IsUnique = false;  // true lets a piece take at most one affix from this pool
  int PoolWeight = 0;
  int SuperWeight = 0;                           // extra weight added to PoolWeight in a roll, but only for one pool
  std::vector<AffixWeightBean> AffixWeightList;  // the affixes of the pool with their weights and minimum ranks
  RECORD_HERE()
};

struct EquipLevelUpConfig {
  ::EquipType EquipType{};  // slot kind that the row applies to
  float AttrTireParam = 0;
  float AttrRankParam = 0;
  float AttrLevelParam = 0;  // growth of the main stat per level above 1
  float AttrbreakParam = 0;  // growth of the main stat per break level
  float AttrTireParam2 = 0;
  float AttrRankParam2 = 0;
  float AttrLevelParam2 = 0;    // growth of the second stat per level above 1
  float AttrbreakParam2 = 0;    // growth of the second stat per break level
  ::ResType LevelUpResType{};   // resource paid for a level-up
  int BaseLevelUpPrice = 0;     // base amount of a level-up price
  float LevelUpTireParam = 0;   // weight of the item tier in the level-up price
  float LevelUpRankParam = 0;   // weight of the item rank in the level-up price
  float LevelUpLevelParam = 0;  // level factor of the level-up price
  int BreakLevelUpPrice = 0;
  float BreakAttrTireParam = 0;
  float BreakAttrRankParam = 0;
  float BreakAttrLevelParam = 0;
  RECORD_HERE()
};

struct EquipBreakThroughConfig {
  int Id = 0;                     // break level that the break-through reaches
  ::ResType BreakResType{};       // resource paid for this break-through
  int BreakLevelUpPrice = 0;      // base amount of the price
  float BreakAttrTireParam = 0;   // weight of the item tier in the price
  float BreakAttrRankParam = 0;   // weight of the item rank in the price
  float BreakAttrLevelParam = 0;  // weight of the break level reached in the price
  RECORD_HERE()
};

struct EquipResetCoinConfig {
  int Id = 0;                     // current break level of the piece being reset
  ::ResType BreakResType{};       // resource paid for the reset
  int BreakLevelUpPrice = 0;      // base amount of the price
  float BreakAttrTireParam = 0;   // weight of the item tier in the price
  float BreakAttrRankParam = 0;   // weight of the item rank in the price
  float BreakAttrLevelParam = 0;  // weight of the current break level in the price
  RECORD_HERE()
};

struct SuitBean {
  int Id = 0;
  std::string SuitAffixName;  // localisation key of the effect's title in the suit effect list of Equipment UI
  std::string AffixName;
  int Condition = 0;  // number of worn pieces of the suit from which the effect is on
  RECORD_HERE()
};

struct SuitBaseInfo {
  int SuitId = 0;        // suit id
  std::string SuitName;  // localisation key of the suit's name, shown by the suit views of Equipment UI
  std::string SuitDesc;
  std::string SuitAccess;
  int MaxSuitNumber = 0;           // number of pieces of the suit, shown beside the number of worn pieces
  std::vector<SuitBean> SuitData;  // the suit effects by number of worn pieces
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::EquipAffixPool::PoolName> TbEquipAffixPool;
extern MapTable<&Config::EquipBaseInfo::EquipName> TbEquipBaseInfo;
extern MapTable<&Config::EquipBreakThroughConfig::Id> TbEquipBreakThroughConfig;
extern MapTable<&Config::EquipLevelUpConfig::EquipType> TbEquipLevelUpConfig;
extern MapTable<&Config::EquipResetCoinConfig::Id> TbEquipResetCoinConfig;
extern MapTable<&Config::SuitBaseInfo::SuitId> TbSuitBaseInfo;
}  // namespace Tables
