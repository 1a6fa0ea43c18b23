#include "game/battle/skills/Skill.h"

#include <algorithm>

#include "base/Json.h"
#include "base/Random.h"
#include "engine/Node.h"
#include "game/battle/actors/ActorAggroLogic.h"
#include "game/common/GameEvents.h"
#include "game/player/CalcAttributeData.h"

Pooled<SkillEntityInfo> SkillEntityInfo::Create(::SkillController& userData, Vec3 position, Vec3 rotation, Vec3 scale) {
  auto info = RecyclePool::Take<SkillEntityInfo>();
  info->position = position;
  info->rotation = rotation;
  info->scale = scale;
  info->userData = &userData;
  return info;
}

// ---- Skill

void Skill::OnShow(Recyclable* userData) {
  GameLogicEntity::OnShow(userData);
  if (const auto* info = dynamic_cast<SkillEntityInfo*>(userData)) {
    GetNode().SetWorldPosition(info->position);
    GetNode().SetWorldRotation(Quat::FromEuler(info->rotation));
    GetNode().SetScale(info->scale);
    SkillController = info->userData;
  } else {
    SkillController = dynamic_cast<::SkillController*>(userData);
  }
  InitSkill();
}

void Skill::OnHide(bool isShutdown) {
  Guarded(AssetName(), [&] { RemoveSkill(); });
  GameLogicEntity::OnHide(isShutdown);
  globalAffixDict.clear();
  _customValueList.clear();
  SkillController = nullptr;
}

void Skill::OnUpdate(float elapsed, float) { UpdateSkill(elapsed); }
void Skill::InitLogicTag() { logicTag.AddMainTag(MainEntityTypeTag::Skill); }
void Skill::AfterSkillTrigger() { AfterSkillRelease.Send(this); }

// What a global affix adds to the attributes of a skill. Rolled affixes take their numbers from `values`.
static std::vector<Pooled<AttributeModifierInfo>> ContributionsOf(const Config::AffixBean& bean,
                                                                  const std::vector<float>& values,
                                                                  const std::string& source) {
  std::vector<Pooled<AttributeModifierInfo>> all;
  const bool isList = bean.RelateSkill == "CalcAttributes";
  if (!isList && bean.RelateSkill != "CalcAttribute") {
    all.push_back(AttributeModifierInfo::Create(bean.AttributeType, bean.Algorithm, bean.AttrValue, source));
    return all;
  }
  const Json data = Json::Parse(bean.CustomData);
  const auto ranges = isList ? FromJson<std::vector<CalcAttributeData>>(data)
                             : std::vector<CalcAttributeData>{FromJson<CalcAttributeData>(data)};
  for (const CalcAttributeData& range : ranges)
    all.push_back(AttributeModifierInfo::Create(range.attributeType, range.algorithm, values.at(all.size()), source));
  return all;
}

void Skill::AddGlobalAffix(int, const std::string& affixName, const std::vector<float>& values) {
  const Config::AffixBean& first = Tables::TbAffixBaseInfo.Get(affixName).AffixData.at(0);
  if (first.AffixType == AffixType::Attribute && !globalAffixDict.Find(affixName)) {
    try {
      auto& added = globalAffixDict[affixName] = ContributionsOf(first, values, affixName + std::to_string(Id()));
      for (const auto& modifier : added) EntityAttributeHolder->AddByModifier(*modifier);
    } catch (const std::exception&) {
      Log::Error("计算词条{}解析CustomData出错! {}", affixName, first.CustomData);
    }
  }
  UpdateSkillData();
}

void Skill::RemoveGlobalAffix(int, const std::string& affixName) {
  if (const auto* modifiers = globalAffixDict.Find(affixName)) {
    for (const auto& modifier : *modifiers) EntityAttributeHolder->RemoveByModifier(*modifier);
    globalAffixDict.Erase(affixName);
  }
  UpdateSkillData();
}

// ---- SkillBase

void SkillBase::InitSkill() {
  isInit = true;
  leftTriggerInterval = 0;
  SearchEnemyRadius = 8;  // a reused skill may have that of a bow
  ::BattleWaveStart.Add(this, [this] { BattleWaveStart(); });
  ::BattleWaveEnd.Add(this, [this] { BattleWaveEnd(); });
}

void SkillBase::RemoveSkill() {
  isInit = false;
  affixList.clear();
  affixDic.clear();
  weapons.clear();
  ClearTarget();
  Withdraw();
}

EntityActorStateInfo* SkillBase::StateInfo() const { return Owner() ? Owner()->stateInfo.Get() : nullptr; }

void SkillBase::Apply(AttributeType type, AlgorithmType how, float value, const std::string& source) {
  if (!StateInfo()) return;
  applied.push_back(AttributeModifierInfo::Create(type, how, value, source));
  StateInfo()->AttributeHolder->AddByModifier(*applied.back());
}
void SkillBase::Withdraw() {
  if (StateInfo())
    for (const auto& modifier : applied) StateInfo()->AttributeHolder->RemoveByModifier(*modifier);
  applied.clear();
}

void SkillBase::UpdateSkillData() {
  if (isInit) RefreshSkillData();
}
void SkillBase::AddAffixKey(const std::string& affix) {
  if (!isInit) return;
  affixList.push_back(affix);
  affixDic[affix]++;
  UpdateSkillData();
}
void SkillBase::RemoveAffixKey(const std::string& affix) {
  if (!isInit) return;
  if (auto found = std::ranges::find(affixList, affix); found != affixList.end()) affixList.erase(found);
  if (int* level = affixDic.Find(affix); level && --*level <= 0) affixDic.Erase(affix);
  UpdateSkillData();
}

void SkillBase::UpdateSkill(float elapsed) {
  const EntityTargetable* owner = Owner();
  if (!owner || !owner->IsDead) leftTriggerInterval -= elapsed;
  if (isFollowPlayer && owner) GetNode().SetWorldPosition(owner->FootPos());
}
bool SkillBase::CanUseSkill() {
  if (haveTriggerChance && Util::EngineRandom.Range(0, 100) >= triggerChance) return false;
  return !haveTriggerInterVal || leftTriggerInterval <= 0;
}
void SkillBase::UseSkillAtPos(Vec3 position) {
  leftTriggerInterval = triggerInterval;
  GetNode().SetWorldPosition(position);
}

void SkillBase::SearchTarget() {
  ClearTarget();
  const Vec3 center = GetNode().WorldPosition();
  EntityTargetable* near[100];
  const int count = EntityTargetable::Near(center, SearchEnemyRadius, near);
  for (int i = 0; i < count; i++)
    if (near[i]->IsFighting() && near[i]->campType != CampType::Defender) allTargets.push_back(near[i]);
  currentTarget = ActorAggroLogic::GetAggroTargetByDistanceNear(Owner() ? Owner()->TargetPos() : center, allTargets);
}
void SkillBase::ClearTarget() {
  allTargets.clear();
  currentTarget = nullptr;
}

float SkillBase::GetTriggerChanceCorrectionFactor() const {
  const float factor = Owner() ? Owner()->GetAttribute(AttributeType::correctionFactor) : 0;
  return factor != 0 ? factor : 1;
}
int SkillBase::GetSkillHitTimeChange() const {
  return EntityAttributeHolder->GetAttValue(AttributeType::skillHitTimeChange);
}

void SkillBase::CreateWeapon(const std::string& name) {
  const size_t index = weapons.size();
  weapons.emplace_back();
  BattleEntityWeaponBase::CreateSkillWeapon<Weapon>(name, Owner(),
                                                    [this, life = Ref<SkillBase>(this), index](Weapon& weapon) {
                                                      if (!life) return GameEntities().HideEntity(&weapon);
                                                      weapons[index] = &weapon;
                                                      UpdateSkillData();
                                                    });
}
