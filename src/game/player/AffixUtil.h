#pragma once
// Affixes as owned items carry them: rolls their numbers, and writes their names and descriptions as rich text. Only
// the first level of an affix counts here.
#include "game/config/Affix.h"

enum class Tire;

namespace AffixUtil {
const Config::AffixBean* GetAffixBean(const std::string& affixName, int level = 1);  // null, and logged, when missing

// Empty for an affix without numbers. Unreadable data is logged and gives a 0.
std::vector<float> CreateAffixValues(const std::string& affixName, int equipRank, Tire equipTire);

// "Fire: burns for 12.5 a second": with the rolled numbers; or, before there is an item, with the range of each; or
// with both, where the range is that of the affix itself, without the item's rank and tier.
std::string GetAffixDescWithName(const std::string& affixName, const std::vector<float>& values, bool showName);
std::string GetAffixDescWithNameNotCalc(const std::string& affixName, int equipRank, Tire equipTire, bool showName);
std::string GetAffixDescWithNameAll(const std::string& affixName, const std::vector<float>& values, bool showName);

// The parts of such a text: the name with the signs of its elements and a colon; a description with its fixed numbers.
void AppendAffixNameAndIcons(std::string& text, const Config::AffixBean& bean);
void AppendDesc(std::string& text, const Config::AffixBean& bean);

std::string GetAffixNameWithElement(const std::string& affixName);  // followed by the signs of its elements
std::string GetAffixNameOnly(const std::string& affixName);
}  // namespace AffixUtil
