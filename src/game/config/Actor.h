#pragma once
// Actors: numbers, targets, experience.
#include "game/config/Affix.h"
#include "game/config/Item.h"
#include "game/config/Table.h"
#include "game/config/Weapon.h"

enum class CampType;
enum class CardType;
enum class PlaceHolderType;
enum class SubEntityTypeTag;
enum class TargetType;

ENUM(EnemyType, None = 0, Fighter = 1, Bower = 2, Striker = 3, Siege = 4, Assassin = 5, Air = 6, AirStriker = 7,
     Healer = 8)

ENUM(MoveType, None = 0, Ground = 1, Float = 2)

namespace Config {
struct CardDataBase;

struct ActorBaseInfo {
  std::string ActorName;
  int Hp = 0;
  int Atk = 0;
  float CritRate = 0;
  float CritDmgRatio = 0;
  int CoinPreWave = 0;  // gold that it brings with each wave
  float Defense = 0;
  float SightRadius = 0;
  ::CampType CampType{};
  ::MoveType MoveType{};
  float MoveSpeed = 0;
  ::TargetType AttackedTargetType{};  // attackers must be able to hit these
  ::TargetType TargetType{};          // targets that it can hit itself
  bool IsCantDown = false;            // the Pulse contracts cannot throw it
  float ImpactResistance = 0;
  std::optional<std::string> DefaultWeapon;
  std::optional<std::string> DeadEffect;  // shown once where it dies
  std::vector<std::string> HitSound;      // one of them each time
  std::vector<std::string> DeadSound;     // one of them
  std::string DeadEntity;                 // the wreck of a building
  std::string ActorShowName;
  std::string ActorShowDesc;
  float ThunderResistance = 0;  // against the debuff; the defences below lower the damage
  float FireResistance = 0;
  float WaterResistance = 0;
  float WindResistance = 0;
  float KnifeResistance = 0;
  float DefenseThunder = 0;
  float DefenseFire = 0;
  float DefenseWater = 0;
  float DefenseWind = 0;
  float DefenseKnife = 0;
  std::vector<::SubEntityTypeTag> SubTypeTag;  // by which affixes select it
  RECORD_DECLARE()
};

struct BuildingBaseInfo {
  ::PlaceHolderType BuildingType{};
  float TriggerRadius = 0;                   // metres; the hero builds while it stands inside
  bool CanUpgrade = false;                   // level by level, as BuildBean says
  bool CanChooseCard = false;                // else by cards, as BuildDraw says
  std::vector<Config::BuildBean> BuildBean;  // by level
  std::optional<int> ConnectCardId;          // comes with the building
  std::vector<BuildDrawBean> BuildDraw;      // by level
  const CardDataBase* ConnectCardId_Ref = nullptr;
  RECORD_DECLARE()
};

struct ActorAggroData {
  std::string ActorName;
  std::vector<AggroBean> AggroData;  // which targets it prefers
  const ActorBaseInfo* ActorName_Ref = nullptr;
  RECORD_DECLARE()
};

struct EnemyExpWeight {
  std::string ActorName;
  int ExpWeight = 0;        // its share of the wave's experience
  float EquipDropRate = 0;  // of normal enemies; what bosses drop is up to the stage
  std::vector<ResDropBean> ResDropList;
  Unread<bool> IsElite;
  bool IsBoss = false;
  const ActorBaseInfo* ActorName_Ref = nullptr;
  RECORD_DECLARE()
};

struct HeroBattleExp {
  int Level = 0;
  int Exp = 0;  // needed from the level before
  Unread<::CardType> CardType;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ActorAggroData::ActorName> TbActorAggroData;
extern MapTable<&Config::ActorBaseInfo::ActorName> TbActorBaseInfo;
extern MapTable<&Config::BuildingBaseInfo::BuildingType> TbBuildingBaseInfo;
extern MapTable<&Config::EnemyExpWeight::ActorName> TbEnemyExpWeight;
extern MapTable<&Config::HeroBattleExp::Level> TbHeroBattleExp;
}  // namespace Tables
