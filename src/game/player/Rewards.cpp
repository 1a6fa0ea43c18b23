// Grants rewards of every kind.
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/player/SkinData.h"

namespace {
ItemType TypeOfItem(int itemId) {
  const Config::ItemBaseInfo* row = Tables::TbItemBaseInfo.GetOrDefault(itemId);
  return row && row->ItemBaseType_Ref ? row->ItemBaseType_Ref->ItemType : ItemType::None;
}

// Resources of an activity are worth nothing while it does not run.
bool IsOutOfSeason(int itemId) {
  const Config::ResMap* row = Tables::TbResMap.GetOrDefault(ResData::GetResType(itemId));
  return row && !row->ConnectActivityMode.empty() && !Activities().IsActivityEnable(row->ConnectActivityMode);
}
}  // namespace

std::vector<ItemReward> BagData::GetRewards(const std::vector<Config::RewardBean>& rewards) {
  std::vector<ItemReward> due;
  for (const Config::RewardBean& reward : rewards) {
    ItemType type = TypeOfItem(reward.ItemId);
    if (type == ItemType::Res && IsOutOfSeason(reward.ItemId)) continue;
    bool isStored = type == ItemType::Res || type == ItemType::Equip || IsLook(type);
    due.push_back({reward.ItemId, reward.Count, isStored ? type : ItemType::Item});
  }
  return GetRewards(due);
}

std::vector<ItemReward> BagData::GetRewards(const std::vector<ItemReward>& rewards) {
  std::vector<ItemReward> granted;
  OrderedMap<int, int> resources;  // so that each sends its events once
  std::vector<int> skins;
  for (ItemReward reward : rewards) {
    if (!Tables::TbItemBaseInfo.GetOrDefault(reward.itemId)) continue;
    ItemType type = TypeOfItem(reward.itemId);
    if (type == ItemType::Res) {
      int& sum = resources[reward.itemId];
      sum = AddCounts(sum, reward.count);
    }
    if (IsLook(type)) skins.push_back(reward.itemId);
    if (type == ItemType::Equip) {
      std::unique_ptr<ItemData> item;  // one that cannot be made must not take the other rewards with it
      Guarded("reward", [&] { item = MakeEquipOnlyByItemId(reward.itemId, ItemSource::Default); });
      if (!item) continue;
      reward = {item->itemId, reward.count, ItemType::Equip};
      AddEquipItem(std::move(item));
    }
    granted.push_back(reward);
  }
  Resources().SaveResToBag(resources);
  Skins().UnlockSkins(skins);
  return granted;
}
