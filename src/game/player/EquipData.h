#pragma once
// Weapons, necklaces and rings, and what they have in common with pets: a level and affixes.
//
// Steps that cost something do not charge for it: the caller pays first. Only the one-key strengthen pays itself.
#include <optional>

#include "game/config/Equip.h"
#include "game/player/ItemData.h"

enum class ElementType;
enum class ResType;

// One affix of an item with the values that were rolled for it; saved as ["Fire", 12.5, 3.0].
struct AffixEntry {
  std::string name;  // its row in TbAffixBaseInfo
  std::vector<float> values;
  static constexpr bool IsSavedAsRow = true;
  bool operator==(const AffixEntry&) const = default;
  RECORD_DECLARE()
};
// An affix that was drawn, and the pool it came from.
struct DrawnAffix {
  std::string name;
  std::string pool;
};

struct ResPrice {
  ResType type{};
  int amount = 0;
  bool operator==(const ResPrice&) const = default;
};
using ResAmounts = OrderedMap<ResType, int>;

// Main stat (attack or health) and second stat (critical rate or damage) of equipment, of the player or of others.
struct EquipStats {
  int main = 0;
  float second = 0;
  static EquipStats Of(EquipType type, const std::string& equipName, int lv, int breakLv);
};

struct BaseEquipData : ItemData {
  int lv = 1;
  int breakLv = 0;  // break-throughs done; one is due at each tenth level
  std::vector<AffixEntry> fixedAffixes, randomAffixes;
  std::vector<std::string> randomPools;  // the pool of each random affix, in the same order
  std::vector<std::string> fixedPools;   // only of fixed affixes that came from a pool

  const Config::EquipBaseInfo& GetEquipBaseInfo() const;  // throws KeyNotFound
  EquipStats Stats() const;
  int GetMainPropertyValue() const { return Stats().main; }
  float GetMainPropertyValue2() const { return Stats().second; }

  // ---- Suits
  int GetSuitId() const { return GetEquipBaseInfo().SuitId; }
  bool IsSuit() const { return GetSuitId() > 0; }
  const Config::SuitBaseInfo* GetSuitBaseInfoOrNull() const;
  static std::vector<std::string> GetActivatedSuitAffixes(int suitId, int pieceCount);

  // ---- Affixes
  std::vector<std::string> GetEquipAffix() const override;  // fixed ones first
  std::vector<ElementType> GetEquipElementType() const override;
  bool IsFixedAffix(const std::string& affixName) const;
  std::vector<float> GetCustomValues(const std::string& affixName) const;
  void GenerateAffixes();  // of a new item
  // Adds one that the item may have and does not have yet, if the pools hold any.
  void GenerateAffixFromPool(const std::vector<std::string>& affixPoolList, bool isFixed);
  void AddAffix(const std::string& affixName, bool isFixed, const std::string& poolName = "");  // rolls its values

  // ---- Levels
  int GetMaxLevel() const { return GetItemBaseInfo().MaxLevel; }
  bool CanBreakThrough() const;                                 // at every tenth level but the highest
  bool CanBreakThrough(int targetLv, int targetBreakLv) const;  // of a plan: at the highest level, too
  bool CanLevelUp() const { return lv < GetMaxLevel() && !CanBreakThrough(); }
  ResPrice GetLevelUpPrice() const { return GetLevelUpPrice(lv); }
  ResPrice GetLevelUpPrice(int fromLv) const;  // nothing from the highest level on
  ResPrice GetBreakThroughPrice() const { return GetBreakThroughPrice(breakLv); }
  ResPrice GetBreakThroughPrice(int fromBreakLv) const;
  void EquipLevelUp(bool save);
  void EquipBreakThrough(bool save);  // also protects the item against salvage

  // As many steps as the wallet pays for.
  void OneKeyStrengthen();
  bool CanOneKeyStrengthen() const;  // whether it would be more than a single level

  // Resets to the first level and refunds what the levels cost.
  ResPrice GetResetPrice() const;
  void EquipReset();
  ResAmounts GetTotalConsumedResources() const;
  virtual ResAmounts GetTotalRecycleRes() const { return GetTotalConsumedResources(); }  // what salvage yields

  using RecordBase = ItemData;
  static constexpr SavedAs Saved[] = {{"fixedAffixes", "fa", SavedAs::UnlessEmpty},
                                      {"randomAffixes", "ra"},
                                      {"randomPools", "rp"},
                                      {"fixedPools", "fp", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()

 protected:
  void Begin(int id, const Config::ItemBaseInfo& row, ItemSource from);
  virtual std::vector<ElementType> ElementsOf(const Config::AffixBean& affix) const { return affix.ElementList; }
  // Adds the amount, unless the yield already has this type, as from refunded levels.
  static void AddUnlessRefunded(ResAmounts& yield, ResType type, int amount);
  static void AddRewards(ResAmounts& yield, const std::vector<Config::RewardBean>& rewards);
  // Draws an affix that this item may have and that is not in `chosen`, from one of the pools or from this one. A
  // unique pool gives nothing once it was used.
  std::optional<DrawnAffix> DrawAffix(const std::vector<std::string>& pools, const std::vector<std::string>& usedPools,
                                      const std::vector<std::string>& chosen) const;
  std::optional<std::string> DrawAffixName(const Config::EquipAffixPool& pool,
                                           const std::vector<std::string>& chosen) const;
  AffixEntry RollAffix(const std::string& affixName) const;
  static const Config::ItemBaseInfo* FindRow(const std::string& equipName);  // the first of that name; null for none

 private:
  struct Plan;
  Plan PlanStrengthen() const;
  const Config::EquipLevelUpConfig& LevelUpRow() const;
  float LevelUpCost(int fromLv) const;  // not rounded yet
  template <class Row>
  ResPrice BreakPrice(const Row& row, int breakNumber) const;
  void LogBreakThrough(int newBreakLv) const;
};

struct EquipData : BaseEquipData {
  int remakeCount = 0;  // re-rolls of its affixes

  // Null when the tables lack the item; throws KeyNotFound when they lack its equipment.
  static std::unique_ptr<EquipData> CreateEquipData(int id, const std::string& equipName, ItemSource source);
  static std::unique_ptr<EquipData> CreateEquipData(int id, int refItemId, ItemSource source);
  static std::unique_ptr<EquipData> CreateEquipData(int id, const Config::ItemBaseInfo& row, ItemSource source);
  float GetCustomValue(const std::string& affixName) const;  // the first of GetCustomValues, or 0
  static std::vector<ElementType> GetRelateSkillElement(int cardId);
  ResAmounts GetTotalRecycleRes() const override;

  // ---- Re-rolling the random affixes. The new ones wait until the player takes or refuses them; they and the locks
  // are not saved. A slot is the place of an affix among the random ones.
  void RemakeEquip();
  void ConfirmRemake();
  void GiveUpRemake();
  bool GetIsMaking() const { return isMakeTemp; }
  const std::vector<AffixEntry>& GetRemakeTempAffix() const { return tempAffixes; }  // one for each slot
  bool IsRemakeContainingSuperAffix() const;  // a legendary one among those newly rolled

  bool IsLock(int slotIndex) const { return lockedSlots.Contains(slotIndex); }
  void SetLock(int slotIndex, bool isLock);
  void ResetLock() { lockedSlots.clear(); }
  int GetLockCount() const { return static_cast<int>(lockedSlots.size()); }
  bool IsLockAll() const { return lockedSlots.size() == randomAffixes.size(); }

  using RecordBase = BaseEquipData;
  static constexpr SavedAs Saved[] = {{"remakeCount", "remakeCount", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()

 protected:
  // An affix that grants a relic also brings the elements of the relic's skill.
  std::vector<ElementType> ElementsOf(const Config::AffixBean& affix) const override;

 private:
  bool isMakeTemp = false;
  std::vector<AffixEntry> tempAffixes;
  std::vector<std::string> tempPools;
  std::vector<std::string> remakingAffixList;  // names that the last re-roll brought
  OrderedSet<int> lockedSlots;
};
