#include "game/config/EquipActor.h"

#include "game/config/Equip.h"

namespace Config {
RECORD_THERE(NecklaceBaseInfo, EquipName, Hp, CritRate, CustomPrefab)
RECORD_THERE(RingBaseInfo, EquipName, Hp, CritDmgRatio, CustomPrefab)
RECORD_THERE(PetBaseInfo, EquipName, CustomPrefab, MainAffixPool, HatchingTime, PetName, PetIcon, PetRecycle,
             PetSuperRecyle, RecycleResList, RemixPrice)
REFERENCE(PetBaseInfo, MainAffixPool, TbEquipAffixPool)
}  // namespace Config

namespace Tables {
decltype(TbNecklaceBaseInfo) TbNecklaceBaseInfo{"battle_equipment_tbnecklacebaseinfo"};
decltype(TbPetBaseInfo) TbPetBaseInfo{"battle_equipment_tbpetbaseinfo"};
decltype(TbRingBaseInfo) TbRingBaseInfo{"battle_equipment_tbringbaseinfo"};
}  // namespace Tables
