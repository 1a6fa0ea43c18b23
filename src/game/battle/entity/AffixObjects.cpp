#include "game/battle/entity/AffixObjects.h"

#include <stdexcept>

#include "engine/Node.h"

REGISTER(Component, AttributeAffix);
REGISTER(Component, HpRecoverAffix);
REGISTER(Component, BuffObj);

void AttributeAffix::TriggerAffix(Referable& target, int stackCount) const {
  if (const auto* state = dynamic_cast<EntityActorStateInfo*>(&target))
    state->AttributeHolder->AddAttribute(attType, alType, value * static_cast<float>(stackCount), GetNode().name);
}

void BuffObj::Init(const Config::AffixBaseInfo& affix) {
  const Config::AffixBean& first = affix.AffixData.at(0);
  if (first.AffixType > AffixType::Effect) throw std::out_of_range("AffixType of " + affix.AffixResName);
  affixInfo = &affix;
  currentAffixData = &first;
}

Pooled<TempAffixInfo> TempAffixInfo::Create(int affixId, Pooled<::AddAffixInfo> request,
                                            EntityActorStateInfo& stateInfo) {
  auto info = RecyclePool::Take<TempAffixInfo>();
  info->affixId = affixId;
  info->affixName = request->affixName;
  info->affix = AffixData{info->affixName}.AffixRes();
  info->AddAffixInfo = std::move(request);
  info->stateInfo = &stateInfo;
  return info;
}
void TempAffixInfo::TriggerAffix(DamageInfo& hit) const {
  if (affix) affix->TriggerAffix(*AddAffixInfo, hit);
}
void TempAffixInfo::Clear() {
  AddAffixInfo = nullptr;
  affix = nullptr;
  affixId = 0;
  affixName.clear();
  leftTime = 0;
  stateInfo = nullptr;
}
