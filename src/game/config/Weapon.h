#pragma once
// Weapons, their actions and bullets.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct AffixBaseInfo;
struct BulletInfo;

struct WeaponBaseInfo {
  std::string WeaponName;           // weapon name, the table key
  int Atk = 0;                      // the weapon's attack value
  ::WeaponType WeaponType{};        // melee or Range
  ::WeaponSubType WeaponSubType{};  // the weapon's sub-type
  std::vector<std::string> Tag;
  std::optional<std::string> ActionDataKey;
  std::optional<std::string> CustomWeaponPrefab;  // entity asset name of the weapon's object template
  RECORD_HERE()
};

struct WeaponBaseTypeInfo {
  ::WeaponSubType WeaponSubType{};  // the sub-type, the table key
  std::string SubTypeDesc;
  std::vector<std::string> FixedAffix;
  std::string ChargeFx;       // entity name of the charging effect of the weapon
  std::string ChargeReadyFx;  // entity name of the effect shown when the charge is ready
  std::vector<const AffixBaseInfo*> FixedAffix_Ref;
  RECORD_HERE()
};

struct ElementBean {
  ::ElementType ElementType{};  // the element
  float Ratio = 0;
  RECORD_HERE()
};

struct MeleeActionData {
  bool DefaultUnlock = false;  // the action is in the weighted list from the start
  std::string ActionAffix;     // name of the affix that unlocks the action
  int Weight = 0;              // draw weight of the action in the weighted list
  float DmgRatio = 0;          // initial value of attribute dmgRatio
  bool ControlByActor = false;
  float Impact = 0;        // initial value of attribute impact (knock-back strength of a hit)
  float CoolDown = 0;      // initial value of attribute coolDown
  float AttackTime = 0;    // initial value of attribute attackTime
  float AttackRadius = 0;  // initial value of attribute atkRadius
  std::optional<std::string>
      WeaponAniName;  // animation state played on the weapon's own animator when the action starts
  std::optional<std::string> ActorAniName;
  std::optional<std::string> AttackEffect;
  std::optional<std::string> AttackSound;  // sound played at the weapon's position at the attack's sound moment
  bool LockRotate = false;
  std::optional<std::string> HitEffect;  // entity name of a one-shot particle shown at the hit position of each hit
  std::vector<std::string> HitSound;     // sound names
  std::vector<ElementBean> ElementList;  // elements of the action
  std::vector<::DamageTag> DamageTag;    // damage tags added to every hit of the action
  float AngleCheck = 0;
  RECORD_HERE()
};

struct MeleeActionInfo {
  std::string ActionDataKey;                // the action key, the table key
  std::vector<MeleeActionData> ActionData;  // the weapon's melee actions
  RECORD_HERE()
};

struct RangeActionData {
  std::string BulletName;           // entity name of the bullet created for each shot
  ::BallisticType BallisticType{};  // flight model of the bullets
  float Gravity = 0;                // gravity of non-tracking bullets
  float DmgRatio = 0;               // initial value of attribute dmgRatio
  float AttackRadius = 0;           // initial value of attribute atkRadius
  float InitialSpeed = 0;           // initial value of attribute initialSpeed
  float CoolDown = 0;               // initial value of attribute coolDown
  float RotateSpeed = 0;            // turning speed at which the weapon turns towards its target
  int ClipNumber = 0;               // initial value of attribute clipNumber
  float StartDelay = 0;             // delay in seconds before the first shot of a volley
  float FireDelay = 0;              // initial value of attribute fireDelay
  int PierceNumber = 0;             // number of targets a bullet passes through
  float PierceDmgRatio = 0;         // damage ratio applied per pierced target
  int MuzzleNumber = 0;             // initial value of attribute muzzleNumber
  float MuzzleInterval = 0;         // sideways spacing between neighbouring muzzles
  ::LoopType MuzzleRandomType{};    // how the shots of a volley pick their muzzle
  bool SpreadSwitch = false;        // turns the spread of shots on
  Vec3 SpreadAngle;                 // spread angles in degrees about the x, y and z axes
  bool AverageSpread = false;       // spread the shots evenly instead of at random
  float TrackingStrength = 0;       // constant tracking strength of tracking bullets, used when CustomTracking is false
  bool CustomTracking = false;
  float SearchRadius = 0;                    // radius within which a tracking bullet searches for a new target
  Vec3 OffsetAngle;                          // random angular offset of every shot
  bool ControlByActor = false;               // the wielder's facing aims the shots
  float Impact = 0;                          // initial value of attribute impact
  std::optional<std::string> MuzzleEffect;   // entity name of a one-shot particle shown at the muzzle for each shot
  std::vector<std::string> FireSound;        // sound names
  std::optional<std::string> WeaponAniName;  // animation state played on the weapon's animator when the action starts
  std::optional<std::string>
      ActorAniName;  // attack animation of the wielder, played over the real fire time when the action starts
  bool ManualStopAni = false;
  bool DefaultUnlock = false;
  int Weight = 0;
  std::string ActionAffix;
  std::vector<ElementBean> ElementList;
  std::vector<::DamageTag> DamageTag;  // damage tags given to every bullet of the action
  const BulletInfo* BulletName_Ref = nullptr;
  RECORD_HERE()
};

struct RangeActionInfo {
  std::string ActionDataKey;                             // the action key, the table key
  std::vector<Config::RangeActionData> RangeActionData;  // the weapon's ranged actions
  RECORD_HERE()
};

struct BulletInfo {
  std::string BulletName;    // entity name of the bullet, the table key
  float BulletRadius = 0;    // hit radius of the bullet
  bool IsExplosion = false;  // the bullet explodes where it hits (a target, or the ground with HitGround)
  float ExplosionRadius = 0;
  std::optional<std::string> ExplosionEffect;  // entity name of a one-shot particle shown at the explosion
  std::optional<std::string> ExplosionSound;   // sound played at the explosion
  bool SelfExplosion = false;   // the bullet explodes by itself SelfExplosionTime seconds after it is shown
  float SelfExplosionTime = 0;  // see SelfExplosion
  float LifeTime = 0;           // seconds the bullet lives before it is hidden
  bool CustomSpeedCurve = false;
  float DelayHitCheck = 0;               // seconds after launch before the bullet starts to test for hits
  float DelayHideTime = 0;               // seconds the bullet stays visible after it stops
  std::optional<std::string> HitEffect;  // entity name of a one-shot particle shown at the target on a hit
  std::optional<std::string> HitSound;   // sound played at the bullet's position on a hit
  bool IsDot = false;                    // damage-over-time bullet
  std::optional<std::string> DotEffect;
  bool MultiHit = false;  // the bullet may hit the same target repeatedly, at most once per MultiHitInterval seconds
  float MultiHitInterval = 0;      // see MultiHit
  bool HitGround = false;          // the bullet reacts to hitting the ground
  bool RepeatSearchEnemy = false;  // A tracking bullet may search for a new target again
  float RepeatSearchInterval = 0;  // see RepeatSearchEnemy
  RECORD_HERE()
};

struct AggroBean {
  ::Aggro AggroType{};  // the kind of target preference
  int Priority = 0;     // rank of the preference
  RECORD_HERE()
};

struct ElementConditionBean {
  ::ElementType ElementType{};  // the element
  int Count = 0;                // how many elements of that type the battle must have gathered
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::BulletInfo::BulletName> TbBulletInfo;
extern MapTable<&Config::MeleeActionInfo::ActionDataKey> TbMeleeActionInfo;
extern MapTable<&Config::RangeActionInfo::ActionDataKey> TbRangeActionInfo;
extern MapTable<&Config::WeaponBaseInfo::WeaponName> TbWeaponBaseInfo;
extern MapTable<&Config::WeaponBaseTypeInfo::WeaponSubType> TbWeaponBaseTypeInfo;
}  // namespace Tables
