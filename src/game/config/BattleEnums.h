#pragma once
// What several parts of a battle share.
#include "base/Record.h"

ENUM(AffixFrom, None = 0, Card = 1, Weapon = 2, Trigger = 3, Talent = 4, Global = 5)

ENUM(Aggro, None = 0, Random = 1, BeAttacked = 2, WeaponAttacked = 3, HpHigh = 4, HpLow = 5, DistanceFar = 6,
     DistanceNear = 7, AttackTypeMelee = 8, AttackTypeRange = 9, MoveTypeGround = 10, MoveTypeFloat = 11,
     TargetHero = 100, TargetArmy = 101, TargetTower = 102, TargetObstacle = 103, TargetBase = 104,
     TargetNoCombatBuild = 105, AimFighter = 200, AimBower = 201, AimDasher = 202, AimSiege = 203, AimAssassin = 204,
     AimAir = 205, AimAirDash = 206, AimHealer = 207)

ENUM(AlgorithmType, plus = 0, times = 1, initial = 2, afterPlus = 3, afterTimes = 4)

ENUM(AttackType, None = 0, Melee = 1, Range = 2, All = 3)

ENUM(BattleStatusType, None = 0, InBattle = 1, Prepare = 2)

ENUM(CampType, None = 0, Attacker = 1, Defender = 2, All = 3)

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

ENUM(EntityStateTags, None = 0, Freeze = 1, Knockup = 2, Knockback = 4, Stun = 8, Electrify = 16, Pull = 32, Slow = 64,
     Burning = 128, Electrified = 256, Wet = 512)
FLAGS(EntityStateTags)

ENUM(MainEntityTypeTag, None = 0, Actor = 1, Weapon = 2, Bullet = 4, Skill = 8, Character = 16, Building = 32)
FLAGS(MainEntityTypeTag)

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
