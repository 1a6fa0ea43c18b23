#include "game/battle/skills/SkillController.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Contains.h"
#include "game/battle/skills/Skill.h"
#include "game/battle/skills/UpgradeSkill.h"
#include "game/config/Card.h"

static const bool isSet = CreateSkillController.Set(&SkillController::Create);

static EntityLoader& Skills() { return GroupLoader<SkillController::SkillEntityGroupName>::Entities(); }

void SkillController::PreCreateSkillGroup() { Skills(); }
void SkillController::ClearSkillGroup() { Skills().HideAllEntity(); }

Pooled<ISkillController> SkillController::Create(EntityAffixHolderInfo& holder) {
  PreCreateSkillGroup();
  auto controller = RecyclePool::Take<SkillController>();
  controller->affixHolder = &holder;
  return controller;
}

void SkillController::Clear() {
  for (const Held& held : std::exchange(skillDict, {})) Skills().HideEntity(held.entityId);
  cardDict.clear();
  accepted.clear();
  affixHolder = nullptr;
  targetable = nullptr;
}

// ---- Skills as entities

SkillController::Held* SkillController::Find(std::string_view key) {
  auto found = std::ranges::find(skillDict, key, &Held::key);
  return found == skillDict.end() ? nullptr : &*found;
}

void SkillController::Show(const char* grant, const std::string& key, const std::string& assetName,
                           const std::string& affix, const std::vector<float>& customValues) {
  Request(skillDict.emplace_back(Held{key, assetName, {affix}, customValues, grant}));
}

void SkillController::Request(Held& held) {
  if (held.assetName.empty()) return Log::Error("The affix {} has no RelateSkill", held.affixes.front());
  held.entityId = Skills().ShowEntity<::Skill>(
      held.assetName, SkillEntityGroupName,
      [this, life = Ref<SkillController>(this)](EntityLogic& entity) {
        if (life) return Arrived(entity.Id(), entity);
        Skills().HideEntity(&entity);
      },
      SkillEntityInfo::Create(*this));
}

void SkillController::Arrived(int entityId, EntityLogic& entity) {
  auto held = std::ranges::find(skillDict, entityId, &Held::entityId);
  if (held == skillDict.end()) return Skills().HideEntity(&entity);
  auto& skill = static_cast<::Skill&>(entity);
  held->skill = &skill;
  skill.SetCustomValueList(held->customValues);
  const std::string what = fmt::format("{} skill callback error: {}", held->grant, entity.AssetName());
  const std::vector<std::string> affixes = held->affixes;  // a skill may bring others, which moves the list
  for (const std::string& affix : affixes) Guarded(what, [&] { skill.AddAffixKey(affix); });
}

void SkillController::Raise(Held& held, const std::string& affix) {
  held.affixes.push_back(affix);
  if (held.skill)
    held.skill->AddAffixKey(affix);
  else if (!Skills().IsComing(held.entityId))
    Request(held);  // its entity had failed
}

void SkillController::Lower(const std::string& key, const std::string& affix) {
  Held* held = Find(key);
  if (!held) return;
  const auto one = std::ranges::find(held->affixes, affix);
  if (one != held->affixes.end()) held->affixes.erase(one);
  if (held->affixes.empty()) return Hide(key);
  if (held->skill) held->skill->RemoveAffixKey(affix);
}

void SkillController::Hide(const std::string& key) {
  std::vector<int> ids;
  for (const Held& held : skillDict)
    if (held.key == key) ids.push_back(held.entityId);
  std::erase_if(skillDict, [&](const Held& held) { return held.key == key; });
  for (const int id : ids) Skills().HideEntity(id);
}

std::vector<Skill*> SkillController::GetAutoSkills() {
  std::vector<::Skill*> skills;
  for (const Held& held : skillDict)
    if (dynamic_cast<IAutoSkill*>(held.skill.Get())) skills.push_back(held.skill.Get());
  return skills;
}

int SkillController::CreateSkillEntity(const std::string& skillName, SkillController& controller, Vec3 position,
                                       Vec3 rotation, Vec3 scale) {
  return Skills().ShowEntity<::Skill>(skillName, SkillEntityGroupName, nullptr,
                                      SkillEntityInfo::Create(controller, position, rotation, scale));
}
int SkillController::CreateSkillEntity(const std::string& skillName, EntityLogic& attachTarget,
                                       SkillController& controller, Vec3 position, Vec3 rotation, Vec3 scale) {
  auto attach = [target = Ref(&attachTarget)](EntityLogic& skill) {
    if (!target) return Skills().HideEntity(&skill);
    EntityModule::AttachEntity(skill, *target);
  };
  return Skills().ShowEntity<::Skill>(skillName, SkillEntityGroupName, attach,
                                      SkillEntityInfo::Create(controller, position, rotation, scale));
}

// ---- Cards

void SkillController::AddSkill(int cardId) {
  const Config::CardDataDetail_Skill* card = Tables::TbCardDataDetailSkill.GetOrDefault(cardId);
  if (!card || !card->SkillName) return Log::Error("AddSkill: SkillDetail not found for cardId: {}", cardId);
  // A second skill when there is one already, as from a pet: each keeps to its own numbers. Later cards improve the
  // first.
  if (card->IsBaseCard) return Show("AddSkill", *card->SkillName, *card->SkillName, card->RelateEffect);
  if (Held* held = Find(*card->SkillName)) return Guarded("AddSkill error", [&] { Raise(*held, card->RelateEffect); });
  Log::Error("AddSkill error: card {} upgrades the skill {}, which the hero does not have", cardId, *card->SkillName);
}

void SkillController::RemoveSkill(int cardId) {
  if (const auto& name = Tables::TbCardDataDetailSkill.Get(cardId).SkillName) Hide(*name);
}

// Each copy of the card is a source of its own, and the last one given goes first.
static Pooled<AddAffixInfo> OfGlobalCard(int cardId, int copy) {
  return AddAffixInfo::Create(Tables::TbCardDataDetailSkill.Get(cardId).RelateEffect, AffixFrom::Global,
                              fmt::format("{}_{}", cardId, copy));
}
void SkillController::AddGlobalSkill(int cardId) { AddAffixOnly(OfGlobalCard(cardId, cardDict[cardId]++)); }
void SkillController::RemoveGlobalSkill(int cardId) {
  if (cardDict.Get(cardId) > 0) RemoveAffixOnly(OfGlobalCard(cardId, --cardDict[cardId]));
}

void SkillController::AddRelic(int cardId) {
  const Config::CardDataDetail_Relic* card = Tables::TbCardDataDetailRelic.GetOrDefault(cardId);
  if (!card) return Log::Error("AddRelic: SkillDetail not found for cardId: {}", cardId);
  const Config::AffixBaseInfo* affix = Tables::TbAffixBaseInfo.GetOrDefault(card->AffixResName);
  if (!affix || affix->AffixData.empty()) return Log::Error("AddRelic: Affix not found: {}", card->AffixResName);
  if (Held* held = Find(card->AffixResName))
    return Guarded("AddRelic error", [&] { Raise(*held, card->AffixResName); });
  Show("AddRelic", card->AffixResName, affix->AffixData.front().RelateSkill, card->AffixResName);
}
void SkillController::RemoveRelic(int cardId) {
  const std::string& affix = Tables::TbCardDataDetailRelic.Get(cardId).AffixResName;
  Lower(affix, affix);
}

// ---- Single affixes

SkillController::Route SkillController::RouteOf(const AddAffixInfo& request, const Config::AffixBean& first) {
  const AffixFrom from = request.affixFrom;
  if (from != AffixFrom::Weapon && from != AffixFrom::Talent && from != AffixFrom::Global) return Route::Raised;
  if (first.RelateSkill == Const_WeaponAction) return Route::WeaponAction;
  return first.AffixType == AffixType::Skill ? Route::Shared : Route::OfSource;
}
std::string SkillController::KeyOf(const AddAffixInfo& request, const Config::AffixBean& first) {
  const Route route = RouteOf(request, first);
  if (route == Route::Shared) return first.RelateSkill;
  return route == Route::OfSource ? request.affixName + request.affixFromStr : request.affixName;
}

void SkillController::AddAffixOnly(Pooled<AddAffixInfo> request) {
  Guarded("AddAffixOnly error", [&] { Grant(*request); });
}

void SkillController::Grant(const AddAffixInfo& request) {
  const std::string& name = request.affixName;
  const Config::AffixBaseInfo* affix = Tables::TbAffixBaseInfo.GetOrDefault(name);
  if (!affix || affix->AffixData.empty()) return Log::Error("AddAffixOnly: Affix not found: {}", name);
  const bool isOnly = Contains(affix->ShowType, AffixShowType::OnlyAffix);
  const bool isSecond = isOnly && Contains(accepted, name, &Accepted::name);
  accepted.push_back({name, request.affixFromStr});  // a second one too: the first may be removed before it
  if (isSecond) return;

  const Config::AffixBean& first = affix->AffixData.front();
  const Route route = RouteOf(request, first);
  const std::string key = KeyOf(request, first);
  if (route == Route::WeaponAction) {
    if (affixHolder && affixHolder->stateInfo) affixHolder->stateInfo->AddWeaponAction(name);
  } else if (Held* held = route == Route::OfSource ? nullptr : Find(key)) {
    Raise(*held, name);
  } else {
    const char* grant = route == Route::Shared     ? "AddAffixOnly"
                        : route == Route::OfSource ? "AddAffixOnly custom"
                                                   : "AddAffixOnly normal";
    Show(grant, key, first.RelateSkill, name, request.customValue.value_or(std::vector<float>()));
  }
}

void SkillController::RemoveAffixOnly(Pooled<AddAffixInfo> request) {
  Guarded("RemoveAffixOnly", [&] { Withdraw(*request); });
}

void SkillController::Withdraw(const AddAffixInfo& request) {
  auto listed = std::ranges::find(accepted, Accepted{request.affixName, request.affixFromStr});
  if (listed == accepted.end()) return;
  accepted.erase(listed);
  const Config::AffixBean& first = Tables::TbAffixBaseInfo.Get(request.affixName).AffixData.front();
  const std::string key = KeyOf(request, first);
  if (RouteOf(request, first) == Route::Raised) return Lower(key, request.affixName);
  Hide(key);  // a shared skill goes with the first of its affixes
}

bool SkillController::HasBannedAffix() {
  return std::ranges::any_of(accepted, [](const Accepted& affix) {
    const auto& types = Tables::TbAffixBaseInfo.Get(affix.name).ShowType;
    return Contains(types, AffixShowType::Ban);
  });
}
