#pragma once
// Weapons, their actions and bullets.
#include "game/config/Table.h"

enum class Aggro;
enum class DamageTag;
enum class ElementType;

ENUM(WeaponType, None = 0, Melee = 1, Range = 2, All = 3)

ENUM(WeaponSubType, None = 0, Broadsword = 1, Katana = 2, Dualsword = 3, Bow = 4, BowLong = 5, Bolt = 6, Spear = 7,
     Crossbow = 8, Gun = 9, Trap = 10, Hand = 11, Magic = 12, All = 13)

ENUM(BallisticType, DIRECT_TRACKING_NO_GRAVITY = 0, PROJECTILE_NO_TRACKING_WITH_GRAVITY = 1,
     PROJECTILE_TRACKING_NO_GRAVITY = 2, PROJECTILE_PHYSICS = 3, DIRECT_PHYSICS = 4, TRACKING_ONLY = 5)

ENUM(LoopType, None = 0, Restart = 1, Yoyo = 2, Random = 3, All = 4)

namespace Config {
struct AffixBaseInfo;
struct BulletInfo;

struct WeaponBaseInfo {
  std::string WeaponName;
  int Atk = 0;
  ::WeaponType WeaponType{};
  ::WeaponSubType WeaponSubType{};
  Unread<std::vector<std::string>> Tag;
  std::optional<std::string> ActionDataKey;       // its row in TbMeleeActionInfo or TbRangeActionInfo; none: WeaponName
  std::optional<std::string> CustomWeaponPrefab;  // the object to show; none: the one named WeaponName
  RECORD_DECLARE()
};

struct WeaponBaseTypeInfo {
  ::WeaponSubType WeaponSubType{};
  Unread<std::string> SubTypeDesc;
  std::vector<std::string> FixedAffix;  // for its owner
  std::string ChargeFx;                 // between two attacks
  std::string ChargeReadyFx;
  std::vector<const AffixBaseInfo*> FixedAffix_Ref;
  RECORD_DECLARE()
};

struct ElementBean {
  ::ElementType ElementType{};
  float Ratio = 0;  // chance that a hit leaves the element's debuff
  RECORD_DECLARE()
};

struct MeleeActionData {
  bool DefaultUnlock = false;  // available from the start
  std::string ActionAffix;     // otherwise with this affix
  int Weight = 0;              // among the available ones
  float DmgRatio = 0;          // of the owner's attack
  Unread<bool> ControlByActor;
  float Impact = 0;  // how hard it pushes
  float CoolDown = 0;
  float AttackTime = 0;  // of the swing; the cool-down follows
  float AttackRadius = 0;
  std::optional<std::string> WeaponAniName;  // a state of the weapon's own animator
  std::optional<std::string> ActorAniName;   // and of its owner's
  std::optional<std::string> AttackEffect;
  std::optional<std::string> AttackSound;
  bool LockRotate = false;  // blade and owner keep their direction while it swings; enemies also stay in place
  std::optional<std::string> HitEffect;
  std::vector<std::string> HitSound;  // one of them each time
  std::vector<ElementBean> ElementList;
  std::vector<::DamageTag> DamageTag;  // each raises the damage by an attribute of the owner
  float AngleCheck = 0;                // degrees off the target at which a swing may still begin; 0: any
  RECORD_DECLARE()
};

struct MeleeActionInfo {
  std::string ActionDataKey;
  std::vector<MeleeActionData> ActionData;
  RECORD_DECLARE()
};

struct RangeActionData {
  std::string BulletName;
  ::BallisticType BallisticType{};
  float Gravity = 0;   // metres a second, each second
  float DmgRatio = 0;  // of the owner's attack
  float AttackRadius = 0;
  float InitialSpeed = 0;
  float CoolDown = 0;
  float RotateSpeed = 0;          // towards the target
  int ClipNumber = 0;             // shots of an attack
  float StartDelay = 0;           // before the first shot
  float FireDelay = 0;            // from shot to shot
  int PierceNumber = 0;           // hits that a bullet passes through
  float PierceDmgRatio = 0;       // added to the damage for each of them
  int MuzzleNumber = 0;           // side by side
  float MuzzleInterval = 0;       // metres from one to the next
  ::LoopType MuzzleRandomType{};  // which muzzle the next shot takes; All: all at once
  bool SpreadSwitch = false;      // shots differ in direction by SpreadAngle
  Vec3 SpreadAngle;               // about x, y and z, like OffsetAngle
  bool AverageSpread = false;     // evenly instead of at random
  float TrackingStrength = 0;     // how fast a bullet turns to its target
  bool CustomTracking = false;    // by the curve of the weapon's template instead
  float SearchRadius = 0;         // in which a bullet looks for another target
  Vec3 OffsetAngle;               // limits of a random angle that is added to every shot
  bool ControlByActor = false;    // the owner aims; the weapon does not turn by itself
  float Impact = 0;
  std::optional<std::string> MuzzleEffect;
  std::vector<std::string> FireSound;        // one of them each time
  std::optional<std::string> WeaponAniName;  // a state of the weapon's own animator
  std::optional<std::string> ActorAniName;   // and of its owner's
  bool ManualStopAni = false;                // goes back to Idle after the attack
  bool DefaultUnlock = false;                // these three as in MeleeActionData
  int Weight = 0;
  std::string ActionAffix;
  std::vector<ElementBean> ElementList;
  std::vector<::DamageTag> DamageTag;
  const BulletInfo* BulletName_Ref = nullptr;
  RECORD_DECLARE()
};

struct RangeActionInfo {
  std::string ActionDataKey;
  std::vector<Config::RangeActionData> RangeActionData;
  RECORD_DECLARE()
};

struct BulletInfo {
  std::string BulletName;
  float BulletRadius = 0;    // metres
  bool IsExplosion = false;  // where it hits
  float ExplosionRadius = 0;
  std::optional<std::string> ExplosionEffect;
  std::optional<std::string> ExplosionSound;
  bool SelfExplosion = false;  // also without a hit, after SelfExplosionTime
  float SelfExplosionTime = 0;
  float LifeTime = 0;
  Unread<bool> CustomSpeedCurve;
  float DelayHitCheck = 0;  // until it can hit
  float DelayHideTime = 0;  // that it stays visible after its end
  std::optional<std::string> HitEffect;
  std::optional<std::string> HitSound;
  bool IsDot = false;                    // hits do not end it, only its LifeTime or the death of the shooter
  std::optional<std::string> DotEffect;  // as long as it stays
  bool MultiHit = false;                 // may hit a target again, after MultiHitInterval
  float MultiHitInterval = 0;
  bool HitGround = false;          // ends on the ground, or explodes there
  bool RepeatSearchEnemy = false;  // may track the same target again, after RepeatSearchInterval
  float RepeatSearchInterval = 0;
  RECORD_DECLARE()
};

struct AggroBean {
  ::Aggro AggroType{};
  int Priority = 0;  // the lowest first
  RECORD_DECLARE()
};

struct ElementConditionBean {
  ::ElementType ElementType{};
  int Count = 0;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::BulletInfo::BulletName> TbBulletInfo;
extern MapTable<&Config::MeleeActionInfo::ActionDataKey> TbMeleeActionInfo;
extern MapTable<&Config::RangeActionInfo::ActionDataKey> TbRangeActionInfo;
extern MapTable<&Config::WeaponBaseInfo::WeaponName> TbWeaponBaseInfo;
extern MapTable<&Config::WeaponBaseTypeInfo::WeaponSubType> TbWeaponBaseTypeInfo;
}  // namespace Tables
