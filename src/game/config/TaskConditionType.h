#pragma once
// What the game counts, and the goals of stages.
#include "base/Record.h"

ENUM(TaskConditionType, ChapterClear = 1, TotalKill = 2, EquipCollect = 3, PetCollect = 4, EquipRecycleCount = 5,
     PetRecycleCount = 6, GoldSpend = 7, TalentCount = 8, LoginDay = 9, StageTrapKill = 10, HeroUpgrade = 11,
     RefreshCount = 12, RareEquipCollect = 13, LegendaryEquipCollect = 14, RarePetCollect = 15,
     LegendaryPetCollect = 16, ContractActivate = 17, TotalGacha = 18, ReformEquip = 19, StageClean = 20, Recycle = 21,
     HatchEgg = 22, MergePet = 23, LoginTimes = 24, MythEquipCollect = 25, MythPetCollect = 26, WheelTimes = 27,
     EndlessStageClear = 28, TowerStageClear = 29, EndlessStageClean = 30, TowerStageClean = 31, Broadsword = 50,
     Katana = 51, Dualsword = 52, Bow = 53, BowLong = 54, Bolt = 55, Spear = 56, NoDeath = 100, NoBuildFence = 101,
     NoBuildSpike = 102, NoBuildBarrier = 103, NoTowerBreak = 104, NoBuildBreak = 105, NoStageTrap = 106,
     NoUpgradeMiner = 107, NoUpgradeTower = 108, FirstClear = 109, RequireMeleeWeapon = 110, RequireRangeWeapon = 111,
     RequireActiveContract_1 = 112, RequireActiveContract_2 = 113, RequireOnlyTowerBow = 114,
     RequireOnlyTowerBolt = 115, RequireOnlyTowerCannon = 116, RequireOnlyTowerMagic = 117, RequireAllMineLv3 = 118,
     RequireOneTowerLv3 = 119, RequireOnlyTowerMachine = 120, AllPackageChapter = 901, AllStageClear = 902,
     MeleeAllStageClear = 903, RangeAllStageClear = 904, TotalFullHpKill = 905, BowBuildTimes = 906,
     BoltBuildTimes = 907, CannonBuildTimes = 908, MagicBuildTimes = 909, GotchaCoinResSave = 910,
     TowerStageChampion = 911, NoTowerTowerStageClear = 912, NormalStarCollect = 913, AllStarCollect = 914,
     TotalGacha10s = 915, MythWeaponAllTypeCollect = 916, TotalCritKill = 917, ShareTimes = 918, RebirthTimes = 919)

// Goals of stages have values from 100 to 199. All but FirstClear have one of two prefixes, which decides how they are
// judged: No... is reached unless RecordNoActionTaken was called, Require... once RecordRequirementCompleted was.
inline bool IsGoal(TaskConditionType type, std::string_view prefix) {
  return static_cast<int>(type) / 100 == 1 && EnumName(type).starts_with(prefix);
}
