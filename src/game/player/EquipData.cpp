#include "game/player/EquipData.h"

#include <algorithm>

#include "base/Contains.h"
#include "base/Json.h"
#include "game/config/Card.h"
#include "game/config/EquipActor.h"
#include "game/config/ResType.h"
#include "game/config/Weapon.h"
#include "game/player/AffixUtil.h"
#include "game/player/ResData.h"

// ---- Stats

namespace {
struct BaseStats {
  int main = 0;
  float second = 0;
};
BaseStats BaseStatsOf(EquipType type, const std::string& equipName) {
  if (type == EquipType::Weapon)
    if (const auto* weapon = Tables::TbWeaponBaseInfo.GetOrDefault(equipName)) return {weapon->Atk};
  if (type == EquipType::Necklace)
    if (const auto* necklace = Tables::TbNecklaceBaseInfo.GetOrDefault(equipName))
      return {necklace->Hp, necklace->CritRate};
  if (type == EquipType::Ring)
    if (const auto* ring = Tables::TbRingBaseInfo.GetOrDefault(equipName)) return {ring->Hp, ring->CritDmgRatio};
  return {};
}
}  // namespace

EquipStats EquipStats::Of(EquipType type, const std::string& equipName, int lv, int breakLv) {
  const Config::EquipLevelUpConfig* row = Tables::TbEquipLevelUpConfig.GetOrDefault(type);
  if (!row) return {};
  BaseStats base = BaseStatsOf(type, equipName);
  float levels = static_cast<float>(lv) - 1, breaks = static_cast<float>(breakLv);
  return {CeilToInt((row->AttrLevelParam * levels + 1) * static_cast<float>(base.main) *
                    (row->AttrbreakParam * breaks + 1)),
          base.second * (row->AttrLevelParam2 * levels + 1) * (row->AttrbreakParam2 * breaks + 1)};
}
EquipStats BaseEquipData::Stats() const {
  return EquipStats::Of(GetItemBaseTypeInfo().EquipType, GetItemBaseInfo().EquipName.value_or(""), lv, breakLv);
}

// ---- Making one

std::unique_ptr<EquipData> EquipData::CreateEquipData(int id, const std::string& equipName, ItemSource source) {
  if (const Config::ItemBaseInfo* row = FindRow(equipName)) return CreateEquipData(id, *row, source);
  Log::Error("CreateEquipData error, equipName:{} not found in table ItemBaseInfo.", equipName);
  return nullptr;
}
std::unique_ptr<EquipData> EquipData::CreateEquipData(int id, int refItemId, ItemSource source) {
  const Config::ItemBaseInfo* row = Tables::TbItemBaseInfo.GetOrDefault(refItemId);
  return row ? CreateEquipData(id, *row, source) : nullptr;
}
std::unique_ptr<EquipData> EquipData::CreateEquipData(int id, const Config::ItemBaseInfo& row, ItemSource source) {
  auto equip = std::make_unique<EquipData>();
  equip->Begin(id, row, source);
  equip->GenerateAffixes();
  return equip;
}
void BaseEquipData::Begin(int id, const Config::ItemBaseInfo& row, ItemSource from) {
  itemId = id;
  refItemId = row.Id;
  count = 1;
  source = from;
  isNew = from != ItemSource::Tutorial;
}
const Config::ItemBaseInfo* BaseEquipData::FindRow(const std::string& equipName) {
  for (const Config::ItemBaseInfo& row : Tables::TbItemBaseInfo.DataList())
    if (row.EquipName == equipName) return &row;
  return nullptr;
}
const Config::EquipBaseInfo& BaseEquipData::GetEquipBaseInfo() const {
  return Tables::TbEquipBaseInfo.Get(GetItemBaseInfo().EquipName.value_or(""));
}

// ---- Suits

const Config::SuitBaseInfo* BaseEquipData::GetSuitBaseInfoOrNull() const {
  return IsSuit() ? Tables::TbSuitBaseInfo.GetOrDefault(GetSuitId()) : nullptr;
}
std::vector<std::string> BaseEquipData::GetActivatedSuitAffixes(int suitId, int pieceCount) {
  const Config::SuitBaseInfo* suit = suitId > 0 ? Tables::TbSuitBaseInfo.GetOrDefault(suitId) : nullptr;
  if (!suit || pieceCount <= 0) return {};
  std::vector<std::string> active;
  for (const Config::SuitBean& effect : suit->SuitData) {
    bool isNamed = !effect.AffixName.empty() && !Contains(active, effect.AffixName);
    if (isNamed && effect.Condition <= pieceCount) active.push_back(effect.AffixName);
  }
  return active;
}

// ---- Affixes

std::vector<std::string> BaseEquipData::GetEquipAffix() const {
  std::vector<std::string> names;
  for (const auto* affixes : {&fixedAffixes, &randomAffixes})
    for (const AffixEntry& affix : *affixes) names.push_back(affix.name);
  return names;
}
bool BaseEquipData::IsFixedAffix(const std::string& affixName) const {
  return Contains(fixedAffixes, affixName, &AffixEntry::name);
}
std::vector<float> BaseEquipData::GetCustomValues(const std::string& affixName) const {
  for (const auto* affixes : {&randomAffixes, &fixedAffixes}) {
    auto found = std::ranges::find(*affixes, affixName, &AffixEntry::name);
    if (found != affixes->end()) return found->values;
  }
  return {};
}

float EquipData::GetCustomValue(const std::string& affixName) const {
  const std::vector<float> values = GetCustomValues(affixName);
  return values.empty() ? 0 : values.front();
}

std::vector<ElementType> BaseEquipData::GetEquipElementType() const {
  std::vector<ElementType> elements;
  for (const std::string& name : GetEquipAffix())
    if (const Config::AffixBean* affix = AffixUtil::GetAffixBean(name))
      std::ranges::copy(ElementsOf(*affix), std::back_inserter(elements));
  return elements;
}
std::vector<ElementType> EquipData::ElementsOf(const Config::AffixBean& affix) const {
  std::vector<ElementType> elements = affix.ElementList;
  if (affix.RelateSkill == "RelicCard")
    std::ranges::copy(GetRelateSkillElement(Json::Parse(affix.CustomData).Get("cardId", 0)),
                      std::back_inserter(elements));
  return elements;
}
std::vector<ElementType> EquipData::GetRelateSkillElement(int cardId) {
  if (Tables::TbCardDataBase.Get(cardId).CardType != CardType::GlobalSkill) return {};
  const auto* bean = AffixUtil::GetAffixBean(Tables::TbCardDataDetailSkill.Get(cardId).RelateEffect);
  return bean ? bean->ElementList : std::vector<ElementType>();
}

// ---- Salvage

void BaseEquipData::AddUnlessRefunded(ResAmounts& yield, ResType type, int amount) {
  if (!yield.Contains(type)) yield[type] = amount;
}
void BaseEquipData::AddRewards(ResAmounts& yield, const std::vector<Config::RewardBean>& rewards) {
  for (const Config::RewardBean& reward : rewards) yield[ResData::GetResType(reward.ItemId)] += reward.Count;
}
ResAmounts EquipData::GetTotalRecycleRes() const {
  const Config::EquipBaseInfo& row = GetEquipBaseInfo();
  ResAmounts yield = GetTotalConsumedResources();
  if (IsPaidItem()) AddUnlessRefunded(yield, ResType::Mithril, row.SuperRecyleRes);
  AddRewards(yield, row.RecycleResList);
  AddUnlessRefunded(yield, ResType::Screw, row.RecycleRes);
  return yield;
}
