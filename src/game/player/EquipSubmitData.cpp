#include "game/player/EquipSubmitData.h"

#include <algorithm>
#include <charconv>

namespace {
constexpr size_t MostItems = 4, MostAffixes = 20;
constexpr int HighestLevel = 999;
}  // namespace

RECORD_DEFINE(EquipSubmitData, equipName, level, breakLevel, fixedAffixData, randomAffixData, fixedAffixValues,
              randomAffixValues, mainAffix)

EquipSubmitData EquipSubmitData::CreateFromEquipData(const BaseEquipData& equipData) {
  EquipSubmitData submit;
  submit.equipName = equipData.GetItemBaseInfo().EquipName.value_or("");
  submit.level = equipData.lv;
  submit.breakLevel = equipData.breakLv;
  for (const AffixEntry& affix : equipData.fixedAffixes) {
    submit.fixedAffixData.push_back(affix.name);
    submit.fixedAffixValues.push_back(affix.values);
  }
  for (const AffixEntry& affix : equipData.randomAffixes) {
    submit.randomAffixData.push_back(affix.name);
    submit.randomAffixValues.push_back(affix.values);
  }
  if (auto* pet = dynamic_cast<const PetData*>(&equipData)) submit.mainAffix = pet->MainAffix;
  return submit;
}
std::vector<EquipSubmitData> EquipSubmitData::CreateFromEquippedItems(const OrderedMap<EquipType, int>& equippedItems,
                                                                      BagData& bagData) {
  std::vector<EquipSubmitData> submits;
  for (const auto& [slot, itemId] : equippedItems)
    if (const BaseEquipData* equip = bagData.GetBaseEquipData(itemId)) submits.push_back(CreateFromEquipData(*equip));
  return submits;
}

std::vector<EquipSubmitData> EquipSubmitData::ReadOthers(const Json& equipData) {
  auto submits = FromJson<std::vector<EquipSubmitData>>(equipData);
  submits.resize(std::min(submits.size(), MostItems));
  for (EquipSubmitData& submit : submits) {
    submit.level = std::clamp(submit.level, 1, HighestLevel);
    submit.breakLevel = std::clamp(submit.breakLevel, 0, HighestLevel / 10);
    submit.fixedAffixData.resize(std::min(submit.fixedAffixData.size(), MostAffixes));
    submit.fixedAffixValues.resize(submit.fixedAffixData.size());
    submit.randomAffixData.resize(std::min(submit.randomAffixData.size(), MostAffixes));
    submit.randomAffixValues.resize(submit.randomAffixData.size());
  }
  return submits;
}

const Config::ItemBaseInfo* EquipSubmitData::GetItemBaseInfo() const {
  int itemId = 0;
  const char* end = equipName.data() + equipName.size();
  auto [stop, error] = std::from_chars(equipName.data(), end, itemId);
  return error == std::errc() && stop == end ? Tables::TbItemBaseInfo.GetOrDefault(itemId) : nullptr;
}
EquipStats EquipSubmitData::Stats() const {
  const Config::ItemBaseInfo* item = GetItemBaseInfo();
  if (!item || !item->ItemBaseType_Ref) return {};
  return EquipStats::Of(item->ItemBaseType_Ref->EquipType, equipName, level, breakLevel);
}
