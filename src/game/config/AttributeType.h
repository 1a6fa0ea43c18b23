#pragma once
// The numbers of an entity in battle; see EntityAttributeHolder.h.
#include "base/Record.h"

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
