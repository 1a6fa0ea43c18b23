#include "game/config/Item.h"

#include "game/config/Equip.h"

namespace Config {
RECORD_THERE(ItemBaseInfo, Id, ItemBaseType, Rank, Tire, EquipName, MaxLevel)
REFERENCE(ItemBaseInfo, ItemBaseType, TbItemBaseTypeInfo)
REFERENCE(ItemBaseInfo, EquipName, TbEquipBaseInfo)
RECORD_THERE(ItemBaseTypeInfo, Id, ItemShowName, ItemShowType, ItemShowTypeDetail, ItemShowDesc, ItemShowAccess,
             ItemIcon, ItemType, EquipType, HideInBag)
RECORD_THERE(ResMap, ResType, Id, MinDropCount, MaxDropCount, DropNumberTimesRatio, AutoRestoreByDay, RestoreMaxLimit,
             ConnectActivityMode)
REFERENCE(ResMap, Id, TbItemBaseInfo)
RECORD_THERE(ItemDropWeightBean, ItemId, ItemWeight, RareWeight)
REFERENCE(ItemDropWeightBean, ItemId, TbItemBaseInfo)
RECORD_THERE(ItemDropPool, PoolName, PoolWeight, ItemWeightList)
RECORD_THERE(RewardBean, ItemId, Count)
REFERENCE(RewardBean, ItemId, TbItemBaseInfo)
RECORD_THERE(ResDropBean, ResType, Ratio)
RECORD_THERE(GachaFixedBean, DrawNumber, ItemList)
REFERENCE(GachaFixedBean, ItemList, TbItemBaseInfo)
}  // namespace Config

namespace Tables {
decltype(TbItemBaseInfo) TbItemBaseInfo{"item_tbitembaseinfo"};
decltype(TbItemBaseTypeInfo) TbItemBaseTypeInfo{"item_tbitembasetypeinfo"};
decltype(TbItemDropPool) TbItemDropPool{"item_tbitemdroppool"};
decltype(TbResMap) TbResMap{"item_tbresmap"};
}  // namespace Tables
