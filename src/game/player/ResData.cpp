#include "game/player/ResData.h"

#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"

void ResData::CheckInitRes() {
  if (isInit) return;
  for (const Config::RewardBean& reward : Tables::TbGameConfig->DefaultRes)
    AddRes(GetResType(reward.ItemId), reward.Count);
  isInit = true;
  SaveData();
}

// Fills up to the limit, never beyond it; only a new resource counts as gained.
void ResData::CheckResAutoFill() {
  DateTime today = Util::DateUtils::GetFixedZoneTime().Date();
  if (lastAutoFillDate.Date() == today) return;
  for (const Config::ResMap& row : Tables::TbResMap.DataList()) {
    if (!row.AutoRestoreByDay) continue;
    ItemData* held = Find(row.Id);
    if (!held) {
      Add(row.Id, row.RestoreMaxLimit, row.ResType);
    } else if (held->count < row.RestoreMaxLimit) {
      held->count = row.RestoreMaxLimit;
      SaveAndNotify(row.ResType);
    }
  }
  lastAutoFillDate = today;
  SaveData();
}

int ResData::GetRes(int resId) const {
  const ItemData* held = const_cast<ResData*>(this)->Find(resId);
  return held ? held->count : ItemCount();
}
ItemData* ResData::GetItemData(ResType resType) { return Find(GetItemId(resType)); }
ItemData* ResData::Find(int itemId) {
  return resDataList.FindIf([&](const ItemData& item) { return item.itemId == itemId; });
}

void ResData::AddRes(ResType resType, int count) {
  if (int itemId = GetItemId(resType)) Add(itemId, count, resType);
}
void ResData::Add(int itemId, int count, ResType resType) {
  if (count == 0) return;
  ItemData* held = Find(itemId);
  if (!held) {
    held = &resDataList.emplace_back();
    held->itemId = held->refItemId = itemId;
  }
  held->count += count;
  int& gained = resGetDict[resType];
  gained = AddCounts(gained, count);
  if (resType == ResType::GotchaCoin) Progress().SetMaxData(TaskConditionType::GotchaCoinResSave, held->count);
  SaveAndNotify(resType);
}
void ResData::UseRes(ResType resType, int count) {
  ItemData* held = GetItemData(resType);
  if (!held || count == 0) return;
  held->count -= count;
  int& spent = resConsumeDict[resType];
  spent = AddCounts(spent, count);
  SaveAndNotify(resType);
}
bool ResData::Pay(ResType resType, int count) {
  if (GetRes(resType) < count) return false;
  UseRes(resType, count);
  return true;
}
void ResData::SaveAndNotify(ResType resType) {
  SaveData();
  GameResChangeEvent.Send();
  GameResChangeEventByType.Send(resType);
}

void ResData::SaveResToBag(const OrderedMap<int, int>& counts) {
  for (const auto& [itemId, count] : counts) Add(itemId, count, GetResType(itemId));
}
void ResData::SaveResToBag(const std::vector<ItemReward>& rewards) {
  for (const ItemReward& reward : rewards) Add(reward.itemId, reward.count, GetResType(reward.itemId));
}

std::vector<ItemData*> ResData::GetResInBag() {
  std::vector<ItemData*> shown;
  for (ItemData& item : resDataList)
    if (item.IsKnown() && !item.GetItemBaseTypeInfo().HideInBag) shown.push_back(&item);
  return shown;
}

int ResData::GetItemId(ResType resType) {
  const Config::ResMap* row = Tables::TbResMap.GetOrDefault(resType);
  return row ? row->Id : 0;
}
ResType ResData::GetResType(int itemId) {
  for (const Config::ResMap& row : Tables::TbResMap.DataList())
    if (row.Id == itemId) return row.ResType;
  return ResType::None;
}
std::string ResData::GetResIcon(ResType resType) {
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(GetItemId(resType));
  return item && item->ItemBaseType_Ref ? item->ItemBaseType_Ref->ItemIcon : "";
}
