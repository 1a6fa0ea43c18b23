// Which piece of equipment a battle drops.
#include "base/Contains.h"
#include "base/Log.h"
#include "game/common/WeightedList.h"
#include "game/player/BagData.h"

int BagData::ChooseEquipByDropPoolList(const std::vector<std::string>& dropPoolList, const std::vector<int>& rankList,
                                       const TireList& tireList) {
  WeightedList<const std::string*> pools;
  for (const std::string& name : dropPoolList)
    if (const auto* pool = Tables::TbItemDropPool.GetOrDefault(name)) pools.Add({pool->PoolWeight, &pool->PoolName});
  const std::string* pool = pools.GetRandomItem();
  return pool ? ChooseEquipByDropPool(*pool, rankList, tireList) : 0;
}
int BagData::ChooseEquipByDropPool(const std::string& dropPool, const std::vector<int>& rankList,
                                   const TireList& tireList) {
  const Config::ItemDropPool* pool = Tables::TbItemDropPool.GetOrDefault(dropPool);
  if (!pool) return 0;
  bool isRare = tireList == RareTireList;
  WeightedList<int> items;
  for (const Config::ItemDropWeightBean& drop : pool->ItemWeightList) {
    const Config::ItemBaseInfo* item = drop.ItemId_Ref;
    if (!item || !Contains(rankList, item->Rank)) continue;
    if (tireList.empty() || Contains(tireList, item->Tire))
      items.Add({isRare ? drop.RareWeight : drop.ItemWeight, drop.ItemId});
  }
  int itemId = items.GetRandomItem();
  if (itemId == 0)
    Log::Error("掉落配置错误 dropPool:{} rankCount:{} tireCount:{}", dropPool, rankList.size(),
               tireList.empty() ? "" : std::to_string(tireList.size()));
  return itemId;
}
