#pragma once
// Equipment as an owned item: affixes, levels, suits.
#include "game/config/Affix.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

enum class ResType;

namespace Config {
struct AffixBaseInfo;
struct EquipAffixPool;

struct EquipBaseInfo {
  std::string EquipName;
  std::vector<std::string> FixedAffix;      // every piece has them
  std::vector<std::string> FixedAffixPool;  // without any of those, one affix comes from here
  std::vector<std::string> AffixPool;       // the others come from here
  int AffixCount = 0;                       // all together
  Unread<std::vector<std::string>> Tag;
  int SuitId = 0;
  int RecycleRes = 0;      // Screw from salvage; of an egg Soul
  int SuperRecyleRes = 0;  // Mithril on top, for what was drawn or exchanged
  std::vector<RewardBean> RecycleResList;
  int ReformPrice = 0;  // Screw for a re-roll
  std::vector<const AffixBaseInfo*> FixedAffix_Ref;
  std::vector<const EquipAffixPool*> FixedAffixPool_Ref;
  std::vector<const EquipAffixPool*> AffixPool_Ref;
  RECORD_DECLARE()
};

struct EquipAffixPool {
  std::string PoolName;
  bool IsUnique = false;  // gives one affix to a piece at most
  int PoolWeight = 0;
  int SuperWeight = 0;  // more weight for the first such pool of a roll
  std::vector<AffixWeightBean> AffixWeightList;
  RECORD_DECLARE()
};

struct EquipLevelUpConfig {
  ::EquipType EquipType{};
  Unread<float> AttrTireParam;
  Unread<float> AttrRankParam;
  float AttrLevelParam = 0;  // share by which each level raises the main stat
  float AttrbreakParam = 0;  // and each break-through
  Unread<float> AttrTireParam2;
  Unread<float> AttrRankParam2;
  float AttrLevelParam2 = 0;  // the same for the second stat
  float AttrbreakParam2 = 0;
  ::ResType LevelUpResType{};
  int BaseLevelUpPrice = 0;
  float LevelUpTireParam = 0;  // these raise the price with tier, rank and level
  float LevelUpRankParam = 0;
  float LevelUpLevelParam = 0;
  Unread<int> BreakLevelUpPrice;  // for this and those below see EquipBreakThroughConfig
  Unread<float> BreakAttrTireParam;
  Unread<float> BreakAttrRankParam;
  Unread<float> BreakAttrLevelParam;
  RECORD_DECLARE()
};

struct EquipBreakThroughConfig {
  int Id = 0;  // the break-through, from 1 on
  ::ResType BreakResType{};
  int BreakLevelUpPrice = 0;
  float BreakAttrTireParam = 0;  // these raise the price with tier, rank and Id
  float BreakAttrRankParam = 0;
  float BreakAttrLevelParam = 0;
  RECORD_DECLARE()
};

struct EquipResetCoinConfig {
  int Id = 0;  // break-throughs that the piece has
  ::ResType BreakResType{};
  int BreakLevelUpPrice = 0;
  float BreakAttrTireParam = 0;  // these raise the price with tier, rank and Id
  float BreakAttrRankParam = 0;
  float BreakAttrLevelParam = 0;
  RECORD_DECLARE()
};

struct SuitBean {
  Unread<int> Id;
  std::string SuitAffixName;
  std::string AffixName;
  int Condition = 0;  // so many pieces must be worn
  RECORD_DECLARE()
};

struct SuitBaseInfo {
  int SuitId = 0;
  std::string SuitName;
  Unread<std::string> SuitDesc;
  std::string SuitAccess;  // where its pieces come from
  int MaxSuitNumber = 0;   // how many there are
  std::vector<SuitBean> SuitData;
  RECORD_DECLARE()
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
