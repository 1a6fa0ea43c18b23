#include "game/player/CalcAttributeData.h"

#include "base/Random.h"
#include "game/common/Text.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"

RECORD_DEFINE(CalcAttributeData, attributeType, algorithm, minValue, maxValue, partCount, showFormat, stack)

std::pair<float, float> CalcAttributeData::GetMinMaxValue(int equipRank, Tire equipTire) const {
  const Config::GameConfig& config = Tables::TbGameConfig.Data();
  float factor =
      config.AffixRankRatio.at(equipRank - 1) + 1 + config.AffixTireRatio.at(static_cast<int>(equipTire) - 1);
  return {minValue * factor, maxValue * factor};
}
float CalcAttributeData::CalcRandomValue(int equipRank, Tire equipTire) const {
  auto [low, high] = GetMinMaxValue(equipRank, equipTire);
  int parts = std::max(1, partCount);  // with 0 the value would be NaN, and the save could not be read
  return low + (high - low) / static_cast<float>(parts) * static_cast<float>(Util::Random.Range(0, parts));
}
// Ends at the largest value that can be rolled, not at maxValue: players would pay for re-rolls in vain.
std::string CalcAttributeData::GetMinMaxStr(int equipRank, Tire equipTire) const {
  auto [low, high] = GetMinMaxValue(equipRank, equipTire);
  const float best = high - (high - low) / static_cast<float>(std::max(1, partCount));
  return Util::Text::FormatRange(GetValueStr(low), GetValueStr(best));
}
std::string CalcAttributeData::GetValueStr(float value) const {
  return Util::Text::FormatNumberString(showFormat, std::fabs(value));
}
