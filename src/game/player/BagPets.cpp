// The bag's pets, eggs and nests.
#include <algorithm>

#include "base/Log.h"
#include "game/common/DateUtils.h"
#include "game/config/TaskConditionType.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"

namespace {
int AffixTireSum(const PetData& pet) {
  int sum = 0;
  for (const std::string& name : pet.GetEquipAffix())
    if (const auto* affix = Tables::TbAffixBaseInfo.GetOrDefault(name); affix && !affix->AffixData.empty())
      sum += static_cast<int>(affix->AffixData[0].AffixTire);
  return sum;
}
}  // namespace

// The best first, and of equal ones the newest.
std::vector<PetData*> BagData::SortedPets(bool areEggs, SortType sortType) {
  using Keys = std::array<int, 4>;
  std::vector<std::pair<Keys, PetData*>> sorted;
  for (PetData& pet : petDataList) {
    if (pet.IsEgg != areEggs || !pet.IsKnown()) continue;
    int rank = pet.GetItemBaseInfo().Rank, tire = static_cast<int>(pet.GetItemBaseInfo().Tire);
    if (sortType == SortType::Tire) std::swap(rank, tire);
    sorted.push_back({{rank, tire, AffixTireSum(pet), pet.itemId}, &pet});
  }
  std::ranges::sort(sorted, std::greater(), &std::pair<Keys, PetData*>::first);
  std::vector<PetData*> list;
  for (const auto& [keys, pet] : sorted) list.push_back(pet);
  return list;
}

int BagData::GetOneEmptyNestNo() const {
  for (const auto& [nestNo, nest] : nestDataDict)
    if (nest.IsNestEmpty() && nest.IsUnlock()) return nestNo;
  return 0;
}
void BagData::CheckHatchingStart() {
  const int64_t now = Util::DateUtils::GetServerTime().ticks;
  bool isAhead = false;
  for (PetData& pet : petDataList)
    if (pet.IsHatching && pet.StartHatchingTime > now) {
      pet.StartHatchingTime = now;
      isAhead = true;
    }
  if (isAhead) SaveData();
}
bool BagData::HaveHatchingFinishEgg() {
  bool isFinished = false;
  Guarded("HaveHatchingFinishEgg", [&] {
    isFinished = std::ranges::any_of(nestDataDict, [&](const auto& entry) {
      PetData* pet = GetPetData(entry.second.eggId);
      return pet && pet->IsHatchingFinish();  // also in a nest whose card has ended: its egg can be taken
    });
  });
  return isFinished;
}

void BagData::RemixPetAffix(int basePetId, int baseAffixIndex, int usePetId, int useAffixIndex) {
  PetData *base = GetPetData(basePetId), *used = GetPetData(usePetId);
  if (!base || !used) return;
  base->SwapAffix(baseAffixIndex, *used, useAffixIndex);
  SaveData();
  Progress().AddData(TaskConditionType::MergePet, 1);
}
