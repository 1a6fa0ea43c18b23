// profile-8.dat and profile-8.json hold a profile with a value in every field that existed when they were written.
// Never change them: players' saves look like them. Fields that were added since are missing there.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <iterator>
#include <set>
#include <sstream>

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
#include "tests/game/player/SavedJson.h"

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

namespace {
std::string Saved(const char* ending) {
  return File::Read(SourceFolder + "/tests/game/player/profile-8." + std::string(ending));
}

// All fields that the type holds, also in lists and maps.
void ListFields(const Type& type, const std::string& name, std::set<std::string>& names) {
  if (type.element) return ListFields(type.element(), name, names);
  if (type.kind != Type::Record) return void(names.insert(name));
  EachField(type, [&](const Field& field) { ListFields(field.type(), name + "." + field.saved.name, names); });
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
    EXPECT_TRUE(Holds(ToJson(object), saved, key));
  });
  EXPECT_EQ(data.bagData.equipDataList[0].fixedAffixes[0].values, (std::vector<float>{12.5f, 3}));
  EXPECT_EQ(data.stageData.stageStatusDict[101001].State, StageState::Finished);
}

// saved-fields.txt lists the fields of one DataVer. This test writes the list of a higher one.
TEST(ProfileFile, ChangedFieldsComeWithAHigherDataVer) {
  std::set<std::string> fields;
  DataObjects().EachObject([&](auto& object, const char* key) {
    ListFields(TypeOf<std::remove_reference_t<decltype(object)>>(), key, fields);
  });
  const std::string path = SourceFolder + "/tests/game/player/saved-fields.txt";
  std::istringstream file(File::Read(path));
  int version = 0;
  file >> version;
  if (version < GameData::DataVer)
    return File::Write(path, fmt::format("{}\n{}\n", GameData::DataVer, fmt::join(fields, "\n")));
  const std::set<std::string> listed{std::istream_iterator<std::string>(file), {}};
  std::vector<std::string> changed;
  std::ranges::set_symmetric_difference(fields, listed, std::back_inserter(changed));
  EXPECT_THAT(changed, IsEmpty()) << "These saved fields are new or gone. Raise DataVer in "
                                     "src/game/player/SaveFormat.cpp, so that older games ask for an update instead of "
                                     "dropping new ones. Then run this test again, and commit saved-fields.txt, which "
                                     "it writes.";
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
  folder.Write("GameSave.next", Saved("dat"));  // killed before it got its name
  EXPECT_THAT(CheckProfile(folder.path), ElementsAre());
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
