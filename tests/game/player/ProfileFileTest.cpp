// profile-8.dat and profile-8.json hold a profile with a value in every field that existed when they were written.
// Never change them: players' saves look like them. Fields that were added since are missing there.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Json.h"
#include "game/config/Affix.h"
#include "game/config/Gacha.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/Pass.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/player/CheckProfile.h"
#include "game/player/DataObjects.h"
#include "game/player/GameData.h"
#include "game/save/SaveFile.h"
#include "tests/Folders.h"
#include "tests/game/TestTables.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {
std::string Saved(const char* ending) {
  return File::Read(SourceFolder + "/tests/game/player/profile-8." + std::string(ending));
}

// Whether everything that was saved is still there; there may be more.
bool Holds(const Json& now, const Json& saved) {
  if (saved.As<Json::Object>())
    return std::ranges::all_of(saved.Members(), [&](const auto& m) {
      return now.Members().Contains(m.first) && Holds(now[m.first], m.second);
    });
  if (saved.As<Json::Array>()) return std::ranges::equal(now.Items(), saved.Items(), Holds);
  return now == saved;
}
}  // namespace

TEST(ProfileFile, OldProfilesStayLoadable) {
  std::string text = SaveFile::Decode(Saved("dat"), "testUser");
  Json document = Json::Parse(text);
  EXPECT_EQ(document, Json::Parse(Saved("json")));
  EXPECT_EQ(SaveFile::Encode(text, "testUser"), Saved("dat"));

  DataObjects data;
  data.EachObject([&](auto& object, const char* key) {
    if (!std::as_const(document).Members().Contains(std::string_view(key))) return;
    const Json& saved = document[std::string_view(key)];
    object = FromJson<std::remove_reference_t<decltype(object)>>(saved);
    EXPECT_TRUE(Holds(ToJson(object), saved)) << key << "\n" << WriteJson(object) << "\n" << saved.Write();
  });
  EXPECT_EQ(data.bagData.equipDataList[0].fixedAffixes[0].values, (std::vector<float>{12.5f, 3}));
  EXPECT_EQ(data.stageData.stageStatusDict[101001].State, StageState::Finished);
}

TEST(ProfileFile, CheckTellsEachFaultInOneLine) {
  TestTables tables;
  for (TableBase* table : TableBase::All()) tables.Set(*table, std::vector<int>{});
  std::vector<Config::ItemBaseInfo> items;
  for (int id : {21600110, 22100110, 24100110, 24100120, 1300000, 1400001, 10000001}) items.push_back({.Id = id});
  tables.Set(Tables::TbItemBaseInfo, items);
  std::vector<Config::AffixBaseInfo> affixes;
  for (const char* name : {"Fire", "CritRate", "NoValues", "PetSpeed"}) affixes.push_back({.AffixResName = name});
  tables.Set(Tables::TbAffixBaseInfo, affixes);
  tables.Set(Tables::TbTalentBaseInfo, std::vector<Config::TalentBaseInfo>{{.Id = 101}, {.Id = 113}});
  tables.Set(Tables::TbGachaPoolBase, std::vector<Config::GachaPoolBase>{{.PoolKey = "basic"}});
  tables.Set(Tables::TbGachaPoolType, std::vector<Config::GachaPoolType>{{.PoolType = "equip"}});
  tables.Set(Tables::TbGachaExchangeBase, std::vector<Config::GachaExchangeBase>{{.PoolKey = "coins"}});
  tables.Set(Tables::TbMonthlyCardTemplate, std::vector<Config::MonthlyCardTemplate>{{.Id = 1}, {.Id = 3}});
  tables.Set(Tables::TbVipFeature, std::vector<Config::VipFeature>{{.Id = "energy_max_1"}});
  tables.Set(Tables::TbStageData,
             std::vector<Config::StageData>{{.Chapter = 1, .Id = 1, .StageType = StageType::Normal}});

  TestFolder folder;
  EXPECT_THAT(CheckProfile(folder.path), ElementsAre(HasSubstr("there is no save")));
  folder.Write("GameSave.dat", Saved("dat"));
  EXPECT_THAT(CheckProfile(folder.path), ElementsAre());
  EXPECT_THAT(CheckProfile(folder.path, "another"), ElementsAre(HasSubstr("damaged or belongs to another")));

  Json document = Json::Parse(Saved("json"));
  document.Erase("skin");
  document["res"]["DataKey"] = "bag";
  document["energy"]["logout_time"] = "soon";
  document["bag"]["EquippedItems"]["Ring"] = 9;
  document["bag"]["nestDataDict"]["2"]["eggId"] = 8;
  document["stage"]["stageStatusDict"]["999001"] = Json::Object{};
  document["talent"]["boughtTalentList"] = Json::Array{777};
  folder.Write("GameSave.dat", SaveFile::Encode(document.Write(), "testUser"));
  EXPECT_THAT(CheckProfile(folder.path),
              ElementsAre("res: its DataKey is 'bag'", HasSubstr("energy: logout_time:"),
                          "bag: 9 is worn as Ring but not owned", "bag: nest 2 holds the egg 8, which is not owned",
                          HasSubstr("talent: 777 is not in"), "stage: there is no stage 999001"));
}
