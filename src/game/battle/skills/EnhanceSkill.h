#pragma once
// Skills that strengthen an element of the hero: they react to events of the battle, and some also act at intervals.
// Each begins with an affix of its own, named by its template; cards add theirs.
#include <fmt/format.h>

#include "game/battle/skills/UpgradeSkill.h"
#include "game/battle/stage/BattleControl.h"

template <class T>
class EnhanceSkillBase : public UpgradeSkillBase<T> {
 public:
  std::string baseAffixName;
  RECORD_OF(EnhanceSkillBase, UpgradeSkill, baseAffixName)

  void InitSkill() override {
    UpgradeSkillBase<T>::InitSkill();
    if (baseAffixName.empty()) return Log::Error("EnhanceSkill没有配置基础词条");
    if (!Tables::TbAffixBaseInfo.GetOrDefault(baseAffixName))
      return Log::Error("EnhanceSkill的基础词条{}配置错误", baseAffixName);
    this->AddAffixKey(baseAffixName);
  }
  void RefreshSkillData() override {
    Guarded(fmt::format("{}.RefreshSkillData error", this->Class().name),
            [&] { UpgradeSkillBase<T>::RefreshSkillData(); });
  }
  bool ExtraSkillRelease(DamageInfo*) override { return false; }

 protected:
  static EntityTargetable* LivingHero() { return BattleHero() && !BattleHero()->IsDead ? BattleHero() : nullptr; }
  bool IsReady() { return UpgradeSkill::CanUseSkill(); }
  // A floating number of that type.
  static void ShowNumber(Vec3 place, DamageType type, int number) {
    if (!BattleControl::Instance) return;
    auto shown = DamageInfo::Create(nullptr, BattleHero());
    shown->damageType = type;
    shown->Damage = number;
    BattleControl::Instance->ShowOtherFloating(place, *shown);
  }
};

inline bool IsSkillOfElement(const Skill& skill, ElementEntityTypeTag element) {
  return skill.logicTag.HasMainTag(MainEntityTypeTag::Skill) && skill.logicTag.HasElement(element);
}
