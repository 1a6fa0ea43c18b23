#pragma once
// The vocabulary of the design data. Values are stored in table files and saves; names are keys of sprites, texts and
// saved maps: neither may change.
#include "base/Record.h"

ENUM(EquipType, None = 0, Weapon = 1, Necklace = 2, Ring = 3, Pet = 4, All = 5)

ENUM(ItemSource, None = 0, Default = 1, Loot = 2, Draw = 3, Exchange = 4, Tutorial = 5, All = 6)

ENUM(ItemType, None = 0, Res = 1, Equip = 2, Item = 3, Box = 4, Skin = 5, Title = 6, Bg = 7, All = 8)

ENUM(ProductType, Consume = 1, NonConsume = 2)

ENUM(ResType, None = 0, Screw = 1, LockStone = 2, GotchaCoin = 3, RainbowLotteryTicket = 4, Gene = 5, Diamond = 6,
     Adsmoney = 7, Hourglass = 8, Soul = 9, AdTicket = 10, Mithril = 11, Hammer = 12, ResetCoin = 13, Energy = 14,
     WeaponUpgrade = 15, NecklaceUpgrade = 16, RingUpgrade = 17, BreakThrough1 = 18, BreakThrough2 = 19,
     BreakThrough3 = 20, BreakThrough4 = 21, BreakThrough5 = 22, ActivityTicket_InfiniteBullet = 23,
     ActivityTicket_CastleDefense = 24, ActivityTicket_NoEscape = 25, ActivityTicket_JumpJoy = 26,
     ActivityTicket_FinalStage = 27, SweepTicket = 28, EndlessTicket = 29, TowerTicket = 30, EndlessGotchaCoin = 31,
     EndlessExchangeCoin = 32, TowerExchangeCoin = 33, RankUpgrade = 34, ExpDaily = 35, ExpWeekly = 36,
     ExpBattlePass = 37, All = 38)

ENUM(SortType, None = 0, Rank = 1, Tire = 2, Level = 3, MainProp = 4, All = 5)

ENUM(Tire, None = 0, Common = 1, Uncommon = 2, Rare = 3, Legendary = 4, Myth = 5, Eternity = 6, All = 7)

ENUM(GuideType, Main = 0, Condition = 1, Event = 2)

ENUM(StageState, None = 0, Locked = 1, Unlocking = 2, Unlocked = 3, Finishing = 4, Finished = 5, All = 6)

ENUM(StageType, None = 0, Normal = 1, Middle = 2, Hard = 3, Expert = 4, Endless = 5, Bonus = 6,
     Activity_InfiniteBullet = 7, Activity_CastleDefense = 8, Activity_NoEscape = 9, Activity_JumpJoy = 10,
     Activity_FinalStage = 11, Tower = 12, All = 13)

ENUM(FeatureLockPhaseType, None = 0, Visibility = 1, Usability = 2, All = 3)

ENUM(FeatureLockType, None = 0, DefaultUnlock = 1, ResUnlock = 2, StageUnlock = 3, EnterStage = 4, TalentUnlock = 5,
     VipFeature = 6, StarUnlock = 7, All = 8)

ENUM(FeatureState, Hidden = 0, VisibleLocked = 1, Available = 2)

ENUM(FeatureType, None = 0, LootSlot = 1, EggHatch = 2, EggSlot = 3, UnlockRelic = 4, UnlockTower = 5,
     UnlockNecklace = 6, UnlockContract = 7)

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

ENUM(TaskType, None = 0, Daily = 1, Weekly = 2, Achievement = 3, Season = 4)

ENUM(TalentType, None = 0, Attribute = 1, Feature = 2, Block = 3, All = 4)

namespace Talent {
ENUM(Tire, None = 0, Common = 1, Uncommon = 2, All = 3)
}  // namespace Talent

ENUM(ConsumeType, None = 0, Consume = 1, Stage = 2)

ENUM(OpenType, Permanent = 0)

ENUM(AffixCondition, None = 0, OnAdd = 1, OnCritic = 10, OnKill = 11, OnBeKilled = 12, OnHit = 13, OnBeHitted = 14,
     OnBeReborn = 15, OnGetEXP = 16, OnSpecialAction = 17, OnGetEquipment = 18, OnGetRes = 19, OnPartStart = 20,
     OnMachineUsed = 21, OnBuildingBreak = 30, OnEnemyDead = 31, OnCoinChange = 32, OnContractActive = 33,
     WhenLowHp = 100, WhenFullHp = 101, WhenHighHp = 102, WhenStand = 200, WhenMove = 201, WhenCombat = 202,
     WhenOutOfCombat = 203, Custom = 300, All = 999)

ENUM(AffixEffectType, None = 0, HpRecover = 1, HpRecoverRatio = 2, MagicShield = 3, Inspire = 4, ATField = 5,
     GoldenTouch = 6, Capital = 7, All = 8)

ENUM(AffixFrom, None = 0, Card = 1, Weapon = 2, Trigger = 3, Talent = 4, Global = 5)

ENUM(AffixShowType, None = 0, AutoSkill = 1, PassiveSkill = 2, AttackCountSkill = 3, EnhanceSkill = 4, WeaponAction = 5,
     OnlyAffix = 6, LockAffix = 7, Skill = 8, Na = 9, Fire = 10, Thunder = 11, Water = 12, Knife = 13, Wind = 14,
     Ban = 15)

ENUM(AffixType, Attribute = 0, Skill = 1, Effect = 2, WeaponAction = 3, Card = 4)

ENUM(Aggro, None = 0, Random = 1, BeAttacked = 2, WeaponAttacked = 3, HpHigh = 4, HpLow = 5, DistanceFar = 6,
     DistanceNear = 7, AttackTypeMelee = 8, AttackTypeRange = 9, MoveTypeGround = 10, MoveTypeFloat = 11,
     TargetHero = 100, TargetArmy = 101, TargetTower = 102, TargetObstacle = 103, TargetBase = 104,
     TargetNoCombatBuild = 105, AimFighter = 200, AimBower = 201, AimDasher = 202, AimSiege = 203, AimAssassin = 204,
     AimAir = 205, AimAirDash = 206, AimHealer = 207)

ENUM(AlgorithmType, plus = 0, times = 1, initial = 2, afterPlus = 3, afterTimes = 4)

ENUM(AttackType, None = 0, Melee = 1, Range = 2, All = 3)

ENUM(AttributeType, None = 0, atk = 1, atkRadius = 2, muzzleNumber = 3, clipNumber = 4, initialSpeed = 5, coolDown = 6,
     fireDelay = 7, pierceNumber = 8, pierceDmgRatio = 9, explosionRadius = 10, hp = 11, lifeTime = 12,
     bulletRadius = 13, sightRadius = 14, dmgRatio = 15, attackTime = 16, moveSpeed = 17, critRate = 18,
     critDmgRatio = 19, coinPerWave = 20, hpPerSec = 21, meleeDmgRatio = 22, rangeDmgRatio = 23, baseDefense = 24,
     defense = 25, impact = 26, impactResistance = 27, rebornTime = 28, rebornTimePlus = 29, correctionFactor = 30,
     elementRate = 31, thunderRate = 32, fireRate = 33, waterRate = 34, windRate = 35, knifeRate = 36,
     elementResistance = 37, thunderResistance = 38, fireResistance = 39, waterResistance = 40, windResistance = 41,
     knifeResistance = 42, skillDmgRatio = 43, actionDmgRatio = 44, healingDmgRatio = 45, elementDmgRatio = 46,
     thunderDmgRatio = 47, fireDmgRatio = 48, waterDmgRatio = 49, windDmgRatio = 50, knifeDmgRatio = 51,
     dotDmgRatio = 52, burnDmgRatio = 53, tearDmgRatio = 54, defenseThunder = 55, defenseFire = 56, defenseWater = 57,
     defenseWind = 58, defenseKnife = 59, skillCDRatio = 60, skillTriggerChangeRatio = 61, skillHitTimeChange = 62,
     superWeaponDmgRatio = 63, superWeaponCDRatio = 64)

ENUM(BallisticType, DIRECT_TRACKING_NO_GRAVITY = 0, PROJECTILE_NO_TRACKING_WITH_GRAVITY = 1,
     PROJECTILE_TRACKING_NO_GRAVITY = 2, PROJECTILE_PHYSICS = 3, DIRECT_PHYSICS = 4, TRACKING_ONLY = 5)

ENUM(BattleStatusType, None = 0, InBattle = 1, Prepare = 2)

ENUM(BulletType, Raycast = 0, Physics = 1)

ENUM(CampType, None = 0, Attacker = 1, Defender = 2, All = 3)

ENUM(CardPreCondition, None = 0, Any = 1, All = 2, Count = 3, AnyCount = 4)

ENUM(CardType, None = 0, Building = 1, BuildingProperty = 2, Property = 3, Consume = 4, Buff = 5, Skill = 6,
     GlobalSkill = 7, WeaponAction = 8, Relic = 9, Contract = 10, All = 11)

ENUM(CardTypeBg, None = 0, Building = 1, Player = 2, Skill = 3)

ENUM(ContractType, OverLoad = 0, OverLoading = 1, Justice = 2, Tender = 3, Electric = 4, Pulse = 5, FlowPulse = 6,
     Ignite = 7, FireStorm = 8, FlameKnife = 9, ColdWind = 10, Biting = 11, IceWind = 12, WaterBreak = 13, Curling = 14)

ENUM(ControlType, Freeze = 0, Knockup = 1, Knockback = 2, Stun = 10, Electrify = 11, Pull = 12, Slow = 20,
     Normal = 9999)

ENUM(DamageTag, None = 0, Skill = 1, Action = 2, TowerAction = 3, Healing = 4, Element = 5, Thunder = 6, Fire = 7,
     Water = 8, Wind = 9, Knife = 10, Melee = 11, Range = 12, Dot = 13, Burn = 14, Tear = 15, All = 16)

ENUM(DamageType, None = 0, Player = 1, Base = 2, Thunder = 3, Fire = 4, Water = 5, Wind = 6, Knife = 7, Ice = 8,
     OverLoad = 9, OverLoading = 10, Justice = 11, Electric = 12, Pulse = 13, FlowPulse = 14, ColdWind = 15,
     Biting = 16, WaterBreak = 17, ThrowKnife = 18, Bounty = 19, Breeze = 20, WaterShield = 21, Electricity = 22,
     All = 23)

ENUM(DefenderType, None = 0, Base = 1, Tower = 2, Obstacle = 3, Army = 4, Hero = 5, Trap = 6, NoCombatBuild = 7,
     All = 8)

ENUM(ElementEntityTypeTag, None = 0, Thunder = 1, Fire = 2, Water = 4, Wind = 8, Knife = 16)
FLAGS(ElementEntityTypeTag)

ENUM(ElementType, None = 0, Thunder = 1, Fire = 2, Water = 3, Wind = 4, Knife = 5, Ice = 6, All = 7)

ENUM(EnemyType, None = 0, Fighter = 1, Bower = 2, Striker = 3, Siege = 4, Assassin = 5, Air = 6, AirStriker = 7,
     Healer = 8)

ENUM(EntityStateTags, None = 0, Freeze = 1, Knockup = 2, Knockback = 4, Stun = 8, Electrify = 16, Pull = 32, Slow = 64,
     Burning = 128, Electrified = 256, Wet = 512)
FLAGS(EntityStateTags)

ENUM(LoopType, None = 0, Restart = 1, Yoyo = 2, Random = 3, All = 4)

ENUM(MainEntityTypeTag, None = 0, Actor = 1, Weapon = 2, Bullet = 4, Skill = 8, Character = 16, Building = 32)
FLAGS(MainEntityTypeTag)

ENUM(MoveType, None = 0, Ground = 1, Float = 2)

ENUM(PlaceHolderType, None = 0, BornPoint = 1, BaseCamp = 2, MineSite = 3, Tower = 4, Barrack = 5, PlayerBornPoint = 6,
     StageTrap = 7, Obstacle = 8, DamageTrap = 9, SlowTrap = 10, Pipeline = 11, Smithy = 12, Barrier = 13,
     DamageTrap_Axe = 14, SlowTrap01 = 15, Barrier_Wall = 16, All = 17)

ENUM(ShowFormat, None = 0, P = 1, P0 = 2, P1 = 3, P2 = 4, P3 = 5, D = 6, F1 = 7, F2 = 8)

ENUM(SubEntityTypeTag, None = 0, RangeWeapon = 1, MeleeWeapon = 2, SkillWeapon = 4, AutoSkill = 8, PassiveSkill = 16,
     AttackCountSkill = 32, Base = 64, Tower = 128, Obstacle = 256, Army = 512, Hero = 1024, Trap = 2048,
     StageTrap = 4096, Ground = 8192, Flying = 16384, Boss = 32768, Elite = 65536, AntiAir = 131072,
     AntiGround = 262144, Attacker = 524288, Defender = 1048576, AttackTower = 2097152, AuraTower = 4194304,
     BoltTower = 8388608, BowTower = 16777216, CannonTower = 33554432, MachinegunTower = 67108864)
FLAGS(SubEntityTypeTag)

ENUM(TargetType, None = 1, Ground = 2, Air = 4, All = 6)
FLAGS(TargetType)

ENUM(WeaponSubType, None = 0, Broadsword = 1, Katana = 2, Dualsword = 3, Bow = 4, BowLong = 5, Bolt = 6, Spear = 7,
     Crossbow = 8, Gun = 9, Trap = 10, Hand = 11, Magic = 12, All = 13)

ENUM(WeaponType, None = 0, Melee = 1, Range = 2, All = 3)
