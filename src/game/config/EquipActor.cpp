#include "game/config/EquipActor.h"

#include "game/config/Equip.h"

namespace Config {
RECORD_DEFINE(NecklaceBaseInfo, EquipName, Hp, CritRate, CustomPrefab)
RECORD_DEFINE(RingBaseInfo, EquipName, Hp, CritDmgRatio, CustomPrefab)
RECORD_DEFINE(PetBaseInfo, EquipName, CustomPrefab, MainAffixPool, HatchingTime, PetName, PetIcon, PetRecycle,
              PetSuperRecyle, RecycleResList, RemixPrice)
REFERENCE(PetBaseInfo, MainAffixPool, TbEquipAffixPool)
}  // namespace Config

namespace Tables {
decltype(TbNecklaceBaseInfo) TbNecklaceBaseInfo{"battle_equipment_tbnecklacebaseinfo"};
decltype(TbPetBaseInfo) TbPetBaseInfo{"battle_equipment_tbpetbaseinfo"};
decltype(TbRingBaseInfo) TbRingBaseInfo{"battle_equipment_tbringbaseinfo"};
}  // namespace Tables
