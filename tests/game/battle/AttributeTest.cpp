#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using enum AlgorithmType;
constexpr auto atk = AttributeType::atk;

struct AttributeTest : testing::Test {
  TestTables tables;
  Pooled<EntityAttributeHolder> holder = EntityAttributeHolder::Create();
  float Value() const { return holder->GetAttValueF(atk); }
};
}  // namespace

TEST_F(AttributeTest, AddsUpTheValuesOfAllSources) {
  holder->AddAttribute(atk, initial, 7, "weapon");
  holder->AddAttribute(atk, initial, 100, "actor");  // the latest base counts
  holder->AddAttribute(atk, plus, 20, "ring");
  holder->AddAttribute(atk, plus, 30, "pet");
  holder->AddAttribute(atk, plus, 99, "pet");  // the same source again
  holder->AddAttribute(atk, times, 0.5f, "pet");
  holder->AddAttribute(atk, afterPlus, 10, "card");
  holder->AddAttribute(atk, afterTimes, 0.1f, "card");
  EXPECT_FLOAT_EQ(Value(), 258.5f);
  EXPECT_EQ(holder->GetAttValue(atk), 259);

  holder->RemoveAttribute(atk, plus, "pet");
  holder->RemoveAttribute(atk, plus, "pet");
  EXPECT_FLOAT_EQ(Value(), 209);
  holder->RemoveAttribute(atk, initial, "anybody");
  EXPECT_FLOAT_EQ(Value(), 44);
  EXPECT_EQ(holder->GetAttValue(AttributeType::hp, 5), 5);
  EXPECT_THROW(holder->AddAttribute(atk, static_cast<AlgorithmType>(5), 1, ""), std::out_of_range);
}

TEST_F(AttributeTest, WholeValuesAreRoundedAwayFromZero) {
  for (auto [value, whole] : {std::pair{0.2f, 1}, {2.f, 2}, {2.01f, 3}, {-0.5f, -1}, {0.f, 0}}) {
    holder->AddAttribute(atk, initial, value, "");
    EXPECT_EQ(holder->GetAttValue(atk), whole) << value;
  }
}

TEST_F(AttributeTest, ModifiersOfOneSourceCountOnceAndAreRemovedTogether) {
  auto first = AttributeModifierInfo::Create(atk, plus, 5, "Buff_Fire1");
  auto second = AttributeModifierInfo::Create(atk, plus, 8, "Buff_Fire1");
  holder->AddByModifier(*first);
  holder->AddByModifier(*first);
  holder->AddByModifier(*second);
  EXPECT_EQ(Value(), 5);
  holder->RemoveByModifier(*second);
  EXPECT_EQ(Value(), 0);
  holder->RemoveByModifier(*first);
  holder->AddByModifier(*first);
  EXPECT_EQ(Value(), 5);
}

TEST_F(AttributeTest, StaysWithinTheLimitsOfItsType) {
  tables.Set<Config::AttributeConfig>(
      Tables::TbAttributeConfig,
      {{.AttributeType = atk, .EnableLimitChangeMin = true, .EnableLimitChangeMax = true, .LimitChangeMax = 10}});
  holder->AddAttribute(atk, plus, -3, "debuff");
  EXPECT_EQ(Value(), 0);
  holder->AddAttribute(atk, plus, 30, "buff");
  EXPECT_EQ(Value(), 10);
}

TEST_F(AttributeTest, AnUnmodifiableAttributeFallsBackToItsBaseAtTheNextChange) {
  holder->AddAttribute(atk, initial, 10, "actor");
  holder->AddAttribute(atk, plus, 5, "buff");
  holder->MarkAttributeAsUnmodifiable(atk);
  EXPECT_EQ(Value(), 15);
  holder->AddAttribute(atk, initial, 10, "actor");  // no change
  EXPECT_EQ(Value(), 15);
  holder->RemoveAttribute(atk, plus, "buff");
  EXPECT_EQ(Value(), 10);
  holder->AddAttribute(atk, times, 1, "buff");
  EXPECT_EQ(Value(), 10);
  holder->MarkAttributeAsModifiable(atk);
  EXPECT_EQ(Value(), 20);
}

TEST_F(AttributeTest, AReusedHolderStartsEmpty) {
  const auto types = EnumItems(AttributeType{});
  for (const EnumItem& type : types) holder->AddAttribute(static_cast<AttributeType>(type.value), plus, 5, "buff");
  holder = nullptr;
  holder = EntityAttributeHolder::Create();
  for (const EnumItem& type : types)
    EXPECT_EQ(holder->GetAttValueF(static_cast<AttributeType>(type.value), -1), -1) << type.name;
  holder->AddAttribute(atk, initial, 1, "actor");
  EXPECT_EQ(Value(), 1);
  holder->SetBaseValue(atk, 3);
  EXPECT_EQ(Value(), 3);
}

TEST(EntityQueryTest, MatchesEntitiesWithAllRequiredTagsAndNoExcludedOne) {
  using Main = MainEntityTypeTag;
  using Sub = SubEntityTypeTag;
  using Element = ElementEntityTypeTag;
  using State = EntityStateTags;
  EntityLogicTag tower{Main::Actor | Main::Building, Sub::Tower | Sub::Defender, Element::Fire | Element::Water};
  EXPECT_TRUE(EntityQuery().Matches({}));
  EXPECT_TRUE(EntityQuery().Matches(tower));
  EXPECT_TRUE(
      EntityQuery().WithMainType(Main::Actor).WithSubType(Sub::Tower).WithElementType(Element::Fire).Matches(tower));
  EXPECT_FALSE(EntityQuery().WithMainType(Main::Actor | Main::Weapon).Matches(tower));
  EXPECT_FALSE(EntityQuery().WithElementType(Element::Fire | Element::Wind).Matches(tower));
  EXPECT_FALSE(EntityQuery().ExcludeMainType(Main::Weapon | Main::Building).Matches(tower));
  EXPECT_FALSE(EntityQuery().WithElementType(Element::Fire).ExcludeElementType(Element::Water).Matches(tower));
  EXPECT_FALSE(EntityQuery().ExcludeSubType(Sub::Defender).Matches(tower));

  tower.AddState(State::Stun);
  EXPECT_TRUE(EntityQuery().WithStateType(State::Stun).Matches(tower));
  EXPECT_FALSE(EntityQuery().ExcludeSubType(State::Stun).Matches(tower));
  tower.RemoveState(State::Stun);
  EXPECT_TRUE(EntityQuery().ExcludeSubType(State::Stun).Matches(tower));
}
