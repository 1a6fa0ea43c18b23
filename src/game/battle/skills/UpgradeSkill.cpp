#include "game/battle/skills/UpgradeSkill.h"

#include <fmt/format.h>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"

bool RollSkillChance(float chance) { return Util::Random.RandomRoll(chance); }

// ---- Numbers

void AddSkillData(const Type& type, void* data, const void* other) {
  EachField(type, [&](const Field& field) {
    void* own = field.In(data);
    const void* more = field.In(other);
    switch (field.type().kind) {
      case Type::Int:
        *static_cast<int*>(own) += *static_cast<const int*>(more);
        break;
      case Type::Float:
        *static_cast<float*>(own) += *static_cast<const float*>(more);
        break;
      case Type::Bool:
        *static_cast<bool*>(own) |= *static_cast<const bool*>(more);
        break;
      case Type::Optional:
        if (field.type().count(more)) field.type().copy(own, more);
        break;
      default:
        throw std::invalid_argument(
            fmt::format("{} is no number, flag or optional member, and cannot be added up", field.name));
    }
  });
}

void UpgradeSkill::FoldData() {
  ResetData();
  for (const auto& [name, level] : affixDic) {
    try {
      const Config::AffixBean& bean = Tables::TbAffixBaseInfo.Get(name).AffixData.at(static_cast<size_t>(level) - 1);
      AddCustomData(bean.CustomData);
      tempElementList.insert(tempElementList.end(), bean.ElementList.begin(), bean.ElementList.end());
    } catch (const std::exception& e) {
      Log::Error("{} level {}: {}", name, level, e.what());  // it adds nothing; the others do
    }
  }
}

void UpgradeSkill::RemoveAddedElements() {
  if (tempElementList.empty()) return;
  if (SkillController && SkillController->affixHolder) SkillController->affixHolder->RemoveElements(tempElementList);
  tempElementList.clear();
}

void UpgradeSkill::RefreshSkillData() {
  EffectSkillBase::RefreshSkillData();
  RefreshSkillReal();
}

void UpgradeSkill::RefreshSkillReal() {
  const EntityTargetable* owner = Owner();
  if (!owner || !SkillController->affixHolder) return;
  RemoveAddedElements();
  FoldData();
  if (!tempElementList.empty()) SkillController->affixHolder->AddElements(tempElementList);
  const BattleEntityWeaponBase* inHand = owner->AttachedWeapon.Get();
  if (inHand && inHand->weaponBaseInfo->WeaponType == WeaponType::Range) SearchEnemyRadius = inHand->finalAttackRadius;
  RefreshSkillView();
  for (size_t i = 0; i < WeaponCount(); i++)
    if (Weapon* weapon = GetWeapon(i)) SetUpWeapon(i, *weapon);
}

std::string UpgradeSkill::Missing() const {
  std::string missing;
  for (const std::string& name : WeaponNames())
    if (!Tables::TbWeaponBaseInfo.GetOrDefault(name)) missing += (missing.empty() ? "weapon '" : ", '") + name + "'";
  return missing;
}

// ---- Life

void UpgradeSkill::InitLogicTag() {
  EffectSkillBase::InitLogicTag();
  logicTag.AddElement(elementEntityTypeTag);
}

void UpgradeSkill::InitSkill() {
  EffectSkillBase::InitSkill();
  lastTriggerTime = -1e9;
  ResetData();
  ::OnExtraSkillRelease.Add(
      this, [this](const ExtraTriggerData& trigger, DamageInfo* const& hit) { OnExtraSkillRelease(trigger, hit); });
  for (const std::string& name : WeaponNames()) CreateWeapon(name);
}

void UpgradeSkill::RemoveSkill() {
  RemoveAddedElements();
  EffectSkillBase::RemoveSkill();
}

bool UpgradeSkill::CanUseSkill() {
  const EntityTargetable* hero = BattleHero();
  return isInit && BattleStatus() == BattleStatusType::InBattle && hero && !hero->IsDead;
}

void UpgradeSkill::OnExtraSkillRelease(const ExtraTriggerData& trigger, DamageInfo* hit) {
  // Ends the recursion of skills that release each other.
  static int depth = 0;
  constexpr int Deepest = 8;
  const EntityTargetable* owner = Owner();
  if ((owner && owner->IsDead) || !logicTag.HasSubTag(static_cast<SubEntityTypeTag>(trigger.skillType))) return;
  if (Time.game - lastTriggerTime < trigger.triggerInterval) return;
  if (depth >= Deepest) return Log::Error("{}: skills trigger each other in an endless loop", AssetName());
  depth++;
  Guarded(AssetName(), [&] {
    if (ExtraSkillRelease(hit)) OnExtraSkillReleaseSuccess();
  });
  depth--;
}
void UpgradeSkill::OnExtraSkillReleaseSuccess() { lastTriggerTime = Time.game; }

// ---- Firing

bool UpgradeSkill::Fire(Weapon* weapon, const EntityTargetable* target) {
  if (!weapon || !target) return false;
  weapon->RotateToTarget(*target);
  weapon->AttackBySkill();
  return true;
}
bool UpgradeSkill::FireFrom(Weapon* weapon, Vec3 position) {
  if (!weapon) return false;
  weapon->GetNode().SetWorldPosition(position);
  weapon->AttackBySkill();
  return true;
}
bool UpgradeSkill::FireTowards(Weapon* weapon, const EntityTargetable* target, Aim aim) {
  if (!weapon || !target) return false;
  const Vec3 way = target->FootPos() - weapon->GetNode().WorldPosition();
  weapon->GetNode().SetWorldRotation(Quat::LookRotation(aim == Aim::Level ? way.OnGround() : way));
  weapon->AttackBySkill();
  return true;
}
void UpgradeSkill::Raise(Weapon* weapon) {
  if (weapon) weapon->GetNode().SetPosition({0, 0.5f, 0});
}
