#include "game/battle/entity/EntityActorStateInfo.h"

#include <algorithm>

#include "base/Contains.h"
#include "base/Time.h"
#include "game/battle/entity/EntityTargetable.h"

Pooled<EntityActorStateInfo> EntityActorStateInfo::Create(EntityTargetable& actor) {
  auto state = RecyclePool::Take<EntityActorStateInfo>();
  state->entityTargetable = &actor;
  state->AttributeHolder = EntityAttributeHolder::Create(state.get());
  return state;
}

void EntityActorStateInfo::AddControlType(ControlType type) {
  controlTypeList.push_back(type);
  RefreshControlType();
}

void EntityActorStateInfo::RemoveControlType(ControlType type) {
  auto found = std::ranges::find(controlTypeList, type);
  if (found == controlTypeList.end()) return;
  controlTypeList.erase(found);
  RefreshControlType();
}

void EntityActorStateInfo::RefreshControlType() {
  ControlType type = controlTypeList.empty() ? ControlType::Normal : std::ranges::max(controlTypeList);
  if (type == CurrentControlType) return;
  CurrentControlType = type;
  OnControlTypeChange.Call(type);
}

void EntityActorStateInfo::SetIsMove(bool isMove) {
  if (_isMove == isMove) return;
  _isMove = isMove;
  OnMoveStateChangeCallback.Call();
}

void EntityActorStateInfo::Combat() {
  _lastCombatTime = Time.real;
  if (_isCombating) return;
  _isCombating = true;
  OnCombatStateChangeCallback.Call();
}

void EntityActorStateInfo::UpdateCombatState() {
  constexpr double outOfCombatingDelay = 2;
  if (!_isCombating || Time.real - _lastCombatTime <= outOfCombatingDelay) return;
  _isCombating = false;
  OnCombatStateChangeCallback.Call();
}

void EntityActorStateInfo::AddAffix(Pooled<AddAffixInfo> affix) {
  if (holderInfo) holderInfo->AddByAffix(std::move(affix));
}

void EntityActorStateInfo::RemoveAffix(Pooled<AddAffixInfo> affix) {
  if (holderInfo) holderInfo->RemoveByAffix(std::move(affix));
}

void EntityActorStateInfo::AddWeaponAction(const std::string& weaponAction) {
  if (entityTargetable && entityTargetable->AttachedWeapon)
    ::AddWeaponAction(*entityTargetable->AttachedWeapon, weaponAction);
  const Config::AffixBaseInfo& affix = Tables::TbAffixBaseInfo.Get(weaponAction);
  if (holderInfo && !affix.AffixData.empty()) holderInfo->AddElements(affix.AffixData.front().ElementList);
}

void EntityActorStateInfo::OnHit(DamageInfo& hit) {
  if (Contains(hit.DamageTags, DamageTag::Action)) OnHitCallback.Call(&hit);
}

void EntityActorStateInfo::Clear() {
  AttributeHolder = nullptr;
  controlTypeList.clear();
  CurrentControlType = ControlType::Normal;
  _isMove = _isCombating = false;
  entityTargetable = nullptr;
  holderInfo = nullptr;
  for (auto* hits : {&OnHitCallback, &OnCritHitCallback, &OnKillCallback, &OnBeHittedCallback, &OnBeforeKillCallback,
                     &OnBeKilledCallback})
    hits->Clear();
  for (auto* changes : {&OnHpStateChangeCallback, &OnMoveStateChangeCallback, &OnCombatStateChangeCallback})
    changes->Clear();
  OnControlTypeChange.Clear();
}
