#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/Content.h"
#include "game/common/Text.h"
#include "game/config/BattleEnums.h"
#include "game/config/Item.h"
#include "game/config/StageType.h"
#include "tests/TestFolder.h"

using namespace Util;

TEST(GameText, NumbersLookAsTheDesignDataAsks) {
  struct {
    ShowFormat format;
    float value;
    const char* text;
  } floats[] = {
      {ShowFormat::None, 0.5f, "0.5"},    {ShowFormat::P, 0.5f, "50.00 %"},  {ShowFormat::P0, 0.256f, "26 %"},
      {ShowFormat::P1, 0.256f, "25.6 %"}, {ShowFormat::D, 2.5f, "2"},        {ShowFormat::D, 3.5f, "4"},
      {ShowFormat::D, -2.5f, "-2"},       {ShowFormat::F1, 3.14159f, "3.1"}, {ShowFormat::F2, 1234.5f, "1234.50"}};
  for (auto& c : floats) EXPECT_EQ(Text::FormatNumberString(c.format, c.value), c.text);
  struct {
    ShowFormat format;
    int value;
    const char* text;
  } ints[] = {{ShowFormat::None, 5, ""},
              {ShowFormat::P, 1, "100%"},
              {ShowFormat::P0, 1, "100 %"},
              {ShowFormat::P3, 1, "100.000 %"},
              {ShowFormat::D, 123456789, "123456789"},
              {ShowFormat::F2, 5, "5.00"}};
  for (auto& c : ints) EXPECT_EQ(Text::FormatNumberString(c.format, c.value), c.text);
  EXPECT_THROW(Text::FormatNumberString(static_cast<ShowFormat>(77), 1), std::out_of_range);
}

TEST(GameText, LinkTagsBecomeLinksWithLocalisedNames) {
  TestFolder content;
  content.Write(
      "texts/a.txt",
      "linkName:burn\n  zh <linktag=\"burn\"/>\n  en Burn\n  ja -\nlinkName:wet\n  zh 湿\n  en Wet\n  ja -\n");
  Content::Open(content.path);
  auto link = [](std::string id, std::string name) {
    return "<link=\"" + id + "\"><style=\"Hyperlink\">" + name + "</style></link>";
  };
  EXPECT_EQ(Text::ParseLinkTag("a<linktag=\"wet\"/><linktag=\"burn\" x/>b"),
            "a" + link("wet", "湿") + link("burn", "<linktag=\"burn\"/>") + "b");  // a name is not read again
  for (const char* broken : {"<linktag=\"wet", "<linktag=\"wet\">"})
    EXPECT_EQ(Text::ParseLinkTag("<linktag=\"wet\"/>" + std::string(broken)), link("wet", "湿") + broken);
}

TEST(GameText, PlaceholdersAreCounted) {
  const std::string text = "{0} {1} {0} {} {x} {99999999999} {2";
  EXPECT_EQ(Text::GetPlaceholderCount(text), 4);
  EXPECT_EQ(Text::GetUniquePlaceholderCount(text), 2);
  std::string heard;
  Log::Listener listener([&](LogLevel, std::string_view message) { heard += message; });
  Text::CheckTextPlaceholderMatch("{0}{1}", {"a", "b"});
  EXPECT_EQ(heard, "");
  Text::CheckTextPlaceholderMatch("{0}", {"a", "b"});
  EXPECT_EQ(heard, "文本占位符数量不匹配! TextKey:{0}, 占位符数量:1, 描述值数量:2");
}

TEST(GameText, RomanNumbers) {
  for (auto& [number, text] : {std::pair{1994, "MCMXCIV"}, {3999, "MMMCMXCIX"}, {4, "IV"}, {0, "0"}, {4000, "4000"}})
    EXPECT_EQ(RomanNumeralConverter::ToRoman(number), text);
}

TEST(GameText, Colours) {
  const Color white{1, 1, 1, 1};
  EXPECT_EQ(ColorUtil::HexToColor("#FF0000", 0.5f), (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(ColorUtil::HexToColor("00FF00"), (Color{0, 1, 0, 1}));
  for (const char* none : {"", "F00", "#GG0000", "FF000080"}) EXPECT_EQ(ColorUtil::HexToColor(none, 0.5f), white);
  EXPECT_EQ(Util::Tire::GetTireColor(::Tire::Uncommon), ColorUtil::HexToColor("58A2DD"));
  int errors = Log::ErrorCount();
  for (::Tire tire : {::Tire::Rare, ::Tire::Myth, ::Tire::Eternity})  // only affixes of pets have the last two
    EXPECT_NE(Util::Tire::GetAffixNameTireHtmlColor(tire), "#FFFFFF");
  EXPECT_EQ(Log::ErrorCount(), errors);
  // Values that the design data should not use here show as white instead of breaking a window.
  EXPECT_EQ(ColorUtil::GetColorByStageType(StageType::Tower), white);
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
}
