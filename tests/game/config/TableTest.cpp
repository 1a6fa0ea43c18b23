#include <gtest/gtest.h>

#include "game/config/Equip.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Item.h"
#include "game/config/Task.h"
#include "tests/game/TestTables.h"

namespace {
std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }
TableByteReader Over(const std::string& bytes) {
  return TableByteReader({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

struct TableTest : testing::Test, TestTables {};
}  // namespace

TEST(TableByteReader, IntegersOfEveryLength) {
  struct {
    std::string bytes;
    int value;
  } ints[] = {{Bytes({0x7F}), 127},
              {Bytes({0x81, 0x2C}), 300},
              {Bytes({0xBF, 0xFF}), 16383},
              {Bytes({0xC0, 0x40, 0x00}), 16384},
              {Bytes({0xEF, 0xFF, 0xFF, 0xFF}), 268435455},
              {Bytes({0xF0, 0xFF, 0xFF, 0xFF, 0xFF}), -1},
              {Bytes({0xFF, 0x00, 0x00, 0x00, 0x05}), 5}};
  for (auto& [bytes, value] : ints) EXPECT_EQ(Over(bytes).ReadInt(), value);
  EXPECT_EQ(Over(Bytes({0xF7, 0, 0, 0, 1})).ReadLong(), 7 * (int64_t{1} << 32) + 1);
  for (int64_t value : {int64_t{0}, int64_t{127}, int64_t{128}, int64_t{1} << 34, int64_t{1} << 41, int64_t{1} << 48,
                        (int64_t{1} << 56) - 1, int64_t{1} << 56, int64_t{-5}}) {
    TableByteWriter writer;
    writer.WriteLong(value);
    EXPECT_EQ(Over(writer.bytes).ReadLong(), value);
  }
  for (int value : {0, 127, 128, 16384, 1 << 21, 1 << 28, -1}) {
    TableByteWriter writer;
    writer.WriteInt(value);
    EXPECT_EQ(Over(writer.bytes).ReadInt(), value);
  }
}

TEST(TableByteReader, ADamagedFileEndsInAnErrorAndTakesNoMemory) {
  for (const std::string& bytes : {Bytes({}), Bytes({0x81}), Bytes({0x05, 'a'}),
                                   Bytes({0xF0, 0x7F, 0xFF, 0xFF, 0xFF, 1}), Bytes({0xF0, 0xFF, 0xFF, 0xFF, 0xFF})}) {
    std::vector<std::string> list;
    EXPECT_THROW(Over(bytes).Read(TypeOf<std::vector<std::string>>(), &list), TableDataError);
  }
}

TEST_F(TableTest, RowsAreFoundByKeyAndKnowTheRowsTheyName) {
  Set(Tables::TbItemBaseTypeInfo, std::vector<Config::ItemBaseTypeInfo>{{.Id = 7, .ItemIcon = "screw"}});
  Set(Tables::TbEquipBaseInfo, std::vector<Config::EquipBaseInfo>{});
  Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{{.Id = 1, .ItemBaseType = 7},
                                                                {.Id = 2, .ItemBaseType = 8, .EquipName = "none"}});
  EXPECT_EQ(Tables::TbItemBaseInfo.Get(1).ItemBaseType_Ref->ItemIcon, "screw");
  EXPECT_EQ(Tables::TbItemBaseInfo.Get(2).ItemBaseType_Ref, nullptr);
  EXPECT_EQ(Tables::TbItemBaseInfo.GetOrDefault(3), nullptr);
  EXPECT_THROW(Tables::TbItemBaseInfo.Get(3), KeyNotFound);
}

TEST_F(TableTest, AnEmptyNameNamesNothing) {
  Set(Tables::TbItemBaseTypeInfo, std::vector<Config::ItemBaseTypeInfo>{});
  Set(Tables::TbEquipBaseInfo, std::vector<Config::EquipBaseInfo>{});
  Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{{.Id = 1, .EquipName = "", .MaxLevel = 30}});
  EXPECT_EQ(Tables::TbItemBaseInfo.Get(1).EquipName, std::nullopt);
  EXPECT_EQ(Tables::TbItemBaseInfo.Get(1).MaxLevel, 30);
}

TEST_F(TableTest, RowsOfTheSameTableMayNameEachOther) {
  Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{});  // the rewards refer to it
  Set(Tables::TbAchievementTask, std::vector<Config::AchievementTask>{{.TaskId = 1}, {.TaskId = 2, .PreTaskId = 1}});
  const auto& rows = Tables::TbAchievementTask.DataList();
  EXPECT_EQ(rows[1].PreTaskId_Ref, &rows[0]);
  EXPECT_EQ(rows[0].PreTaskId_Ref, nullptr);
}

TEST_F(TableTest, AnUnreadableTableFailsAtEveryUse) {
  Set(Tables::TbAchievementTask, std::vector<Config::AchievementTask>{{.TaskId = 1}, {.TaskId = 1}});
  EXPECT_THROW(Tables::TbAchievementTask.DataList(), TableDataError);
  EXPECT_THROW(Tables::TbAchievementTask.DataList(), TableDataError);
  Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{{.Id = 1, .ItemBaseType = 7}});
  Tables::TbItemBaseTypeInfo.Unload();  // TbItemBaseInfo refers to it, and it has no file
  EXPECT_THROW(Tables::TbItemBaseInfo.Get(1), std::runtime_error);
  EXPECT_THROW(Tables::TbItemBaseInfo.Get(1), std::runtime_error);
  Tables::TbDailyTask.Unload();
  EXPECT_THROW(Tables::TbDailyTask.DataList(), std::runtime_error);
  Set(Tables::TbGameConfig, std::vector<Config::GameConfig>(2));
  EXPECT_THROW(Tables::TbGameConfig.Data(), TableDataError);
}

TEST_F(TableTest, ATableCanBeGivenOtherRows) {
  Tables::TbItemBaseTypeInfo.Set({{.Id = 7, .ItemIcon = "screw"}, {.Id = 3}});
  Tables::TbItemBaseInfo.Set({{.Id = 1, .ItemBaseType = 7}});
  EXPECT_EQ(Tables::TbItemBaseInfo.Get(1).ItemBaseType_Ref->ItemIcon, "screw");
  std::vector<int> keys;
  for (const auto& [key, row] : Tables::TbItemBaseTypeInfo.DataMap()) keys.push_back(key);
  EXPECT_EQ(keys, (std::vector{7, 3}));  // in the order of the rows
}

TEST(TableText, RowsAsDebugText) {
  struct Part {
    Vec2 place{1, 0.5f};
    RECORD(Part, place)
  };
  struct Row {
    int Id = 7;
    bool IsOn = true;
    std::string Name = "a b";
    std::vector<int> Prices{1, 2};
    std::optional<int> None;
    std::map<int, int> Counts{{1, 2}};
    Part Inner;
    RECORD(Row, Id, IsOn, Name, Prices, None, Counts, Inner)
  };
  EXPECT_EQ(ToString(Row()),
            "{ Id:7,IsOn:True,Name:a b,Prices:[1,2],None:,Counts:{1:2,},Inner:{ place:{ x:1,y:0.5,},},}");
}
