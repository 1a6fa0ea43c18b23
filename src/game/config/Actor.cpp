#include "game/config/Actor.h"

#include "game/config/BattleEnums.h"
#include "game/config/Card.h"

namespace Config {
RECORD_DEFINE(ActorBaseInfo, ActorName, Hp, Atk, CritRate, CritDmgRatio, CoinPreWave, Defense, SightRadius, CampType,
              MoveType, MoveSpeed, AttackedTargetType, TargetType, IsCantDown, ImpactResistance, DefaultWeapon,
              DeadEffect, HitSound, DeadSound, DeadEntity, ActorShowName, ActorShowDesc, ThunderResistance,
              FireResistance, WaterResistance, WindResistance, KnifeResistance, DefenseThunder, DefenseFire,
              DefenseWater, DefenseWind, DefenseKnife, SubTypeTag)
RECORD_DEFINE(BuildingBaseInfo, BuildingType, TriggerRadius, CanUpgrade, CanChooseCard, BuildBean, ConnectCardId,
              BuildDraw)
REFERENCE(BuildingBaseInfo, ConnectCardId, TbCardDataBase)
RECORD_DEFINE(ActorAggroData, ActorName, AggroData)
REFERENCE(ActorAggroData, ActorName, TbActorBaseInfo)
RECORD_DEFINE(EnemyExpWeight, ActorName, ExpWeight, EquipDropRate, ResDropList, IsElite, IsBoss)
REFERENCE(EnemyExpWeight, ActorName, TbActorBaseInfo)
RECORD_DEFINE(HeroBattleExp, Level, Exp, CardType)
}  // namespace Config

namespace Tables {
decltype(TbActorAggroData) TbActorAggroData{"battle_actor_tbactoraggrodata"};
decltype(TbActorBaseInfo) TbActorBaseInfo{"battle_actor_tbactorbaseinfo"};
decltype(TbBuildingBaseInfo) TbBuildingBaseInfo{"battle_actor_tbbuildingbaseinfo"};
decltype(TbEnemyExpWeight) TbEnemyExpWeight{"battle_actor_tbenemyexpweight"};
decltype(TbHeroBattleExp) TbHeroBattleExp{"battle_actor_tbherobattleexp"};
}  // namespace Tables
