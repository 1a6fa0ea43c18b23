#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/File.h"
#include "game/config/Affix.h"
#include "game/config/AttributeType.h"
#include "game/config/ConfigSystem.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/TableText.h"
#include "game/config/Wave.h"

namespace {
struct TableTextTest : testing::Test {
  std::string folder = std::filesystem::temp_directory_path() / "duskward-table-text";
  TableTextTest() {
    std::filesystem::remove_all(folder);
    File::Write(folder + "/TbGameConfig.table",
                "DefaultGold=16 SideBarReward={99} AddShortcutReward={99} ShareReward={99}\n");
    File::Write(folder + "/TbItemBaseInfo.gift.table", "99 99\n");
    File::Write(folder + "/TbItemBaseTypeInfo.gift.table", "99\n");
  }
  ~TableTextTest() override { ConfigSystem::Release(); }
  std::vector<std::string> Read(const std::string& name, const char* text) {
    File::Write(folder + "/" + name, text);
    return TableText::ReadAll(folder);
  }
};
}  // namespace

TEST(Expression, Sums) {
  Expression e;
  e.names["L"] = 3.0;
  e.names["kind"] = std::string("Bow");
  e.names["data"] = std::string(R"("speed":2, "share":0.5)");
  e.functions["twice"] = {{"x"}, "x * 2"};
  const std::pair<const char*, const char*> cases[] = {{"$(1 + 2 * 3 - 4 / 2)", "5"},
                                                       {"$(2^3^1 * -1)", "-8"},
                                                       {"$(ceil(9 * 1.15^(L-1)))", "12"},
                                                       {"$(round(1.163, 0.05))", "1.15"},
                                                       {"Tower_$(kind)_$L", "Tower_Bow_3"},
                                                       {"$(if(L >= 3, \"late\", pick(9, 1)))", "late"},
                                                       {"$(pick(L, 1, 1.15, 1.3))$(twice(L + 1))", "1.38"},
                                                       {"$(match(L, 1, unknown, 3, \"third\", 0))", "third"},
                                                       {"$(match(kind, \"none\", 1, L + 1))", "4"},
                                                       {"$(date(\"1970-01-02\"))", "57600"},
                                                       {"$(values(data, \"speed, twice(share)\"))", R"("2", "1")"},
                                                       {"no sums", "no sums"}};
  for (auto& [text, value] : cases) EXPECT_EQ(e.Fill(text), value) << text;
  for (const char* wrong : {"$(1 +)", "$(unknown)", "$(twice(1, 2))", "$(pick(9, 1))", "$(match(L, 1, 2))", "$((1)",
                            "$(kind * 2)", "$(1 2)"})
    EXPECT_THROW(e.Fill(wrong), std::invalid_argument) << wrong;
  e.functions["cards"] = {{"skill"}, "pick(skill, 2, 3)"};
  for (int skill : {0, 3}) {
    const std::string call = "$(cards(" + std::to_string(skill) + "))";
    EXPECT_THAT([&] { e.Fill(call); },
                testing::ThrowsMessage<std::invalid_argument>("cards: pick has no choice " + std::to_string(skill)));
  }
}

TEST_F(TableTextTest, RulesMakeRows) {
  File::Write(folder + "/constants.table", "let growth = 1.08\n");
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table",
                   "let price(L) = ceil(9 * 1.15^(L-1))  # nails\n"
                   "with AttributeType=atk\n"
                   "  each L = 1..40\n"
                   "    Id=$L Value=$(growth^(L-1) - 1)\n"
                   "each a id = [hp 7, critRate 8]  # one each\n"
                   "  AttributeType=$a Id=$id\n"),
              testing::IsEmpty());
  EXPECT_EQ(Tables::TbTowerUpgradeInfo.DataList().size(), 42u);
  EXPECT_FLOAT_EQ(Tables::TbTowerUpgradeInfo.Get(AttributeType::atk, 3)->Value, 0.1664f);
  EXPECT_TRUE(Tables::TbTowerUpgradeInfo.Get(AttributeType::critRate, 8));
}

TEST_F(TableTextTest, TablesShareLists) {
  File::Write(folder + "/constants.levels.table", "let Levels = [hp $first `1, 2`,\n  critRate 8 \"\"]\n");
  File::Write(folder + "/constants.first.table", "let first = 7\n");
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table",
                   "each a from more = $Levels\n"
                   "  each k = [0, $more]\n"
                   "    $a $(from + k)\n"),
              testing::IsEmpty());
  EXPECT_EQ(Tables::TbTowerUpgradeInfo.DataList().size(), 4u);
  EXPECT_TRUE(Tables::TbTowerUpgradeInfo.Get(AttributeType::hp, 9));
}

TEST_F(TableTextTest, AMistakeInASharedListNamesItsPlace) {
  const char* table = "each a id = $Levels\n  $a $id\ncritRate 9\n";
  File::Write(folder + "/constants.table", "let first = 7\nlet Levels = [hp $first,\n  critRate 8 atk 9]\n");
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table", table),
              testing::ElementsAre("constants.table:2: the entry 'hp 7' has 2 values, but 'critRate 8 atk' has 4: is a "
                                   "comma or a value missing?"));
  File::Write(folder + "/constants.table", "let Levels = [hp 7, critRat 8]\n");
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table", table),
              testing::ElementsAre(testing::StartsWith(
                  "TbTowerUpgradeInfo.table:2 (with $Levels of constants.table:1): AttributeType: 'critRat'")));
}

TEST_F(TableTextTest, ListsGrowByRules) {
  EXPECT_THAT(Read("TbWaveInfo.table",
                   "let wave(w) = \"{$w, WaveExp=$(w * 10)}\"\n"
                   "Jetty\n"
                   "  Wave+=$(wave(1))\n"
                   "  each w = 2..4\n"
                   "    Wave+=$(wave(w))\n"
                   "Corner Wave=[$(wave(7))]\n"),
              testing::IsEmpty());
  const auto& waves = Tables::TbWaveInfo.Get("Jetty").Wave;
  ASSERT_EQ(waves.size(), 4u);
  EXPECT_EQ(waves[3].WaveExp, 40);
  EXPECT_EQ(Tables::TbWaveInfo.Get("Corner").Wave[0].WaveExp, 70);
}

TEST_F(TableTextTest, TextsBetweenBackticksKeepTheirQuotes) {
  EXPECT_THAT(Read("TbAffixBaseInfo.table",
                   "let r = 0.5\n"
                   "Popcorn AffixData=[{Skill, CustomData=`{\"ratio\":$r, \"area\":{\"radius\":2}}`}]  # bang\n"),
              testing::IsEmpty());
  EXPECT_EQ(Tables::TbAffixBaseInfo.Get("Popcorn").AffixData[0].CustomData, "{\"ratio\":0.5, \"area\":{\"radius\":2}}");
}

TEST_F(TableTextTest, MistakesNameFileLineAndField) {
  Read("TbItemBaseTypeInfo.table", "7 ItemIcon=screw\n");
  EXPECT_THAT(Read("TbItemBaseInfo.table",
                   "with Rank=1\n"
                   "  2 7 Tire=Huge\n"
                   "  4 7 Size=2\n"
                   "  6 7 Tire=\n"),
              testing::UnorderedElementsAre(testing::HasSubstr("TbItemBaseInfo.table:2: Tire: 'Huge'"),
                                            testing::HasSubstr("TbItemBaseInfo.table:3: 'Size' is not a field"),
                                            testing::HasSubstr("TbItemBaseInfo.table:4: Tire has no value")));
  EXPECT_THAT(Read("TbItemBaseInfo.table",
                   "with Rank=1\n"
                   "  1 7\n"
                   "  3 9\n"
                   "  1 7\n"
                   "  5\n"
                   "  6 9\n"),
              testing::UnorderedElementsAre(
                  testing::HasSubstr("TbItemBaseInfo.table:3: ItemBaseType: there is no row 9 (in 2 lines)"),
                  testing::HasSubstr("TbItemBaseInfo.table:5: ItemBaseType is left out"),
                  testing::HasSubstr("TbItemBaseInfo.table:4: two rows have the key 1")));
  EXPECT_THAT(Read("TbItemBaseInfo.table", "each id type = [1 7 2 7, 3 7]\n  $id $type\n"),
              testing::ElementsAre(testing::HasSubstr("TbItemBaseInfo.table:1: '1 7 2 7' has more values than names")));
}

TEST_F(TableTextTest, AMistakeIsNotRepeatedByWhatDependsOnIt) {
  const char* table = "let price = twice(growth)\nlet half = price / 2\nAttributeType=atk Id=1 Value=$half\n";
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table", table),
              testing::ElementsAre("TbTowerUpgradeInfo.table:1: there is no constant or variable 'growth'"));
  File::Write(folder + "/constants.table", "let growth(L) = max(1, L\nlet start = 2\n");
  EXPECT_THAT(Read("TbTowerUpgradeInfo.table", table),
              testing::ElementsAre("constants.table:1: a bracket is not closed"));
}

TEST_F(TableTextTest, ALevelOfTheSeasonMayLeaveATrackWithoutAReward) {
  EXPECT_THAT(Read("TbBattlePassDetail.table", "1 1 {99, 5}\n"), testing::IsEmpty());
}
