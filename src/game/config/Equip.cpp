#include "game/config/Equip.h"

#include "game/config/Affix.h"
#include "game/config/ResType.h"

namespace Config {
RECORD_DEFINE(EquipBaseInfo, EquipName, FixedAffix, FixedAffixPool, AffixPool, AffixCount, Tag, SuitId, RecycleRes,
              SuperRecyleRes, RecycleResList, ReformPrice)
REFERENCE(EquipBaseInfo, FixedAffix, TbAffixBaseInfo)
REFERENCE(EquipBaseInfo, FixedAffixPool, TbEquipAffixPool)
REFERENCE(EquipBaseInfo, AffixPool, TbEquipAffixPool)
RECORD_DEFINE(EquipAffixPool, PoolName, IsUnique, PoolWeight, SuperWeight, AffixWeightList)
RECORD_DEFINE(EquipLevelUpConfig, EquipType, AttrTireParam, AttrRankParam, AttrLevelParam, AttrbreakParam,
              AttrTireParam2, AttrRankParam2, AttrLevelParam2, AttrbreakParam2, LevelUpResType, BaseLevelUpPrice,
              LevelUpTireParam, LevelUpRankParam, LevelUpLevelParam, BreakLevelUpPrice, BreakAttrTireParam,
              BreakAttrRankParam, BreakAttrLevelParam)
RECORD_DEFINE(EquipBreakThroughConfig, Id, BreakResType, BreakLevelUpPrice, BreakAttrTireParam, BreakAttrRankParam,
              BreakAttrLevelParam)
RECORD_DEFINE(EquipResetCoinConfig, Id, BreakResType, BreakLevelUpPrice, BreakAttrTireParam, BreakAttrRankParam,
              BreakAttrLevelParam)
RECORD_DEFINE(SuitBean, Id, SuitAffixName, AffixName, Condition)
RECORD_DEFINE(SuitBaseInfo, SuitId, SuitName, SuitDesc, SuitAccess, MaxSuitNumber, SuitData)
}  // namespace Config

namespace Tables {
decltype(TbEquipAffixPool) TbEquipAffixPool{"item_tbequipaffixpool"};
decltype(TbEquipBaseInfo) TbEquipBaseInfo{"item_tbequipbaseinfo"};
decltype(TbEquipBreakThroughConfig) TbEquipBreakThroughConfig{"item_tbequipbreakthroughconfig"};
decltype(TbEquipLevelUpConfig) TbEquipLevelUpConfig{"item_tbequiplevelupconfig"};
decltype(TbEquipResetCoinConfig) TbEquipResetCoinConfig{"item_tbequipresetcoinconfig"};
decltype(TbSuitBaseInfo) TbSuitBaseInfo{"item_tbsuitbaseinfo"};
}  // namespace Tables
