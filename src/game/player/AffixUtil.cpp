#include "game/player/AffixUtil.h"

#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "framework/Localization.h"
#include "game/common/Text.h"
#include "game/config/Item.h"
#include "game/player/CalcAttributeData.h"

namespace {
using Config::AffixBean;
using NumberText = std::function<std::string(const CalcAttributeData&, size_t)>;  // of number i

// The affix that holds the numbers: one whose effect is that of another affix has none of its own.
struct NumberSource {
  const std::string& affixName;
  const AffixBean& bean;
};
NumberSource SourceOf(const std::string& affixName, const AffixBean& bean) {
  if (bean.RelateSkill != "GlobalSkill" || bean.AffixType != AffixType::Effect) return {affixName, bean};
  const Config::AffixBaseInfo* triggered = bean.TriggeredResName_Ref.empty() ? nullptr : bean.TriggeredResName_Ref[0];
  if (!triggered || triggered->AffixData.empty()) return {affixName, bean};
  return {triggered->AffixResName, triggered->AffixData[0]};
}
std::vector<CalcAttributeData> ReadRanges(const AffixBean& bean) {
  if (bean.RelateSkill == "CalcAttribute") return {FromJson<CalcAttributeData>(Json::Parse(bean.CustomData))};
  if (bean.RelateSkill == "CalcAttributes")
    return FromJson<std::vector<CalcAttributeData>>(Json::Parse(bean.CustomData));
  return {};
}
void LogUnreadable(const NumberSource& source, const std::exception& error) {
  Log::Error("计算词条{}解析CustomData出错! {} {}", source.affixName, source.bean.CustomData, error.what());
}

std::string ColoredName(const AffixBean& bean) {
  return "<color=" + Util::Tire::GetAffixNameTireHtmlColor(bean.AffixTire) + ">" +
         Localization::GetString(bean.ShowName.value_or("")) + "</color=>";
}
std::string NameAndIcons(const AffixBean& bean) {
  std::string text = ColoredName(bean);
  for (ElementType element : bean.ElementList) text += "<sprite name=\"" + std::string(EnumName(element)) + "\"/>";
  return text;
}

std::string Fill(const std::string& descKey, const std::vector<std::string>& texts) {
  std::vector<FormatArgument> values;
  for (const std::string& text : texts) values.emplace_back("<color=#08CC24>" + text + "</color>");
  return FormatTextWith(Localization::GetString(descKey), values);
}

void AppendDescWithNumbers(std::string& text, const std::string& affixName, const AffixBean& bean,
                           const NumberText& numberText) {
  NumberSource source = SourceOf(affixName, bean);
  try {
    std::vector<std::string> numbers;
    for (const CalcAttributeData& range : ReadRanges(source.bean)) numbers.push_back(numberText(range, numbers.size()));
    if (numbers.empty()) return AffixUtil::AppendDesc(text, bean);
    text += Fill(bean.DescKey, numbers);
  } catch (const std::exception& error) {
    LogUnreadable(source, error);
    text += Localization::GetString(source.bean.DescKey);
  }
}
std::string Describe(const std::string& affixName, bool showName, const NumberText& numberText) {
  const AffixBean* bean = AffixUtil::GetAffixBean(affixName);
  if (!bean) return Util::Text::WithoutMarkup(affixName);
  std::string text;
  if (showName) AffixUtil::AppendAffixNameAndIcons(text, *bean);
  AppendDescWithNumbers(text, affixName, *bean, numberText);
  return Util::Text::ParseLinkTag(text);
}
}  // namespace

void AffixUtil::AppendAffixNameAndIcons(std::string& text, const AffixBean& bean) {
  text += FormatText(Localization::GetString("{0}:{1}"), NameAndIcons(bean), "");
}
void AffixUtil::AppendDesc(std::string& text, const AffixBean& bean) {
  int places = Util::Text::GetUniquePlaceholderCount(Localization::GetString(bean.DescKey));
  if (places <= static_cast<int>(bean.DescValue.size()))
    text += Fill(bean.DescKey, bean.DescValue);
  else
    Log::Error("计算词条{}解析Desc出错! {} {}", WriteText(bean.TriggeredResName), bean.DescKey,
               WriteText(bean.DescValue));
}

const AffixBean* AffixUtil::GetAffixBean(const std::string& affixName, int level) {
  const Config::AffixBaseInfo* affix = Tables::TbAffixBaseInfo.GetOrDefault(affixName);
  if (affix && level >= 1 && level <= static_cast<int>(affix->AffixData.size())) return &affix->AffixData[level - 1];
  Log::Error("词条{}不存在!", affixName);
  return nullptr;
}

std::vector<float> AffixUtil::CreateAffixValues(const std::string& affixName, int equipRank, Tire equipTire) {
  const AffixBean* bean = GetAffixBean(affixName);
  if (!bean) return {};
  NumberSource source = SourceOf(affixName, *bean);
  std::vector<float> values;
  try {
    for (const CalcAttributeData& range : ReadRanges(source.bean))
      values.push_back(range.CalcRandomValue(equipRank, equipTire));
  } catch (const std::exception& error) {
    LogUnreadable(source, error);
    values.push_back(0);
  }
  return values;
}

std::string AffixUtil::GetAffixDescWithName(const std::string& affixName, const std::vector<float>& values,
                                            bool showName) {
  return Describe(affixName, showName,
                  [&](const CalcAttributeData& range, size_t i) { return range.GetValueStr(values.at(i)); });
}
std::string AffixUtil::GetAffixDescWithNameNotCalc(const std::string& affixName, int equipRank, Tire equipTire,
                                                   bool showName) {
  return Describe(affixName, showName,
                  [&](const CalcAttributeData& range, size_t) { return range.GetMinMaxStr(equipRank, equipTire); });
}

std::string AffixUtil::GetAffixDescWithNameAll(const std::string& affixName, const std::vector<float>& values,
                                               bool showName) {
  return Describe(affixName, showName, [&](const CalcAttributeData& range, size_t i) {
    return range.GetValueStr(values.at(i)) + "(" +
           Util::Text::FormatRange(range.GetValueStr(range.minValue), range.GetValueStr(range.maxValue)) + ")";
  });
}

std::string AffixUtil::GetAffixNameWithElement(const std::string& affixName) {
  const AffixBean* bean = GetAffixBean(affixName);
  return bean ? NameAndIcons(*bean) : Util::Text::WithoutMarkup(affixName);
}
std::string AffixUtil::GetAffixNameOnly(const std::string& affixName) {
  const AffixBean* bean = GetAffixBean(affixName);
  return bean ? ColoredName(*bean) : Util::Text::WithoutMarkup(affixName);
}
