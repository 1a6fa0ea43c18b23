#include <gtest/gtest.h>

#include <stdexcept>

#include "base/DateTime.h"
#include "base/Json.h"

namespace {
ENUM(Slot, None, Weapon = 3, Ring)
struct Base {
  std::string DataKey = "bag";
  RECORD(Base, DataKey)
};
struct Item {
  int itemId = 0;
  Slot source = Slot::None;
  bool isLocked = false;
  float power = 0;
  std::vector<Json> affix;
  static constexpr SavedAs Saved[] = {
      {"itemId", "id"}, {"source", "s", SavedAs::UnlessEmpty}, {"isLocked", "isLocked", SavedAs::UnlessEmpty}};
  RECORD(Item, itemId, source, isLocked, power, affix)
};
struct Bag : Base {
  std::vector<int> claimed = {0, 0, 0, 0};
  OrderedMap<int, Item> items;
  OrderedMap<Slot, int> worn;
  OrderedMap<std::string, std::optional<int>> ranks;
  OrderedSet<std::string> seen;
  std::optional<int> rank;
  DateTime lastDay = DateTime(2026, 7, 31);
  int level = 1;
  RECORD_OF(Bag, Base, claimed, items, worn, ranks, seen, rank, lastDay, level)
};
}  // namespace

TEST(Json, ARecordHasTheShapeOfItsFile) {
  Bag bag;
  bag.items[70] = {.itemId = 70, .power = 0.1f, .affix = {"crit", 12.5, 3}};
  bag.items[7] = {.itemId = 7, .source = Slot::Ring, .isLocked = true};
  bag.worn[Slot::Ring] = 7;
  bag.worn[Slot::Weapon] = 70;
  bag.ranks["a"] = std::nullopt;
  bag.seen = {"b", "a"};
  std::string head = R"({"DataKey":"bag","claimed":[0,0,0,0],"items":{)"
                     R"("70":{"id":70,"power":0.1,"affix":["crit",12.5,3]},)"
                     R"("7":{"id":7,"s":4,"isLocked":true,"power":0.0,"affix":[]}},)"
                     R"("worn":{"Ring":7,"Weapon":70},"ranks":{"a":null},"seen":["b","a"],)";
  EXPECT_EQ(ToJson(bag).Write(), head + R"("rank":null,"lastDay":"2026-07-31T00:00:00","level":1})");
  EXPECT_EQ(WriteJson(bag), ToJson(bag).Write());
  EXPECT_EQ(ToJson(FromJson<Bag>(ToJson(bag))), ToJson(bag));
}

TEST(Json, ReadingIsAsLenientAsOldFilesNeed) {
  Bag bag = FromJson<Bag>(Json::Parse(
      R"({"claimed":[5],"later":{"x":1},"items":{"7":{"id":"7","s":"Ring"}},"worn":{"3":1},"ranks":null,"level":null})"));
  EXPECT_EQ(bag.DataKey, "bag");
  EXPECT_EQ(bag.claimed, std::vector<int>{5}) << "a list replaces the constructor's";
  EXPECT_EQ(bag.items[7].itemId, 7);
  EXPECT_EQ(bag.items[7].source, Slot::Ring);
  EXPECT_TRUE(bag.worn.Contains(Slot::Weapon));
  EXPECT_EQ(bag.level, 1);
}

TEST(Json, MismatchedValuesAreNamedInTheError) {
  try {
    FromJson<Bag>(Json::Parse(R"({"items":{"7":{"id":[]}}})"));
    FAIL();
  } catch (const std::invalid_argument& e) {
    EXPECT_STREQ(e.what(), "items: 7: id: [] is not a number");
  }
  for (const char* wrong :
       {R"({"claimed":"x"})", R"({"lastDay":"soon"})", R"({"level":3000000000})", R"({"worn":{"Sword":1}})", "[]", "3"})
    EXPECT_THROW(FromJson<Bag>(Json::Parse(wrong)), std::invalid_argument) << wrong;
}

// As in a newer version's document: only the unreadable values are lost.
TEST(Json, MismatchedValuesCanBeSkipped) {
  Bag bag;
  const std::vector<std::string> complaints = FromJsonLeniently(TypeOf<Bag>(), &bag, Json::Parse(R"({
    "claimed": [1, "x", 3], "level": [], "lastDay": "soon", "seen": ["a"], "rank": 2,
    "items": {"7": {"id": 7, "s": "Crown", "power": 2}, "8": "none", "9": {"id": 9}},
    "worn": {"Crown": 7, "Ring": 9, "Weapon": {}}})"));
  EXPECT_EQ(complaints, (std::vector<std::string>{
                            "claimed: 1: 'x' is not a valid number", "items: 7: s: 'Crown' is not a valid number",
                            "items: 8: \"none\" is not an object", "worn: Crown: 'Crown' is not a valid number",
                            "worn: Weapon: {} is not a number", "lastDay: \"soon\" is not in the format of this field",
                            "level: [] is not a number"}));
  EXPECT_EQ(bag.claimed, (std::vector<int>{1, 3}));
  EXPECT_EQ(bag.level, 1);
  EXPECT_EQ(ToJson(bag.items).Write(), R"({"7":{"id":7,"power":2.0,"affix":[]},"9":{"id":9,"power":0.0,"affix":[]}})");
  EXPECT_EQ(ToJson(bag.worn).Write(), R"({"Ring":9})");
  EXPECT_EQ(bag.rank, 2);
  Bag unranked;
  FromJsonLeniently(TypeOf<Bag>(), &unranked, Json::Parse(R"({"rank": []})"));
  EXPECT_EQ(unranked.rank, std::nullopt);
}

TEST(Json, TextsGoThereAndBack) {
  for (const char* text : {"null", "[]", "{}", "-9007199254740993", "0.1", "1e+300", "[true,false,[{}]]",
                           R"({"b":1,"a":"\"\\\n\u0001 火"})", "1.0"})
    EXPECT_EQ(Json::Parse(text).Write(), text);
  EXPECT_EQ(Json::Parse(R"({"a":[1,{}],"b":{}})").Write(Json::Pretty),
            "{\n  \"a\": [\n    1,\n    {}\n  ],\n  \"b\": {}\n}");
  EXPECT_EQ(Json(std::string("a\xff")).Write(), "\"a\xEF\xBF\xBD\"") << "a broken text must not break the file";
  EXPECT_EQ(Json(1.0 / 0.0).Write(), "null");
}

TEST(Json, BrokenAndTooDeeplyNestedTextsAreRefused) {
  std::string deep(Json::DeepestLevel + 1, '[');
  for (const std::string& wrong : {std::string(), std::string("{"), std::string("{} x"), std::string("\"\xff\""),
                                   std::string("[1,]"), deep, std::string(1000000, '[')})
    EXPECT_THROW(Json::Parse(wrong), std::invalid_argument) << wrong.substr(0, 20);
}

TEST(Json, MembersAreReadWithAFallback) {
  Json json = Json::Parse(R"({"version":3,"name":"x","none":null,"list":[1]})");
  EXPECT_EQ(json.Get("version", 0), 3);
  EXPECT_EQ(json.Get("version", "?"), "3");
  EXPECT_EQ(json.Get("none", 5), 5);
  EXPECT_EQ(json.Get("list", 5), 5);
  json["version"] = 4;
  json["new"]["deep"] = true;
  EXPECT_TRUE(json.Erase("list"));
  EXPECT_EQ(json.Write(), R"({"version":4,"name":"x","none":null,"new":{"deep":true}})");
}

TEST(Json, StrictReadingRefusesUnknownMembers) {
  EXPECT_EQ(FromJsonStrictly<Item>(Json::Parse(R"({"id":7,"s":"Ring"})")).source, Slot::Ring);
  EXPECT_THROW(FromJsonStrictly<Item>(Json::Parse(R"({"id":7,"powr":1})")), std::invalid_argument);
  EXPECT_THROW(FromJsonStrictly<Bag>(Json::Parse(R"({"items":{"7":{"itemId":7}}})")), std::invalid_argument);
  EXPECT_EQ(FromJson<Item>(Json::Parse(R"({"id":7,"powr":1})")).itemId, 7);
}
