#include "game/battle/stage/BattleGoals.h"

#include <set>

#include "engine/World.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/StageData.h"

namespace {
// In the order in which a name is tried. Magic is among the last since "MagicBow" is a bow.
struct TowerGoal {
  TowerKind kind;
  const char* name;
  TaskConditionType onlyThese;
};
constexpr TowerGoal TowerGoals[] = {{TowerKind::Bow, "Bow", TaskConditionType::RequireOnlyTowerBow},
                                    {TowerKind::Bolt, "Bolt", TaskConditionType::RequireOnlyTowerBolt},
                                    {TowerKind::Cannon, "Cannon", TaskConditionType::RequireOnlyTowerCannon},
                                    {TowerKind::Magic, "Magic", TaskConditionType::RequireOnlyTowerMagic},
                                    {TowerKind::Machinegun, "Machinegun", TaskConditionType::RequireOnlyTowerMachine}};

struct BuiltSlots {
  std::set<TowerKind> towers;  // the kinds that were built, even if destroyed since
  bool hasTowerLv3 = false, areMinesLv3 = true;

  BuiltSlots() {
    for (const Component* running : World::Running<BattleEntityPlaceHolder>()) {
      const auto* slot = static_cast<const BattleEntityPlaceHolder*>(running);
      if (slot->placeHolderType == PlaceHolderType::MineSite && slot->ActorLevel != 3) areMinesLv3 = false;
      if (slot->placeHolderType != PlaceHolderType::Tower) continue;
      if (slot->ActorLevel == 3) hasTowerLv3 = true;
      const TowerKind kind = TowerKindOf(slot->BuildingName);
      if (slot->ActorLevel > 0 && kind != TowerKind::None) towers.insert(kind);
    }
  }
};
}  // namespace

TowerKind TowerKindOf(const std::string& buildingName) {
  for (const TowerGoal& tower : TowerGoals)
    if (buildingName.find(tower.name) != std::string::npos) return tower.kind;
  return TowerKind::None;
}

bool BattleGoals::HasTowers() { return !BuiltSlots().towers.empty(); }

void BattleGoals::GameWinDataCollect() {
  GameProgressData& progress = Progress();
  const BattleControl& battle = *BattleControl::Instance;
  if (const Config::WeaponBaseInfo* weapon = battle.GetHeroWeapon()) {
    if (auto counter = EnumFrom<TaskConditionType>(EnumName(weapon->WeaponSubType))) progress.AddTempData(*counter, 1);
    const bool isRange = weapon->WeaponType == WeaponType::Range;
    progress.AddData(isRange ? TaskConditionType::RangeAllStageClear : TaskConditionType::MeleeAllStageClear, 1);
    progress.RecordRequirementCompleted(isRange ? TaskConditionType::RequireRangeWeapon
                                                : TaskConditionType::RequireMeleeWeapon);
  }
  progress.AddData(TaskConditionType::AllStageClear, 1);

  const BuiltSlots slots;
  for (const TowerGoal& tower : TowerGoals)
    if (slots.towers == std::set{tower.kind}) progress.RecordRequirementCompleted(tower.onlyThese);
  if (slots.areMinesLv3) progress.RecordRequirementCompleted(TaskConditionType::RequireAllMineLv3);
  if (slots.hasTowerLv3) progress.RecordRequirementCompleted(TaskConditionType::RequireOneTowerLv3);

  int contracts = 0;
  for (const EnumItem& type : EnumItems(ContractType{}))
    if (battle.ContractController && battle.ContractController->IsContractActive(static_cast<ContractType>(type.value)))
      contracts++;
  if (contracts >= 1) progress.RecordRequirementCompleted(TaskConditionType::RequireActiveContract_1);
  if (contracts >= 2) progress.RecordRequirementCompleted(TaskConditionType::RequireActiveContract_2);
}
