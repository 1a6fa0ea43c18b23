// Skills that give their related affixes to all entities that match the tags of their own affix, also to later ones.
#include "game/battle/skills/EffectSkill.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"

namespace {
class GlobalSkillBase : public EffectSkillBase, public IGlobalSkill {
 public:
  const EntityQuery& GetEntityQuery() const override { return _entityQuery; }
  std::vector<std::string> GetRelateAffixResNames() const override { return relateAffixResNames; }
  std::vector<float> GetCustomValueList() const override {
    return _customValueList.empty() ? std::vector<float>{0} : _customValueList;
  }

  // A new level withdraws the affixes of the old one first, inside the base's refresh.
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    relateAffixResNames = currentAffixBean ? NamesOf(*currentAffixBean) : std::vector<std::string>();
    if (relateAffixResNames.empty()) return Log::Error("GlobalSkill 必须配置关联词条!! {}", FirstAffix());
    InitializeEntityQuery();
    if (_isSkillAdded) OnRefreshSkillDataComplete();
  }
  void OnAdd() override {
    _isSkillAdded = true;
    Run().AddGlobalSkill(*this);
  }
  void OnRemove() override {
    _isSkillAdded = false;
    for (const std::string& name : relateAffixResNames)
      ::RemoveAffixByEntityQuery.Send(_entityQuery, name, InstanceId());
    if (BattleRunData::IsValid()) Run().RemoveGlobalSkill(*this);
  }
  void RemoveSkill() override {
    EffectSkillBase::RemoveSkill();
    relateAffixResNames.clear();
  }

 protected:
  virtual std::vector<std::string> NamesOf(const Config::AffixBean& bean) const {
    if (bean.TriggeredResName.empty()) return {};
    return {bean.TriggeredResName.front()};
  }
  virtual void OnRefreshSkillDataComplete() { DelayAddAffixByEntityQuery(); }
  void AddAffixByEntityQuery() const {
    for (const std::string& name : relateAffixResNames)
      ::AddAffixByEntityQuery.Send(_entityQuery, name, InstanceId(), GetCustomValueList());
  }

 private:
  void InitializeEntityQuery() {
    const Config::AffixBaseInfo& affix = Tables::TbAffixBaseInfo.Get(FirstAffix());
    _entityQuery =
        EntityQuery().WithMainType(affix.MainTag).WithSubType(affix.SubTag).WithElementType(affix.ElementTag);
    const bool hasTag = affix.MainTag != MainEntityTypeTag::None || affix.SubTag != SubEntityTypeTag::None ||
                        affix.ElementTag != ElementEntityTypeTag::None;
    if (hasTag) return;
    Log::Error("全局词条 : {}必须配置生效对象", affix.AffixResName);
    _entityQuery.WithMainType(MainEntityTypeTag::Actor);
  }
  Task<> DelayAddAffixByEntityQuery() {
    co_await Delay(0.2);
    if (_isSkillAdded) AddAffixByEntityQuery();
  }

  EntityQuery _entityQuery;
  std::vector<std::string> relateAffixResNames;
  bool _isSkillAdded = false;
};

// For equipment and talents. Rolled values are passed on.
class EffectGlobalSkill : public GlobalSkillBase {};
REGISTER(Component, EffectGlobalSkill);

// For cards, without delay.
class EffectGlobalSkillCard : public GlobalSkillBase {
 protected:
  void OnRefreshSkillDataComplete() override { AddAffixByEntityQuery(); }
};
REGISTER(Component, EffectGlobalSkillCard);

// Several affixes without rolled values. Each receiver keeps the last of them.
class EffectGlobalNoCalcSkills : public GlobalSkillBase {
 protected:
  std::vector<std::string> NamesOf(const Config::AffixBean& bean) const override {
    for (const std::string& name : bean.TriggeredResName) {
      const std::string& skill = Tables::TbAffixBaseInfo.Get(name).AffixData.at(0).RelateSkill;
      if (skill.find("CalcAttribute") == std::string::npos) continue;
      Log::Error("GlobalNoCalcSkills 的关联词条不能是计算词条: {}", name);
      break;
    }
    return bean.TriggeredResName;
  }
};
REGISTER(Component, EffectGlobalNoCalcSkills);
}  // namespace
