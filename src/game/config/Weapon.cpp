#include "game/config/Weapon.h"

#include "game/config/Affix.h"
#include "game/config/BattleEnums.h"

namespace Config {
RECORD_DEFINE(WeaponBaseInfo, WeaponName, Atk, WeaponType, WeaponSubType, Tag, ActionDataKey, CustomWeaponPrefab)
RECORD_DEFINE(WeaponBaseTypeInfo, WeaponSubType, SubTypeDesc, FixedAffix, ChargeFx, ChargeReadyFx)
REFERENCE(WeaponBaseTypeInfo, FixedAffix, TbAffixBaseInfo)
RECORD_DEFINE(ElementBean, ElementType, Ratio)
RECORD_DEFINE(MeleeActionData, DefaultUnlock, ActionAffix, Weight, DmgRatio, ControlByActor, Impact, CoolDown,
              AttackTime, AttackRadius, WeaponAniName, ActorAniName, AttackEffect, AttackSound, LockRotate, HitEffect,
              HitSound, ElementList, DamageTag, AngleCheck)
RECORD_DEFINE(MeleeActionInfo, ActionDataKey, ActionData)
RECORD_DEFINE(RangeActionData, BulletName, BallisticType, Gravity, DmgRatio, AttackRadius, InitialSpeed, CoolDown,
              RotateSpeed, ClipNumber, StartDelay, FireDelay, PierceNumber, PierceDmgRatio, MuzzleNumber,
              MuzzleInterval, MuzzleRandomType, SpreadSwitch, SpreadAngle, AverageSpread, TrackingStrength,
              CustomTracking, SearchRadius, OffsetAngle, ControlByActor, Impact, MuzzleEffect, FireSound, WeaponAniName,
              ActorAniName, ManualStopAni, DefaultUnlock, Weight, ActionAffix, ElementList, DamageTag)
REFERENCE(RangeActionData, BulletName, TbBulletInfo)
RECORD_DEFINE(RangeActionInfo, ActionDataKey, RangeActionData)
RECORD_DEFINE(BulletInfo, BulletName, BulletRadius, IsExplosion, ExplosionRadius, ExplosionEffect, ExplosionSound,
              SelfExplosion, SelfExplosionTime, LifeTime, CustomSpeedCurve, DelayHitCheck, DelayHideTime, HitEffect,
              HitSound, IsDot, DotEffect, MultiHit, MultiHitInterval, HitGround, RepeatSearchEnemy,
              RepeatSearchInterval)
RECORD_DEFINE(AggroBean, AggroType, Priority)
RECORD_DEFINE(ElementConditionBean, ElementType, Count)
}  // namespace Config

namespace Tables {
decltype(TbBulletInfo) TbBulletInfo{"battle_weapon_tbbulletinfo"};
decltype(TbMeleeActionInfo) TbMeleeActionInfo{"battle_weapon_tbmeleeactioninfo"};
decltype(TbRangeActionInfo) TbRangeActionInfo{"battle_weapon_tbrangeactioninfo"};
decltype(TbWeaponBaseInfo) TbWeaponBaseInfo{"battle_weapon_tbweaponbaseinfo"};
decltype(TbWeaponBaseTypeInfo) TbWeaponBaseTypeInfo{"battle_weapon_tbweaponbasetypeinfo"};
}  // namespace Tables
