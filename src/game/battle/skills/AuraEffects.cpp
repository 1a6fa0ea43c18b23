// Effects on actors near the owner, while they are near. A line and a glow mark them.
#include <algorithm>

#include "base/Contains.h"
#include "engine/Node.h"
#include "engine/visual/CurvedLine.h"
#include "game/battle/actors/ActorAggroLogic.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/skills/EffectSkill.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"

namespace {
EntityTargetable* LivingHero() {
  EntityTargetable* hero = BattleHero();
  return hero && !hero->IsDead ? hero : nullptr;
}

// Applies the value of its related affix to the actors of `FindClosestTarget`, updated in every interval.
class AuraEffectBase : public EffectSkillBase {
 public:
  using Targets = ActorAggroLogic::Targets;
  std::vector<Ref<CurvedLine>> curvedLines;  // the free ones; without one there is no effect
  RECORD_OF(AuraEffectBase, SkillBase, curvedLines)

  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    if (currentAffixBean && RelatedBeans().empty())
      Log::Error("{}: the affix of this aura needs a TriggeredResName that gives its value", AssetName());
  }
  void UpdateSkill(float elapsed) override {
    EffectSkillBase::UpdateSkill(elapsed);
    const bool isOwnerDead = Owner() && Owner()->IsDead;  // its cool-down stands still: update every frame
    if (currentAffixBean && (isOwnerDead || CanUseSkill())) UseSkill();
  }
  void UseSkill() override {
    EffectSkillBase::UseSkill();
    const Targets targets = FindClosestTarget();
    for (size_t i = receivers.size(); i-- > 0;)
      if (!Contains(targets, receivers[i].target)) RemoveEffectFromStateInfo(i);
    for (const Ref<EntityTargetable>& target : targets)
      if (!Contains(receivers, target, &ActiveTargetData::target)) AddEffectToTarget(*target);
  }
  void RemoveSkill() override {
    while (!receivers.empty()) RemoveEffectFromStateInfo(receivers.size() - 1);
    EffectSkillBase::RemoveSkill();
  }

 protected:
  virtual Targets FindClosestTarget() = 0;  // all that shall have the effect now
  bool IsGiven() const { return !receivers.empty(); }
  float lineFrom = 0, lineTo = 0;  // metres over both ends

 private:
  struct ActiveTargetData {
    Ref<EntityTargetable> target;
    Ref<EntityActorStateInfo> state;  // a building's state stays with its slot when it falls
    Pooled<AttributeModifierInfo> modifierInfo;
    int particle;
    Ref<CurvedLine> curvedLine;
  };
  void AddEffectToTarget(EntityTargetable& target) {
    const auto beans = RelatedBeans();
    if (beans.empty() || curvedLines.empty() || !target.stateInfo) return;
    const Config::AffixBean& bean = *beans.front();
    auto modifier = AttributeModifierInfo::Create(bean.AttributeType, bean.Algorithm, bean.AttrValue, SourceText());
    target.stateInfo->AttributeHolder->AddByModifier(*modifier);
    const Ref<CurvedLine> line = curvedLines.front();
    curvedLines.erase(curvedLines.begin());
    if (line) line->StartCurvedLine(&GetNode(), &target.GetNode(), lineFrom, lineTo);
    const int glow = EntityParticleLoop::CreateParticleAndAttach("fx_loop_buffAtk", {}, 0.5f, target);
    receivers.push_back({&target, target.stateInfo, std::move(modifier), glow, line});
  }
  void RemoveEffectFromStateInfo(size_t index) {
    const ActiveTargetData receiver = std::move(receivers[index]);
    receivers.erase(receivers.begin() + static_cast<ptrdiff_t>(index));
    if (receiver.state) receiver.state->AttributeHolder->RemoveByModifier(*receiver.modifierInfo);
    if (receiver.curvedLine) receiver.curvedLine->EndCurvedLine();
    EntityParticleLoop::HideParticle(receiver.particle);
    curvedLines.push_back(receiver.curvedLine);
  }
  std::vector<ActiveTargetData> receivers;
};

// ---- The hero inspires the towers nearby, the camp among them

struct InspireData {
  float radius = 0;
  int targetCount = 0;
  RECORD(InspireData, radius, targetCount)
};
class EffectInspire : public EffectWith<InspireData, AuraEffectBase> {
 protected:
  std::string SourceText() const override { return "inspire" + std::to_string(Id()); }
  Targets FindClosestTarget() override {
    const EntityTargetable* owner = Owner();
    if (!LivingHero() || !owner) return {};
    const auto data = ReadCustomData();
    const auto& command = Run().CommandData;
    EntityTargetable* near[100];
    const int count = EntityTargetable::Near(GetNode().WorldPosition(), (1 + command.radiusRatio) * data.radius, near,
                                             CampType::Defender);
    Targets candidates(near, near + count);
    std::erase_if(candidates, [](const auto& one) {
      return one->IsDead || (one->defenderType != DefenderType::Base && one->defenderType != DefenderType::Tower);
    });
    const auto most = static_cast<size_t>(std::max(data.targetCount + command.targetCount, 0));
    return ActorAggroLogic::GetTargetsByDistanceNear(*owner, candidates, most);
  }
};
REGISTER(Component, EffectInspire);

// ---- A building helps the hero within its reach

class EffectAuraBuilding : public AuraEffectBase {
 public:
  EffectAuraBuilding() {
    lineFrom = 3;
    lineTo = 0.2f;
  }
  // Once given, it is checked in every frame: it ends as soon as the hero leaves.
  bool CanUseSkill() override { return IsGiven() || AuraEffectBase::CanUseSkill(); }

 protected:
  std::string SourceText() const override { return "AuraBuilding" + std::to_string(Id()); }
  Targets FindClosestTarget() override {
    const EntityTargetable* owner = Owner();
    EntityTargetable* hero = LivingHero();
    if (!hero || !owner || owner->IsDead) return {};
    if (Distance(hero->FootPos(), GetNode().WorldPosition()) >= owner->AttackRadius) return {};
    return {hero};
  }
};
REGISTER(Component, EffectAuraBuilding);

// ---- Inspires more towers, and farther away

struct CommandData {
  float radiusRatio = 0;
  int targetCount = 0;
  RECORD(CommandData, radiusRatio, targetCount)
};
class EffectCommand : public EffectWith<CommandData> {
 public:
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    const auto data = ReadCustomData();
    Run().CommandData = {data.radiusRatio, data.targetCount};
    OnEffectCommandChange.Send();
  }
  void RemoveSkill() override {
    EffectSkillBase::RemoveSkill();
    if (BattleRunData::IsValid()) Run().CommandData = {};
    OnEffectCommandChange.Send();
  }
};
REGISTER(Component, EffectCommand);
}  // namespace
