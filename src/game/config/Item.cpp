#include "game/config/Item.h"

#include "game/config/Equip.h"
#include "game/config/ResType.h"

namespace Config {
RECORD_DEFINE(ItemBaseInfo, Id, ItemBaseType, Rank, Tire, EquipName, MaxLevel)
REFERENCE(ItemBaseInfo, ItemBaseType, TbItemBaseTypeInfo)
REFERENCE(ItemBaseInfo, EquipName, TbEquipBaseInfo)
RECORD_DEFINE(ItemBaseTypeInfo, Id, ItemShowName, ItemShowType, ItemShowTypeDetail, ItemShowDesc, ItemShowAccess,
              ItemIcon, ItemType, EquipType, HideInBag)
RECORD_DEFINE(ResMap, ResType, Id, MinDropCount, MaxDropCount, DropNumberTimesRatio, AutoRestoreByDay, RestoreMaxLimit,
              ConnectActivityMode)
REFERENCE(ResMap, Id, TbItemBaseInfo)
RECORD_DEFINE(ItemDropWeightBean, ItemId, ItemWeight, RareWeight)
REFERENCE(ItemDropWeightBean, ItemId, TbItemBaseInfo)
RECORD_DEFINE(ItemDropPool, PoolName, PoolWeight, ItemWeightList)
RECORD_DEFINE(RewardBean, ItemId, Count)
REFERENCE(RewardBean, ItemId, TbItemBaseInfo)
RECORD_DEFINE(ResDropBean, ResType, Ratio)
RECORD_DEFINE(GachaFixedBean, DrawNumber, ItemList)
REFERENCE(GachaFixedBean, ItemList, TbItemBaseInfo)
}  // namespace Config

namespace Tables {
decltype(TbItemBaseInfo) TbItemBaseInfo{"item_tbitembaseinfo"};
decltype(TbItemBaseTypeInfo) TbItemBaseTypeInfo{"item_tbitembasetypeinfo"};
decltype(TbItemDropPool) TbItemDropPool{"item_tbitemdroppool"};
decltype(TbResMap) TbResMap{"item_tbresmap"};
}  // namespace Tables
