#include "game/battle/entity/AddAffixInfo.h"

Pooled<AddAffixInfo> AddAffixInfo::Create(const std::string& affixName, AffixFrom from, const std::string& fromStr,
                                          std::optional<std::vector<float>> values) {
  static int generateAffixId = 0;
  auto info = RecyclePool::Take<AddAffixInfo>();
  info->affixName = affixName;
  info->affixFrom = from;
  info->affixFromStr = fromStr;
  if (values && !values->empty()) info->customValue = std::move(values);
  info->id = ++generateAffixId;
  return info;
}

void AddAffixInfo::Clear() {
  affixFrom = AffixFrom::None;
  affixFromStr.clear();
  affixName.clear();
  customValue.reset();
  id = 0;
}
