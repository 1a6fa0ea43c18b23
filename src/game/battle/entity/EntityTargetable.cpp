#include "game/battle/entity/EntityTargetable.h"

#include <algorithm>
#include <stdexcept>

#include "base/Contains.h"
#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/entity/BattleEntityBuildingInfo.h"
#include "game/common/GameEvents.h"
#include "game/common/Text.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"

REGISTER(Component, EntityTargetable);

// ---- Being shown and hidden

void EntityTargetable::InitLogicTag() { logicTag.AddMainTag(MainEntityTypeTag::Actor); }

void EntityTargetable::OnInit(Recyclable* userData) {
  GameLogicEntity::OnInit(userData);
  hurtEffect = GetNode().Get<HurtEffect>();
}

// The row of the asset's name, else of the name in `userData`: one asset may serve several buildings in turn.
void EntityTargetable::FindRow(Recyclable* userData) {
  const Config::ActorBaseInfo* row = Tables::TbActorBaseInfo.GetOrDefault(AssetName());
  auto* info = row ? nullptr : dynamic_cast<BattleEntityBuildingInfo*>(userData);
  if (info) row = Tables::TbActorBaseInfo.GetOrDefault(info->actorName);
  if (row && row == actorBaseInfo) return;
  actorBaseInfo = row;
  ActorName = row ? row->ActorName : info ? info->actorName : AssetName();
  if (!row) return Log::Fatal("在ActorBaseInfo表中,没有配置{}的数据", ActorName);
  logicTag = {};
  InitLogicTag();
  for (SubEntityTypeTag tag : row->SubTypeTag) logicTag.AddSubTag(tag);
}

void EntityTargetable::OnShow(Recyclable* userData) {
  FindRow(userData);
  if (!actorBaseInfo) throw std::runtime_error(ActorName + " has no row in TbActorBaseInfo");
  GameLogicEntity::OnShow(userData);
  FindState(userData);
  aggroLogic = CreateAggroLogic(*this);
  BuffLogic = CreateBuffLogic(*this);
  // Spreads the search for targets: not all actors of a wave in the same frame.
  checkAggroTime = Util::EngineRandom.Range(0.f, CheckAggroInterval());
  tempHpTime = 0;
  InitProperty();
  hp = maxHp = std::max(1, GetAttributeInt(AttributeType::hp));
  AddWeapon();
  ::BattleWaveStart.Add(this, [this] { BattleWaveStart(); });
  ::BattleWaveEnd.Add(this, [this] { BattleWaveEnd(); });
  stateInfo->OnControlTypeChange.Add(this, [this](ControlType type) { OnControlTypeChange(type); });
  IsInit = true;
  EnterBodies();
}

// On a build slot the actor takes over the state of the one before, with all its cards.
void EntityTargetable::FindState(Recyclable* userData) {
  auto* info = dynamic_cast<BattleEntityBuildingInfo*>(userData);
  entityPlaceHolder = info ? info->holder : nullptr;
  EntityAffixHolderInfo* holder = info ? info->affixHolder.Get() : nullptr;
  if (!holder) {
    affixHolderInfo = EntityAffixHolderInfo::Create();
    holder = affixHolderInfo.get();
  }
  stateInfo =
      holder->stateInfo ? &holder->ReplaceStateInfo(*this) : &holder->AddStateInfo(EntityActorStateInfo::Create(*this));
}

void EntityTargetable::OnHide(bool isShutdown) {
  LeaveBodies();
  GameLogicEntity::OnHide(isShutdown);
  GetNode().SetWorldPosition({0, 0, 999});  // out of the way
  aggroLogic = nullptr;
  BuffLogic = nullptr;
  affixHolderInfo = nullptr;
  stateInfo = nullptr;
  EntityHpBar::HideHpBar(hpBar.Get());
  hpBar = nullptr;
  OnPropertyChanged.Clear();
  StopTagList.clear();
  allTargetInRange.clear();
  AttachedEquip.clear();
  AttachedWeapon = nullptr;
  currentTarget = lastTarget = nullptr;
  targetableTrigger = nullptr;
  IsInit = IsDead = IsInImpact = isPulseTriggerd = false;
  CanBeTarget = true;
}

void EntityTargetable::OnUpdate(float elapsed, float realElapsed) {
  if (Time.paused || !stateInfo) return;
  stateInfo->UpdateCombatState();
  const IBattleControl* battle = IBattleControl::Current.Get();
  const bool isFalling = IsDead && IsInImpact;  // to the end, also when the wave is over
  if (!battle || (battle->BattleStatusType != BattleStatusType::InBattle && !isFalling)) return;
  UpdateHpPerSec(elapsed);
  if (!IsDead) {
    if (targetableTrigger) targetableTrigger->UpdateSight(elapsed, realElapsed);
    CheckAggro(elapsed);
  }
  UpdateImpact(elapsed);
}

// ---- Numbers

float EntityTargetable::GetAttribute(AttributeType type, float defaultValue) const {
  return stateInfo ? stateInfo->AttributeHolder->GetAttValueF(type, defaultValue) : defaultValue;
}

int EntityTargetable::GetAttributeInt(AttributeType type, int defaultValue) const {
  return stateInfo ? stateInfo->AttributeHolder->GetAttValue(type, defaultValue) : defaultValue;
}

void EntityTargetable::InitProperty() {
  const Config::ActorBaseInfo& row = *actorBaseInfo;
  campType = row.CampType;
  const std::pair<AttributeType, float> initial[] = {
      {AttributeType::moveSpeed, row.MoveSpeed},
      {AttributeType::hp, static_cast<float>(row.Hp)},
      {AttributeType::sightRadius, row.SightRadius},
      {AttributeType::atk, static_cast<float>(row.Atk)},
      {AttributeType::critRate, row.CritRate},
      {AttributeType::critDmgRatio, row.CritDmgRatio},
      {AttributeType::coinPerWave, static_cast<float>(row.CoinPreWave)},
      {AttributeType::defense, row.Defense},
      {AttributeType::thunderResistance, row.ThunderResistance},
      {AttributeType::fireResistance, row.FireResistance},
      {AttributeType::waterResistance, row.WaterResistance},
      {AttributeType::windResistance, row.WindResistance},
      {AttributeType::knifeResistance, row.KnifeResistance},
      {AttributeType::defenseThunder, row.DefenseThunder},
      {AttributeType::defenseFire, row.DefenseFire},
      {AttributeType::defenseWater, row.DefenseWater},
      {AttributeType::defenseWind, row.DefenseWind},
      {AttributeType::defenseKnife, row.DefenseKnife},
      {AttributeType::impactResistance, row.ImpactResistance},
  };
  ::EntityAttributeHolder& attributes = *stateInfo->AttributeHolder;
  for (auto [type, value] : initial) attributes.AddAttribute(type, AlgorithmType::initial, value, ActorName);
  SetSightRadius(static_cast<float>(attributes.GetAttValue(AttributeType::sightRadius)));
}

void EntityTargetable::UpdateAttribute(AttributeType attributeType) {
  if (attributeType == AttributeType::baseDefense || attributeType == AttributeType::defense)
    return OnPropertyChanged.Call(AttributeType::defense);
  OnPropertyChanged.Call(attributeType);
  if (!stateInfo) return;
  if (attributeType == AttributeType::hp) {  // lost health stays lost
    const int newMaxHp = std::max(1, stateInfo->AttributeHolder->GetAttValue(AttributeType::hp));
    hp += newMaxHp - maxHp;
    maxHp = newMaxHp;
  }
  if (attributeType == AttributeType::moveSpeed) SetMoveSpeed();
}

void EntityTargetable::AddGlobalAffix(int instanceId, const std::string& relateAffixResName,
                                      const std::vector<float>& customValue) {
  if (stateInfo)
    stateInfo->AddAffix(
        AddAffixInfo::Create(relateAffixResName, AffixFrom::Global, std::to_string(instanceId), customValue));
}

void EntityTargetable::RemoveGlobalAffix(int instanceId, const std::string& relateAffixResName) {
  if (stateInfo)
    stateInfo->RemoveAffix(AddAffixInfo::Create(relateAffixResName, AffixFrom::Global, std::to_string(instanceId)));
}

// ---- Weapon

void EntityTargetable::AddWeapon() { CreateDefaultWeapon(); }

Task<> EntityTargetable::CreateDefaultWeapon() {
  co_await NextFrame();
  const std::optional<std::string>& weapon = actorBaseInfo->DefaultWeapon;
  if (weapon && !weapon->empty()) CreateWeapon(*weapon, *this);
}

void EntityTargetable::SetAttackRadius(float atkRadius) {
  AttackRadius = atkRadius;
  if (campType == CampType::Defender) SetSightRadius(atkRadius);
}

// ---- Health

void EntityTargetable::CreateHpBar() {
  const float gap = defenderType == DefenderType::Hero ? 1.1f : 0.5f;  // its flame burns above its body
  EntityHpBar::CreateHpBar(*this, ModelHeight + gap, [this](EntityHpBar& bar) {
    EntityHpBar::HideHpBar(hpBar.Get());
    hpBar = &bar;
    OnHpBarShow();
  });
}

Task<> EntityTargetable::OnHpBarShow() {
  if (!IsInit) co_await Until([this] { return IsInit; });
  if (hpBar) hpBar->SetCampType(campType);
  if (defenderType != DefenderType::Hero || !IBattleControl::Current) co_return;
  if (!AttachedWeapon) co_await Until([this] { return static_cast<bool>(AttachedWeapon); });
  if (hpBar) hpBar->SetHero(this);
}

void EntityTargetable::AimLock() {
  if (hpBar) hpBar->LockByPlayer();
}

void EntityTargetable::AimUnlock() {
  if (hpBar) hpBar->UnlockByPlayer();
}

void EntityTargetable::UpdateHpPerSec(float elapsed) {
  if (IsDead) return;
  tempHpTime += elapsed;
  if (tempHpTime < 1) return;
  HpAddRatio(GetAttribute(AttributeType::hpPerSec));
  tempHpTime -= 1;
}

void EntityTargetable::HpAddRatio(float hpRatio) { Heal(hpRatio, maxHp); }
void EntityTargetable::HpAdd(int hpValue) { Heal(1, hpValue); }

void EntityTargetable::Heal(float ratio, int of) {
  if (ratio <= 0 || of <= 0 || !Available() || hp <= 0 || hp >= maxHp) return;
  const int healed = CeilToInt((1 + GetAttribute(AttributeType::healingDmgRatio)) * ratio * static_cast<float>(of));
  hp = static_cast<int>(std::min(int64_t{maxHp}, int64_t{hp} + healed));
  if (Visible()) ShowEffectOnce("fx_once_hp_add", FootPos(), this);
  if (hpBar) hpBar->UpdateHp(HpRatio());
  if (stateInfo) stateInfo->OnHpStateChangeCallback.Call();
}

// ---- Targets

void EntityTargetable::AddTargetableTrigger(SightSensor& sensor) {
  if (targetableTrigger) return;
  targetableTrigger = &sensor;
  if (sensor.capsuleCollider) {
    ModelHeight = sensor.capsuleCollider->height;
    ActorRadius = sensor.capsuleCollider->radius;
  }
  CreateHpBar();
}

void EntityTargetable::SetSightRadius(float radius) {
  if (targetableTrigger) targetableTrigger->sightRadius = radius;
}

// As long as no other actor has looked around since, `seenIn` tells whether a target is listed.
static int lastSight = 1;  // 0 is the sight of actors that have not looked around yet

void EntityTargetable::ClearTargets() {
  allTargetInRange.clear();
  sight = ++lastSight;
}

void EntityTargetable::AddTarget(EntityTargetable& target) {
  const bool isKnown = sight == lastSight ? target.seenIn == sight : Contains(allTargetInRange, &target);
  if (isKnown) return;
  target.seenIn = sight;
  allTargetInRange.push_back(&target);
}

float EntityTargetable::CheckAggroInterval() const { return campType == CampType::Defender ? 0.1f : 0.5f; }

// One in sight, or while nothing is in sight, a building that still stands. The camp gives way to any other target.
bool EntityTargetable::KeepsTarget(EntityTargetable& target) const {
  if (!allTargetInRange.empty()) return Contains(allTargetInRange, &target);
  return target.IsStatic() && target.defenderType != DefenderType::Base && !target.IsDead && target.Visible();
}

void EntityTargetable::CheckAggro(float elapsed) {
  checkAggroTime += elapsed;
  if (checkAggroTime < CheckAggroInterval()) return;
  checkAggroTime = 0;
  if (currentTarget && KeepsTarget(*currentTarget)) return;
  lastTarget = currentTarget;
  currentTarget = nullptr;
  if (aggroLogic) {
    aggroLogic->SetAggro(Aggro::None);
    currentTarget = aggroLogic->GetAggroTarget(*this, allTargetInRange);
  }
  TargetChanged();
}

void EntityTargetable::BattleWaveEnd() {
  ForgetTarget();
  allTargetInRange.clear();
  for (int i = CoinsPerWave(); i > 0; i--) CreateLoot("Loot_coin", 1, FootPos(), true);
}

std::string EntityTargetable::ShowProperty() const {
  using enum AttributeType;
  std::string text;
  for (AttributeType type : {atk, AttributeType::hp, coolDown, moveSpeed, critRate, critDmgRatio, defense}) {
    const Config::AttributeConfig* row = Tables::TbAttributeConfig.GetOrDefault(type);
    if (!row || row->ShowFormat == ShowFormat::None) continue;
    text += fmt::format("{} {}\n", EnumName(type), Util::Text::FormatNumberString(row->ShowFormat, GetAttribute(type)));
  }
  return text;
}

int EntityTargetable::CoinsPerWave() const {
  return IsDead || !stateInfo ? 0 : stateInfo->AttributeHolder->GetAttValue(AttributeType::coinPerWave);
}

void EntityTargetable::ForgetTarget() {
  lastTarget = currentTarget;
  currentTarget = nullptr;
  TargetChanged();
}
