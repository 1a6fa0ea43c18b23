#include "game/player/PetData.h"

#include "base/Format.h"
#include "base/Log.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/WeightedList.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/PlayerFeatureData.h"

std::unique_ptr<PetData> PetData::CreatePetData(int id, const std::string& petName, ItemSource source) {
  if (const Config::ItemBaseInfo* row = FindRow(petName)) return CreatePetData(id, *row, source);
  Log::Error("CreatePetData error, petName:{} not found in table ItemBaseInfo.", petName);
  return nullptr;
}
std::unique_ptr<PetData> PetData::CreatePetData(int id, const Config::ItemBaseInfo& row, ItemSource source) {
  auto pet = std::make_unique<PetData>();
  pet->Begin(id, row, source);
  pet->GenerateMainAffix();
  pet->GenerateAffixes();
  return pet;
}
void PetData::GenerateMainAffix() {
  WeightedList<const Config::EquipAffixPool*> pools;
  for (const std::string& name : GetPetBaseInfo().MainAffixPool) {
    const Config::EquipAffixPool& pool = Tables::TbEquipAffixPool.Get(name);
    pools.Add({pool.PoolWeight, &pool});
  }
  const Config::EquipAffixPool* pool = pools.GetRandomItem();
  if (pool) MainAffix = DrawAffixName(*pool, {}).value_or("");
}
const Config::PetBaseInfo& PetData::GetPetBaseInfo() const {
  return Tables::TbPetBaseInfo.Get(GetItemBaseInfo().EquipName.value_or(""));
}

// ---- Hatching

bool PetData::StartHatching() {
  if (!IsEgg || IsHatching) return false;
  const PlayerFeatureData& features = PlayerFeatures();
  float headStart = features.HasFeature("hatch_speed") ? features.GetFeatureValue("hatch_speed") : 0;  // share
  TotalSpeedUpTicks = static_cast<int64_t>(headStart * static_cast<float>(GetHatchingTime()) * TimeSpan::PerSecond);
  StartHatchingTime = Util::DateUtils::GetServerTime().ticks;
  IsHatching = true;
  OnEggStatusChange.Send(itemId);
  return true;
}
void PetData::CancelHatching() {
  if (!IsHatching) return;
  IsHatching = false;
  StartHatchingTime = TotalSpeedUpTicks = 0;
  OnEggStatusChange.Send(itemId);
}
void PetData::HatchingFinish() {
  if (!IsHatchingFinish()) return;
  IsEgg = IsHatching = false;
  isNew = true;
  if (GetItemBaseInfo().Tire > Tire::Uncommon) isLocked = true;
  Progress().AddData(TaskConditionType::HatchEgg, 1);
  OnEggStatusChange.Send(itemId);
}

int64_t PetData::GetElapsedTicks() const {
  return std::max<int64_t>(0, Util::DateUtils::GetServerTime().ticks + TotalSpeedUpTicks - StartHatchingTime);
}
int64_t PetData::GetLeftHatchingTick() const {
  return IsHatching && IsEgg ? GetHatchingTime() * TimeSpan::PerSecond - GetElapsedTicks() : 0;
}
float PetData::GetHatchingProgress() const {
  float total = static_cast<float>(GetHatchingTime());
  if (IsHatchingFinish() || total <= 0) return 1;
  return Clamp01(static_cast<float>(TimeSpan{GetElapsedTicks()}.TotalSeconds()) / total);
}
std::string SmartTimeText(TimeSpan left) {
  int hours = ToInt(left.TotalHours());
  if (hours >= 1) return FormatText("{0:00}:{1:00}:{2:00}", hours, left.Minutes(), left.Seconds());
  return FormatText("{0:00}:{1:00}", left.Minutes(), left.Seconds());
}
bool PetData::SpeedUp(int minutes) {
  TotalSpeedUpTicks += minutes * TimeSpan::PerMinute;
  Bag().SaveData();
  return true;
}

// ---- Affixes and salvage

void PetData::SwapAffix(int myGlobalIndex, PetData& otherPet, int otherGlobalIndex) {
  int mine = myGlobalIndex - static_cast<int>(fixedAffixes.size());
  int others = otherGlobalIndex - static_cast<int>(otherPet.fixedAffixes.size());
  if (mine < 0 || others < 0) return Log::Error("Pet affix swap failed: Cannot swap fixed affixes.");
  if (mine >= static_cast<int>(randomAffixes.size()) || others >= static_cast<int>(otherPet.randomAffixes.size()))
    return Log::Error("Pet affix swap failed due to invalid index.");
  std::swap(randomAffixes[mine], otherPet.randomAffixes[others]);
  randomPools.resize(randomAffixes.size());
  otherPet.randomPools.resize(otherPet.randomAffixes.size());
  std::swap(randomPools[mine], otherPet.randomPools[others]);
}
ResAmounts PetData::GetTotalRecycleRes() const {
  const Config::EquipBaseInfo& egg = GetEquipBaseInfo();
  const Config::PetBaseInfo& pet = GetPetBaseInfo();
  ResAmounts yield = GetTotalConsumedResources();
  AddUnlessRefunded(yield, ResType::Soul, IsEgg ? egg.RecycleRes : pet.PetRecycle);
  if (IsPaidItem()) AddUnlessRefunded(yield, ResType::Mithril, IsEgg ? egg.SuperRecyleRes : pet.PetSuperRecyle);
  AddRewards(yield, IsEgg ? egg.RecycleResList : pet.RecycleResList);
  return yield;
}

// ---- Nests

bool NestData::IsUnlock() const { return Unlocks().IsUseUnlock(FeatureName()); }
bool NestData::StartHatchingEgg(int egg) {
  if (!IsNestEmpty()) return false;
  PetData* pet = Bag().GetPetData(egg);
  if (!pet || !pet->StartHatching()) return false;
  eggId = egg;
  OnNestStatusChange.Send(nestNo);
  return true;
}
void NestData::StopHatchingEgg() {
  if (IsNestEmpty()) return;
  BagData& bag = Bag();
  if (PetData* egg = bag.petDataList.FindIf([this](const PetData& pet) { return pet.itemId == eggId; }))
    egg->IsKnown() && egg->IsHatchingFinish() ? egg->HatchingFinish() : egg->CancelHatching();
  eggId = 0;
  bag.SaveData();
  OnNestStatusChange.Send(nestNo);
}
