#include "game/battle/skills/EffectSkill.h"

#include "game/common/GameEvents.h"

REGISTER(Component, EffectSkillBase);

// ---- Levels

void EffectSkillBase::RefreshSkillData() {
  const Config::AffixBean* last = currentAffixBean;
  if (!affixDic.empty()) {  // the first affix alone decides
    const auto& [name, level] = *affixDic.begin();
    const auto& levels = Tables::TbAffixBaseInfo.Get(name).AffixData;
    if (levels.empty()) throw std::runtime_error("affix " + name + " has no levels");
    if (static_cast<size_t>(level) > levels.size()) Log::Error("{}等级 配置错误", name);
    currentAffixBean = &levels[std::min(static_cast<size_t>(level), levels.size()) - 1];
    effectSkillLevel = level;
  }
  if (currentAffixBean == last) return;
  if (currentAffixBean->AffixType != AffixType::Skill && SkillController && SkillController->affixHolder)
    SkillController->affixHolder->AddElements(currentAffixBean->ElementList);
  RemoveAffix();
  EffectTriggerOff();
  TriggerOff();
  InitAffixData();
}

void EffectSkillBase::RemoveSkill() {
  Guarded(AssetName(), [&] { RemoveAffix(); });
  Guarded(AssetName(), [&] { EffectTriggerOff(); });
  Guarded(AssetName(), [&] { TriggerOff(); });
  currentAffixBean = nullptr;
  SkillBase::RemoveSkill();
}

std::vector<const Config::AffixBean*> EffectSkillBase::RelatedBeans() const {
  std::vector<const Config::AffixBean*> beans;
  if (!currentAffixBean) return beans;
  for (const Config::AffixBaseInfo* affix : currentAffixBean->TriggeredResName_Ref)
    if (affix && !affix->AffixData.empty()) beans.push_back(&affix->AffixData.front());
  return beans;
}

// ---- What it waits for

void EffectSkillBase::RemoveAffix() {
  wiring.clear();
  if (std::exchange(isAdded, false)) OnRemove();
}

void EffectSkillBase::InitAffixData() {
  using enum AffixCondition;
  auto triggerByHit = [this](DamageInfo* const& hit) { TriggerEffect(hit); };
  auto check = [this] { ConditionCheck(); };
  EntityActorStateInfo* owner = StateInfo();
  auto whenHit = [&](CallbackList<DamageInfo*> EntityActorStateInfo::* hits) {
    if (owner) Listen(owner->*hits, triggerByHit);
  };
  auto whenSent = [&](Event<>& event, void (EffectSkillBase::*handler)()) {
    Listen(event, [this, handler] { (this->*handler)(); });
  };
  auto whenChanged = [&](CallbackList<> EntityActorStateInfo::* changes) {
    if (!owner) return;
    Listen(owner->*changes, check);
    ConditionCheck();
  };

  switch (currentAffixBean->Condition) {
    case None:
    case OnBeKilled:  // an effect may listen by itself
    case Custom:
    case All:
      return;
    case AffixCondition::OnAdd:
      isAdded = true;
      return this->OnAdd();
    case OnCritic:
      return whenHit(&EntityActorStateInfo::OnCritHitCallback);
    case OnKill:
      return whenHit(&EntityActorStateInfo::OnKillCallback);
    case OnHit:
      return whenHit(&EntityActorStateInfo::OnHitCallback);
    case OnBeHitted:
      return whenHit(&EntityActorStateInfo::OnBeHittedCallback);
    case OnBeReborn:
      return whenSent(OnHeroRebornEvent, &EffectSkillBase::OnBeRebornEvent);
    case OnGetEXP:
      return whenSent(GetExpEvent, &EffectSkillBase::OnGetExpEvent);
    case OnSpecialAction:
      return whenSent(OnSpecialActionEvent, &EffectSkillBase::OnSpecialAction);
    case OnGetEquipment:
      return whenSent(::LootEquipItemEvent, &EffectSkillBase::LootEquipItemEvent);
    case OnGetRes:
      return whenSent(::LootResItemEvent, &EffectSkillBase::LootResItemEvent);
    case OnPartStart:
      return whenSent(::BattleWaveStart, &EffectSkillBase::OnPartStart);
    case OnMachineUsed:
      return whenSent(OnStageTrapUseEndEvent, &EffectSkillBase::OnMachineUsed);
    case OnBuildingBreak:
      return Listen(::OnBuildingBreakEvent, [this](auto* const& slot) { OnBuildingBreakEvent(slot); });
    case OnEnemyDead:
      return Listen(::OnEnemyDeadEvent, [this](const Vec3& place) { OnEnemyDeadEvent(place); });
    case OnCoinChange:
      return whenSent(::CoinChangeEvent, &EffectSkillBase::CoinChangeEvent);
    case OnContractActive:
      return whenSent(OnContractActiveEvent, &EffectSkillBase::OnContractActive);
    case WhenLowHp:
    case WhenFullHp:
    case WhenHighHp:
      return whenChanged(&EntityActorStateInfo::OnHpStateChangeCallback);
    case WhenStand:
    case WhenMove:
      return whenChanged(&EntityActorStateInfo::OnMoveStateChangeCallback);
    case WhenCombat:
    case WhenOutOfCombat:
      return whenChanged(&EntityActorStateInfo::OnCombatStateChangeCallback);
  }
  throw std::out_of_range("Condition");
}

// ---- Conditions that last

bool EffectSkillBase::IsConditionMet(const EntityTargetable& owner) const {
  const EntityActorStateInfo& state = *owner.stateInfo;
  switch (currentAffixBean->Condition) {
    case AffixCondition::WhenLowHp:
      return owner.HpRatio() < currentAffixBean->ConditionValue;
    case AffixCondition::WhenFullHp:
      return owner.HpRatio() >= 1;
    case AffixCondition::WhenHighHp:
      return owner.HpRatio() >= currentAffixBean->ConditionValue;
    case AffixCondition::WhenStand:
      return !state.IsMove();
    case AffixCondition::WhenMove:
      return state.IsMove();
    case AffixCondition::WhenCombat:
      return state.IsCombating();
    case AffixCondition::WhenOutOfCombat:
      return !state.IsCombating();
    default:
      return IsEffectTrigger;  // no condition that lasts: a check changes nothing
  }
}

void EffectSkillBase::ConditionCheck() {
  if (!currentAffixBean || !StateInfo()) return;
  if (IsConditionMet(*Owner()))
    EffectTriggerOn();
  else
    EffectTriggerOff();
}
void EffectSkillBase::EffectTriggerOn() {
  if (!std::exchange(IsEffectTrigger, true)) TriggerEffect(nullptr);
}
void EffectSkillBase::EffectTriggerOff() {
  if (std::exchange(IsEffectTrigger, false)) TriggerOff();
}
