#pragma once
// Pets, the eggs they come from, and the nests where eggs hatch. Hatching follows the game clock, also while the game
// is closed; times are in ticks of 100 ns. Egg and nest change together, through the nest.
#include "base/DateTime.h"
#include "game/config/EquipActor.h"
#include "game/player/EquipData.h"

std::string SmartTimeText(TimeSpan left);  // 01:30:00, below an hour 30:00

struct PetData : BaseEquipData {
  bool IsEgg = true;
  bool IsHatching = false;        // lies in a nest
  int64_t StartHatchingTime = 0;  // ticks of the game clock; 0 when it does not hatch
  std::string MainAffix;          // an affix without numbers; empty for none
  int64_t TotalSpeedUpTicks = 0;  // by which hatching was shortened

  // Null when the tables lack the item.
  static std::unique_ptr<PetData> CreatePetData(int id, const std::string& petName, ItemSource source);
  static std::unique_ptr<PetData> CreatePetData(int id, const Config::ItemBaseInfo& row, ItemSource source);
  const Config::PetBaseInfo& GetPetBaseInfo() const;                     // throws KeyNotFound
  int GetHatchingTime() const { return GetPetBaseInfo().HatchingTime; }  // seconds

  bool StartHatching();   // false when it hatches already or is no egg
  void CancelHatching();  // its progress is lost
  void HatchingFinish();  // makes it a pet, once its time is up
  bool IsHatchingFinish() const { return IsHatching && GetLeftHatchingTick() <= 0; }
  int64_t GetElapsedTicks() const;
  int64_t GetLeftHatchingTick() const;  // negative once the time is up
  float GetHatchingProgress() const;    // 0 to 1
  std::string GetSmartLeftTime() const { return SmartTimeText({GetLeftHatchingTick()}); }
  bool SpeedUp(int minutes);

  // Exchanges one random affix with that of another pet. Indices count all affixes, the fixed ones first.
  void SwapAffix(int myGlobalIndex, PetData& otherPet, int otherGlobalIndex);
  ResAmounts GetTotalRecycleRes() const override;

  using RecordBase = BaseEquipData;
  static constexpr SavedAs Saved[] = {
      {"IsHatching", "h"}, {"StartHatchingTime", "sht"}, {"MainAffix", "ma"}, {"TotalSpeedUpTicks", "tst"}};
  RECORD_DECLARE()

 private:
  void GenerateMainAffix();
};

struct NestData {
  int nestNo = 0;  // 1 to 5
  int eggId = 0;   // itemId of the egg that lies in it; 0 when empty

  std::string FeatureName() const { return "nest_" + std::to_string(nestNo); }  // the feature that unlocks it
  bool IsNestEmpty() const { return eggId == 0; }
  bool IsUnlock() const;
  bool StartHatchingEgg(int egg);  // false when it is taken or there is no such egg; the caller saves the bag
  void StopHatchingEgg();          // takes out the pet, or the egg when it is too early
  RECORD_DECLARE()
};
