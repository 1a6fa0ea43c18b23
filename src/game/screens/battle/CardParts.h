#pragma once
// Shared parts of building and hero cards: their level, their elements, and the text of an affix at a level.
#include <string>

#include "framework/Widget.h"
#include "game/config/Affix.h"
#include "game/config/Card.h"

enum class ElementType;
enum class Tire;

// "Lv.2", with an arrow when the card has been taken before.
class UIWidgetCardLevel : public Widget {
 public:
  void SetLevelShow(bool isShown, int level);

 private:
  Bound<Label> m_tmpLevel{this, "m_tmpLevel"};
  Bound<Node> m_goLevelUp{this, "m_goLevelUp"};
};

// Up to three elements, which count for contracts.
class UIWidgetCardTag : public Widget {
 public:
  void ShowElementTag(const std::vector<ElementType>& elements);

 private:
  Bound<Node> m_goTagLayer{this, "m_goTagLayer"};
  Bound<Image> m_imgTag1{this, "m_goTagLayer/m_imgTag1"};
  Bound<Image> m_imgTag2{this, "m_goTagLayer/m_imgTag2"};
  Bound<Image> m_imgTag3{this, "m_goTagLayer/m_imgTag3"};
};

// The tier of a card, for windows that tell cards apart by it.
class UIWidgetCardTire : public Widget {
 public:
  void ShowTire(Tire tire);  // nothing changes for tiers that cards do not have

 private:
  Bound<Node> m_goCommon{this, "m_goCommon"};
  Bound<Node> m_goUncommon{this, "m_goUncommon"};
  Bound<Node> m_goRare{this, "m_goRare"};
  Bound<Node> m_goLegendary{this, "m_goLegendary"};
};

// The affix of a non-building card; null when its rows are missing.
const Config::AffixBaseInfo* AffixOf(const Config::CardDataBase& card);
// The elements that taking the card adds for contracts. Levels of a skill list totals, so those of the level before are
// left out.
std::vector<ElementType> NewElements(const Config::CardDataBase& card, size_t timesTaken);

// With its numbers in that colour, such as "08CC24".
std::string AffixText(const Config::AffixBean& bean, std::string_view color);
// With the numbers of the level before beside those that change.
std::string AffixTextFrom(const Config::AffixBean* before, const Config::AffixBean& bean);

// The level that a card reaches when it is taken next; null after the last one.
inline const Config::AffixBean* AffixLevel(const Config::AffixBaseInfo* affix, size_t timesTaken) {
  return affix && timesTaken < affix->AffixData.size() ? &affix->AffixData[timesTaken] : nullptr;
}
