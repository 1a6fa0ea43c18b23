#include "game/battle/weapons/SkillWeapon.h"

#include "engine/Node.h"
#include "game/config/AttributeType.h"

REGISTER(Component, BattleEntitySkillWeapon);

void BattleEntitySkillWeapon::InitLogicTag() {
  BattleEntityWeaponBase::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::SkillWeapon);
}

void BattleEntitySkillWeapon::OnShow(Recyclable* userData) {
  attributeHolders.clear();  // the object may have served another skill
  BattleEntityRangeWeaponBase::OnShow(userData);
}

float BattleEntitySkillWeapon::Final(AttributeType type, float otherwise) {
  const float* own = attributeHolders.Find(type);
  if (!own) return otherwise;
  SetBase(type, *own);
  return Attribute(type);
}

void BattleEntitySkillWeapon::NextWeaponAction() {
  if (!actor || !actor->stateInfo) return;
  const Config::RangeActionData* action = weightedDataList.GetRandomItem();
  if (!action) return;
  curActionData = action;
  SetBase(AttributeType::impact, action->Impact);
  finalMuzzleCount = action->MuzzleNumber;
  finalAttackRadius = Attribute(AttributeType::atkRadius);
  finalInitialSpeed = action->InitialSpeed;
  finalStartDelay = action->StartDelay;
  finalFireDelay = action->FireDelay;
  finalDmgRatio = std::max(Attribute(AttributeType::dmgRatio), 0.f);
  finalClipNumber = CeilToInt(Final(AttributeType::clipNumber, static_cast<float>(action->ClipNumber)));
  finalImpact = Attribute(AttributeType::impact);
  if (attributeHolders.Contains(AttributeType::impact)) finalImpact = std::ceil(Final(AttributeType::impact, 0));
  finalPierceNumber = CeilToInt(Final(AttributeType::pierceNumber, static_cast<float>(action->PierceNumber)));
  finalPierceDmgRatio = Final(AttributeType::pierceDmgRatio, action->PierceDmgRatio);
}

int BattleEntitySkillWeapon::CalculateDmg() const {
  if (!actor) return 0;
  const float* atk = attributeHolders.Find(AttributeType::atk);
  const float* ratio = attributeHolders.Find(AttributeType::dmgRatio);
  return RoundHalfEven((atk ? *atk : static_cast<float>(AttributeInt(AttributeType::atk))) *
                       (ratio ? *ratio : Attribute(AttributeType::dmgRatio)) *
                       attributeHolders.Get(AttributeType::superWeaponDmgRatio, 1) *
                       (1 + attributeHolders.Get(AttributeType::skillDmgRatio)));
}

void BattleEntitySkillWeapon::RotateToTarget(const EntityTargetable& target) {
  if (!target.Visible()) return;
  Aim(&target);
  if (weaponRootTrans) weaponRootTrans->SetWorldRotation(Quat::LookRotation(launchDirNormalized));
}
