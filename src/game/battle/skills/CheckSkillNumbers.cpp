#include "game/battle/skills/CheckSkillNumbers.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/Content.h"
#include "engine/Node.h"
#include "game/battle/skills/EffectSkill.h"
#include "game/config/Affix.h"

std::vector<std::string> CheckSkillNumbers() {
  std::vector<std::string> mistakes;
  for (const Config::AffixBaseInfo& affix : Tables::TbAffixBaseInfo.DataList())
    for (const Config::AffixBean& level : affix.AffixData) {
      if (level.CustomData.empty() || !Content::Has(level.RelateSkill)) continue;
      const Node* tree = Content::Find(level.RelateSkill);
      const auto* skill = tree ? tree->Get<EffectSkillBase>() : nullptr;
      try {
        const Json data = Json::Parse(level.CustomData);
        if (skill) skill->CheckCustomData(data);
      } catch (const std::invalid_argument& e) {
        mistakes.push_back(
            fmt::format("affix {}: CustomData of {}: {}", affix.AffixResName, level.RelateSkill, e.what()));
        break;  // the other levels mostly have the same one
      }
    }
  return mistakes;
}
