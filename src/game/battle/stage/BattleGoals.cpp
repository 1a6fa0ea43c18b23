#include "game/battle/stage/BattleGoals.h"

#include <algorithm>

#include "engine/World.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/player/GameProgressData.h"

namespace {
// The five kinds of tower, in the order in which a name is tried. Magic is among the last since "MagicBow" is a bow.
struct TowerKind {
  const char* name;
  TaskConditionType onlyThese;
};
constexpr TowerKind TowerKinds[] = {{"Bow", TaskConditionType::RequireOnlyTowerBow},
                                    {"Bolt", TaskConditionType::RequireOnlyTowerBolt},
                                    {"Cannon", TaskConditionType::RequireOnlyTowerCannon},
                                    {"Magic", TaskConditionType::RequireOnlyTowerMagic},
                                    {"Machinegun", TaskConditionType::RequireOnlyTowerMachine}};

struct BuiltSlots {
  int towers[std::size(TowerKinds)] = {};
  bool hasTowerLv3 = false, areMinesLv3 = true;

  BuiltSlots() {
    for (const Component* running : World::Running<BattleEntityPlaceHolder>()) {
      const auto* slot = static_cast<const BattleEntityPlaceHolder*>(running);
      if (slot->placeHolderType == PlaceHolderType::MineSite && slot->ActorLevel != 3) areMinesLv3 = false;
      if (slot->placeHolderType != PlaceHolderType::Tower) continue;
      if (slot->ActorLevel == 3) hasTowerLv3 = true;
      if (slot->ActorLevel > 0) Count(slot->BuildingName);  // destroyed ones count too
    }
  }
  int KindCount() const {
    return static_cast<int>(std::ranges::count_if(towers, [](int n) { return n > 0; }));
  }

 private:
  void Count(const std::string& name) {
    for (size_t i = 0; i < std::size(TowerKinds); i++)
      if (name.find(TowerKinds[i].name) != std::string::npos) return void(towers[i]++);
  }
};
}  // namespace

bool BattleGoals::HasTowers() { return BuiltSlots().KindCount() > 0; }

bool BattleGoals::IsLost(TaskConditionType goal) {
  const Config::WeaponBaseInfo* weapon = BattleControl::Instance->GetHeroWeapon();
  const bool isRange = weapon && weapon->WeaponType == WeaponType::Range;
  if (goal == TaskConditionType::RequireMeleeWeapon) return isRange;
  if (goal == TaskConditionType::RequireRangeWeapon) return weapon && !isRange;
  const BuiltSlots slots;
  for (size_t i = 0; i < std::size(TowerKinds); i++)
    if (goal == TowerKinds[i].onlyThese) return slots.KindCount() > (slots.towers[i] > 0);
  return !Progress().IsNoActionTaskCompleted(goal);
}

void BattleGoals::GameWinDataCollect() {
  GameProgressData& progress = Progress();
  const BattleControl& battle = *BattleControl::Instance;
  if (const Config::WeaponBaseInfo* weapon = battle.GetHeroWeapon()) {
    if (auto counter = EnumFrom<TaskConditionType>(EnumName(weapon->WeaponSubType))) progress.AddTempData(*counter, 1);
    const bool isRange = weapon->WeaponType == WeaponType::Range;
    progress.RecordRequirementCompleted(isRange ? TaskConditionType::RequireRangeWeapon
                                                : TaskConditionType::RequireMeleeWeapon);
    progress.AddData(isRange ? TaskConditionType::RangeAllStageClear : TaskConditionType::MeleeAllStageClear, 1);
  }
  progress.AddData(TaskConditionType::AllStageClear, 1);

  const BuiltSlots slots;
  if (slots.areMinesLv3) progress.RecordRequirementCompleted(TaskConditionType::RequireAllMineLv3);
  if (slots.hasTowerLv3) progress.RecordRequirementCompleted(TaskConditionType::RequireOneTowerLv3);
  if (slots.KindCount() == 1)
    for (size_t i = 0; i < std::size(TowerKinds); i++)
      if (slots.towers[i] > 0) progress.RecordRequirementCompleted(TowerKinds[i].onlyThese);

  int contracts = 0;
  for (const EnumItem& type : EnumItems(ContractType{}))
    if (battle.ContractController && battle.ContractController->IsContractActive(static_cast<ContractType>(type.value)))
      contracts++;
  if (contracts >= 1) progress.RecordRequirementCompleted(TaskConditionType::RequireActiveContract_1);
  if (contracts >= 2) progress.RecordRequirementCompleted(TaskConditionType::RequireActiveContract_2);
}
