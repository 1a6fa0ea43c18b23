#pragma once
// Actors: numbers, targets, experience.
#include "game/config/Affix.h"
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"
#include "game/config/Weapon.h"

namespace Config {
struct CardDataBase;

struct ActorBaseInfo {
  std::string ActorName;              // actor name
  int Hp = 0;                         // attribute hp
  int Atk = 0;                        // attribute atk
  float CritRate = 0;                 // attribute critRate
  float CritDmgRatio = 0;             // attribute critDmgRatio
  int CoinPreWave = 0;                // attribute coinPerWave
  float Defense = 0;                  // attribute defense
  float SightRadius = 0;              // attribute sightRadius
  ::CampType CampType{};              // the actor's side
  ::MoveType MoveType{};              // ground or floating
  float MoveSpeed = 0;                // attribute moveSpeed
  ::TargetType AttackedTargetType{};  // the kinds as which this actor can be attacked
  ::TargetType TargetType{};          // the kinds of actor this actor can take as targets
  bool IsCantDown = false;            // true makes the actor immune to the knock-down of the pulse contracts
  float ImpactResistance = 0;         // attribute impactResistance
  std::optional<std::string>
      DefaultWeapon;  // name of the weapon created and attached to the actor when it is added to the battle
  std::optional<std::string>
      DeadEffect;  // name of a one-shot particle entity shown at the actor's target position when it dies
  std::vector<std::string> HitSound;   // sound names
  std::vector<std::string> DeadSound;  // sound names
  std::string DeadEntity;       // name of the broken-building entity shown on a build slot when its building breaks
  std::string ActorShowName;    // localisation key of the actor's display name
  std::string ActorShowDesc;    // localisation key of the actor's description in the building windows
  float ThunderResistance = 0;  // attribute thunderResistance
  float FireResistance = 0;     // attribute fireResistance
  float WaterResistance = 0;    // attribute waterResistance
  float WindResistance = 0;     // attribute windResistance
  float KnifeResistance = 0;    // attribute knifeResistance
  float DefenseThunder = 0;     // attribute defenseThunder
  float DefenseFire = 0;        // attribute defenseFire
  float DefenseWater = 0;       // attribute defenseWater
  float DefenseWind = 0;        // attribute defenseWind
  float DefenseKnife = 0;       // attribute defenseKnife
  std::vector<::SubEntityTypeTag> SubTypeTag;
  RECORD_HERE()
};

struct BuildingBaseInfo {
  ::PlaceHolderType BuildingType{};  // the slot kind
  float TriggerRadius = 0;
  bool CanUpgrade = false;
  bool CanChooseCard = false;                // when CanUpgrade is false
  std::vector<Config::BuildBean> BuildBean;  // the build list
  std::optional<int> ConnectCardId;
  std::vector<BuildDrawBean> BuildDraw;  // for card-choosing slots
  const CardDataBase* ConnectCardId_Ref = nullptr;
  RECORD_HERE()
};

struct ActorAggroData {
  std::string ActorName;             // actor name
  std::vector<AggroBean> AggroData;  // the actor's aggro rules
  const ActorBaseInfo* ActorName_Ref = nullptr;
  RECORD_HERE()
};

struct EnemyExpWeight {
  std::string ActorName;    // actor name of the enemy
  int ExpWeight = 0;        // the enemy's weight in sharing out experience
  float EquipDropRate = 0;  // base chance that a normal (non-boss) enemy of this kind drops a piece of equipment
  std::vector<ResDropBean> ResDropList;
  bool IsElite = false;
  bool IsBoss = false;  // the enemy is a boss
  const ActorBaseInfo* ActorName_Ref = nullptr;
  RECORD_HERE()
};

struct HeroBattleExp {
  int Level = 0;  // hero level
  int Exp = 0;    // experience needed to rise from level Level − 1 to Level
  ::CardType CardType{};
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ActorAggroData::ActorName> TbActorAggroData;
extern MapTable<&Config::ActorBaseInfo::ActorName> TbActorBaseInfo;
extern MapTable<&Config::BuildingBaseInfo::BuildingType> TbBuildingBaseInfo;
extern MapTable<&Config::EnemyExpWeight::ActorName> TbEnemyExpWeight;
extern MapTable<&Config::HeroBattleExp::Level> TbHeroBattleExp;
}  // namespace Tables
