#include "game/common/Text.h"

#include <charconv>
#include <set>
#include <stdexcept>

#include "base/Format.h"
#include "base/Log.h"
#include "framework/Localization.h"
#include "game/config/BattleEnums.h"
#include "game/config/Item.h"
#include "game/config/StageType.h"

namespace {
constexpr Color White = Color::FromRgb(0xFFFFFF);

// A window with a wrong colour is better than none.
Color NoColor(std::string_view of) {
  Log::Error("There is no colour for {}", of);
  return White;
}

// FormatNumber reads the names of the formats.
std::string_view FormatOf(ShowFormat showFormat) {
  std::string_view name = EnumName(showFormat);
  return name.empty() ? throw std::out_of_range("showFormat") : name;
}

// The numbers in the text's places; -1 for one that is too large.
std::vector<int> Placeholders(std::string_view text) {
  std::vector<int> places;
  for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    size_t end = text.find_first_not_of("0123456789", open + 1);
    if (end == text.npos || end == open + 1 || text[end] != '}') continue;
    int number = -1;
    std::from_chars(text.data() + open + 1, text.data() + end, number);
    places.push_back(number);
  }
  return places;
}
}  // namespace

namespace Util {
std::string Text::FormatNumberString(ShowFormat showFormat, float value) {
  return showFormat == ShowFormat::None ? FormatNumber(value, "") : FormatNumber(value, FormatOf(showFormat));
}
std::string Text::FormatNumberString(ShowFormat showFormat, int value) {
  if (showFormat == ShowFormat::None) return "";
  return FormatNumber(value, showFormat == ShowFormat::P ? "0.##%" : FormatOf(showFormat));
}

std::string Text::FormatPercentageWithOptionalDecimals(float value, int maxDecimalPlaces) {
  return FormatNumber(value, "P" + std::to_string(maxDecimalPlaces));
}

std::string Text::FormatRange(const std::string& from, const std::string& to) {
  return FormatText(Localization::GetString("{0}~{1}"), from, to);
}

std::string Text::ParseLinkTag(std::string text) {
  constexpr std::string_view Opening = "<linktag=\"";
  for (size_t at = 0; (at = text.find(Opening, at)) != text.npos;) {
    size_t name = at + Opening.size(), quote = text.find('"', name), end = text.find("/>", quote);
    if (quote == text.npos || end == text.npos) break;
    std::string id = text.substr(name, quote - name);
    std::string link =
        "<link=\"" + id + "\"><style=\"Hyperlink\">" + Localization::GetString("linkName:" + id) + "</style></link>";
    text.replace(at, end + 2 - at, link);
    at += link.size();
  }
  return text;
}

std::string Text::WithoutMarkup(std::string text) {
  for (size_t at = 0; (at = text.find('<', at)) != text.npos;) text.insert(++at, 1, ' ');
  return text;
}

int Text::GetPlaceholderCount(const std::string& text) { return static_cast<int>(Placeholders(text).size()); }
int Text::GetUniquePlaceholderCount(const std::string& text) {
  auto places = Placeholders(text);
  std::set<int> different(places.begin(), places.end());
  different.erase(-1);
  return static_cast<int>(different.size());
}
void Text::CheckTextPlaceholderMatch(const std::string& textKey, const std::vector<std::string>& descValue) {
  const int count = GetUniquePlaceholderCount(textKey);
  if (count != static_cast<int>(descValue.size()))
    Log::Error("文本占位符数量不匹配! TextKey:{}, 占位符数量:{}, 描述值数量:{}", textKey, count, descValue.size());
}

Color Tire::GetTireColor(::Tire tire) {
  switch (tire) {
    case ::Tire::None:
    case ::Tire::All:
      return White;
    case ::Tire::Common:
      return Color::FromRgb(0x636363);
    case ::Tire::Uncommon:
      return Color::FromRgb(0x58A2DD);
    case ::Tire::Rare:
      return Color::FromRgb(0xA760F3);
    case ::Tire::Legendary:
      return Color::FromRgb(0xF18D00);
    case ::Tire::Myth:
      return Color::FromRgb(0xDF5454);
    default:
      return NoColor(EnumName(tire));
  }
}
Color Tire::GetEquipNameTireColor(::Tire) { return White; }
std::string Tire::GetAffixNameTireHtmlColor(::Tire tire) {
  switch (tire) {
    case ::Tire::None:
    case ::Tire::All:
      return "#000000";
    case ::Tire::Common:
      return "#FFFFFF";
    case ::Tire::Uncommon:
      return "#58A2DD";
    case ::Tire::Rare:
      return "#A760F3";
    case ::Tire::Legendary:
      return "#FC9B50";
    case ::Tire::Myth:  // only affixes of pets have this tier and the next
    case ::Tire::Eternity:
      return "#DF5454";
    default:
      NoColor(EnumName(tire));
      return "#FFFFFF";
  }
}

std::string RomanNumeralConverter::ToRoman(int number) {
  constexpr std::pair<int, std::string_view> Letters[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                          {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                          {5, "V"},    {4, "IV"},   {1, "I"}};
  if (number <= 0 || number >= 4000) return std::to_string(number);
  std::string text;
  for (auto& [value, letters] : Letters)
    for (; number >= value; number -= value) text += letters;
  return text;
}

Color ColorUtil::GetColorByStageType(StageType stageType) {
  switch (stageType) {
    case StageType::Normal:
      return Color::FromRgb(0x48A769);
    case StageType::Middle:
      return Color::FromRgb(0xCC3420);
    case StageType::Hard:
      return Color::FromRgb(0x8C4785);
    case StageType::Bonus:
      return Color::FromRgb(0xFF7E01);
    case StageType::None:
    case StageType::Expert:
    case StageType::Endless:
    case StageType::All:
      return White;
    default:
      return NoColor(EnumName(stageType));
  }
}
Color ColorUtil::HexToColor(std::string hexColor, float alpha) {
  if (!hexColor.starts_with('#')) hexColor.insert(0, 1, '#');
  const auto color = hexColor.size() == 7 ? ParseColor(hexColor) : std::nullopt;
  return color ? color->WithAlpha(alpha) : White;
}
}  // namespace Util
