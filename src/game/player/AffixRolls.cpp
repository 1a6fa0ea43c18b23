// Which affixes a new item gets, and how a player changes them later.
#include <algorithm>

#include "base/Contains.h"
#include "base/Random.h"
#include "game/common/WeightedList.h"
#include "game/config/TaskConditionType.h"
#include "game/player/AffixUtil.h"
#include "game/player/EquipData.h"
#include "game/player/GameProgressData.h"

namespace {
using Pools = WeightedList<const Config::EquipAffixPool*>;

std::vector<std::string> Joined(std::vector<std::string> a, const std::vector<std::string>& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}
// Only the first pool in this random order that has a super weight gets it.
Pools OpenPools(const std::vector<std::string>& names, const std::vector<std::string>& usedPools) {
  Pools pools;
  bool hasSuper = false;
  for (const std::string& name : Util::Random.Resuffle(names)) {
    const Config::EquipAffixPool& pool = Tables::TbEquipAffixPool.Get(name);
    if (pool.IsUnique && Contains(usedPools, name)) continue;
    pools.Add({pool.PoolWeight + (hasSuper ? 0 : pool.SuperWeight), &pool});
    hasSuper = hasSuper || pool.SuperWeight != 0;
  }
  return pools;
}
}  // namespace

std::optional<DrawnAffix> BaseEquipData::DrawAffix(const std::vector<std::string>& poolNames,
                                                   const std::vector<std::string>& usedPools,
                                                   const std::vector<std::string>& chosen) const {
  Pools pools = OpenPools(poolNames, usedPools);
  while (true) {
    Pools::Entry drawn = pools.GetRandomWeightedItem();
    if (!drawn.item) return {};
    if (auto name = DrawAffixName(*drawn.item, chosen)) return DrawnAffix{*name, drawn.item->PoolName};
    pools.Remove(drawn);
  }
}
std::optional<std::string> BaseEquipData::DrawAffixName(const Config::EquipAffixPool& pool,
                                                        const std::vector<std::string>& chosen) const {
  WeightedList<const std::string*> names;
  for (const Config::AffixWeightBean& affix : pool.AffixWeightList)
    if (affix.AffixRank <= GetItemBaseInfo().Rank && !Contains(chosen, affix.AffixName))
      names.Add({affix.AffixWeight, &affix.AffixName});
  const std::string* name = names.GetRandomItem();
  return name ? std::optional(*name) : std::nullopt;
}
AffixEntry BaseEquipData::RollAffix(const std::string& affixName) const {
  const Config::ItemBaseInfo& item = GetItemBaseInfo();
  return {affixName, AffixUtil::CreateAffixValues(affixName, item.Rank, item.Tire)};
}

void BaseEquipData::GenerateAffixes() {
  const Config::EquipBaseInfo& row = GetEquipBaseInfo();
  for (const std::string& name : row.FixedAffix)
    if (!name.empty()) AddAffix(name, true);
  if (fixedAffixes.empty()) GenerateAffixFromPool(row.FixedAffixPool, true);
  int missing = row.AffixCount - static_cast<int>(fixedAffixes.size());
  for (int i = 0; i < missing; i++) GenerateAffixFromPool(row.AffixPool, false);
}
void BaseEquipData::GenerateAffixFromPool(const std::vector<std::string>& affixPoolList, bool isFixed) {
  auto drawn = DrawAffix(affixPoolList, Joined(fixedPools, randomPools), GetEquipAffix());
  if (drawn) AddAffix(drawn->name, isFixed, drawn->pool);
}
void BaseEquipData::AddAffix(const std::string& affixName, bool isFixed, const std::string& poolName) {
  (isFixed ? fixedAffixes : randomAffixes).push_back(RollAffix(affixName));
  if (!poolName.empty()) (isFixed ? fixedPools : randomPools).push_back(poolName);
}

void EquipData::RemakeEquip() {
  remakeCount++;
  isMakeTemp = true;
  remakingAffixList.clear();
  tempAffixes = randomAffixes;
  tempPools = randomPools;
  tempPools.resize(tempAffixes.size());
  std::vector<std::string> chosen;
  for (const AffixEntry& affix : fixedAffixes) chosen.push_back(affix.name);
  int slots = static_cast<int>(tempAffixes.size());
  for (int slot = 0; slot < slots; slot++)
    if (IsLock(slot)) chosen.push_back(tempAffixes[slot].name);
  for (int slot = 0; slot < slots; slot++) {
    if (IsLock(slot)) continue;
    // A unique pool counts as used also by the affix that is replaced.
    if (auto drawn = DrawAffix(GetEquipBaseInfo().AffixPool, Joined(fixedPools, tempPools), chosen)) {
      remakingAffixList.push_back(drawn->name);
      tempAffixes[slot] = RollAffix(drawn->name);
      tempPools[slot] = drawn->pool;
    }
    chosen.push_back(tempAffixes[slot].name);
  }
  Progress().AddData(TaskConditionType::ReformEquip, 1);
}
void EquipData::ConfirmRemake() {
  if (!isMakeTemp) return;
  randomAffixes = tempAffixes;
  randomPools = tempPools;
  GiveUpRemake();
}
void EquipData::GiveUpRemake() {
  isMakeTemp = false;
  tempAffixes.clear();
  tempPools.clear();
}
bool EquipData::IsRemakeContainingSuperAffix() const {
  return isMakeTemp && std::ranges::any_of(remakingAffixList, [](const std::string& name) {
           const Config::AffixBean* bean = AffixUtil::GetAffixBean(name);
           return bean && bean->AffixTire == Tire::Legendary;
         });
}
void EquipData::SetLock(int slotIndex, bool isLock) {
  if (isLock)
    lockedSlots.Add(slotIndex);
  else
    lockedSlots.Erase(slotIndex);
}
