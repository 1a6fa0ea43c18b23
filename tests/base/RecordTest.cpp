#include <gtest/gtest.h>

#include <stdexcept>

#include "base/Record.h"

namespace {
ENUM(Kind, None, Weapon = 3, Ring, Pet = 1 << 4, Egg)
struct Affix {
  std::string key;
  float value = 0;
  RECORD(Affix, key, value)
};
struct Item : Affix {
  int64_t id = 0;
  uint8_t level = 1;
  Kind kind = Kind::None;
  std::vector<Affix> affixes;
  std::map<Kind, int> counts;
  std::optional<Vec3> place;
  RECORD_OF(Item, Affix, id, level, kind, affixes, counts, place)
};
}  // namespace

TEST(Record, NamesOfAnEnumFollowItsValues) {
  EXPECT_EQ(EnumName(Kind::Ring), "Ring");
  EXPECT_EQ(EnumFrom<Kind>("Egg"), Kind::Egg);
  EXPECT_EQ(static_cast<int>(Kind::Egg), 17);
  EXPECT_FALSE(EnumFrom<Kind>("Sword"));
}

TEST(Record, WrittenRecordsAreReadBack) {
  auto item = ReadText<Item>(
      R"({key="a, \"b\"=1\n", value=0.1, id=-9000000000, level=255, kind=Weapon,
          affixes=[{key=x, value=1}, {key=y}], counts={Ring=2, None=1}, place=(1, 2.5, -3)})");
  EXPECT_EQ(item.key, "a, \"b\"=1\n");
  EXPECT_EQ(item.affixes.size(), 2u);
  EXPECT_EQ(item.counts[Kind::Ring], 2);
  EXPECT_EQ(item.place, (Vec3{1, 2.5f, -3}));
  std::string text = WriteText(item);
  EXPECT_EQ(WriteText(ReadText<Item>(text)), text);
}

TEST(Record, MistakesAreRefused) {
  for (const char* wrong : {"{level=256}", "{level=-1}", "{kind=Sword}", "{size=1}", "{value=1.5x}", "{place=(1,2)}",
                            "{id=1", "{affixes={key=x}}", "{counts={Sword=1}}"})
    EXPECT_THROW(ReadText<Item>(wrong), std::invalid_argument) << wrong;
}

TEST(Record, ColoursAndFlags) {
  EXPECT_EQ(ReadText<Color>("#FF0000"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(ReadText<Color>("#00FF0000"), (Color{0, 1, 0, 0}));
  EXPECT_EQ(static_cast<int>(ReadText<Kind>("Weapon|Pet")), 19);
  EXPECT_THROW(ReadText<Color>("#12345G"), std::invalid_argument);
}
