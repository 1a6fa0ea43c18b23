#pragma once
// The request to grant or withdraw an affix. A withdrawal names the same affix, source kind and source text as the
// grant: receivers match on these.
#include <optional>
#include <string>
#include <vector>

#include "framework/RecyclePool.h"
#include "game/config/BattleEnums.h"

struct AddAffixInfo : Recyclable {
  AffixFrom affixFrom = AffixFrom::None;
  std::string affixFromStr;                       // which card, item, talent or sender
  std::string affixName;                          // in TbAffixBaseInfo
  std::optional<std::vector<float>> customValue;  // rolled values; none when the row's own apply
  int id = 0;                                     // grows with every request

  static Pooled<AddAffixInfo> Create(const std::string& affixName, AffixFrom from, const std::string& fromStr,
                                     std::optional<std::vector<float>> values = {});
  void Clear() override;
};
