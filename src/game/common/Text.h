#pragma once
// Numbers, ranks and colours as windows show them.
#include <string>
#include <vector>

#include "base/Math.h"

enum class ShowFormat;
enum class StageType;
enum class Tire;

namespace Util::Text {
// As the design data asks for: P1 25.6 %, F2 3.14, D 3. Throws std::out_of_range for a value that is no ShowFormat.
std::string FormatNumberString(ShowFormat showFormat, float value);
std::string FormatNumberString(ShowFormat showFormat, int value);
std::string FormatPercentageWithOptionalDecimals(float value, int maxDecimalPlaces);  // 25.60 % with two
std::string FormatRange(const std::string& from, const std::string& to);              // 10~20

// Writes <linktag="NAME"/> out as a link that bears the localised name of NAME and can be tapped.
std::string ParseLinkTag(std::string text);

// For text from a server, an error or another player: puts a blank after each "<", so that nothing in it is a tag.
std::string WithoutMarkup(std::string text);

// Places such as {0}: all of them, and different ones.
int GetPlaceholderCount(const std::string& text);
int GetUniquePlaceholderCount(const std::string& text);
// Logs an error when the text has not as many different places as there are values.
void CheckTextPlaceholderMatch(const std::string& textKey, const std::vector<std::string>& descValue);
}  // namespace Util::Text

namespace Util::Tire {
Color GetTireColor(::Tire tire);
Color GetEquipNameTireColor(::Tire tire);
std::string GetAffixNameTireHtmlColor(::Tire tire);  // for <color=...>
}  // namespace Util::Tire

namespace Util::RomanNumeralConverter {
std::string ToRoman(int number);  // plain digits outside of 1 to 3999
}

namespace Util::ColorUtil {
Color GetColorByStageType(StageType stageType);
Color HexToColor(std::string hexColor, float alpha = 1);  // of "#FF0000"; opaque white for anything else
}  // namespace Util::ColorUtil
