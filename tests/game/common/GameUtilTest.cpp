#include <gtest/gtest.h>

#include <thread>

#include "framework/FrameLoop.h"
#include "game/common/CloudBackend.h"
#include "game/common/EnumMap.h"
#include "game/common/GameUtil.h"
#include "game/common/MethodTimerUtil.h"
#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Weapon.h"

using namespace Util;

ENUM(LowerCase, katana, bow)

TEST(EnumMap, ElementsKnowTheirDamageAndAttributes) {
  for (auto [element, tag, rate, defense] :
       {std::tuple{ElementType::Thunder, DamageTag::Thunder, AttributeType::thunderRate, AttributeType::defenseThunder},
        std::tuple{ElementType::Knife, DamageTag::Knife, AttributeType::knifeRate, AttributeType::defenseKnife},
        std::tuple{ElementType::Ice, DamageTag::None, AttributeType::None, AttributeType::None}}) {
    EXPECT_EQ(EnumMap::GetDamageTagByElementType(element), tag);
    EXPECT_EQ(EnumMap::GetElementRateAttributeTypeByElementType(element), rate);
    EXPECT_EQ(EnumMap::GetElementDefenseTypeByElementType(element), defense);
  }
  EXPECT_EQ(EnumMap::GetElementResistanceTypeByElementType(ElementType::Fire), AttributeType::fireResistance);
}

TEST(EnumMap, EveryDamageTagHasItsAttributes) {
  for (const EnumItem& tag : EnumItems(DamageTag{}))
    EXPECT_NO_THROW(EnumMap::GetDefenseAttributeTypeByDamageTag(static_cast<DamageTag>(tag.value)));
  EXPECT_EQ(EnumMap::GetDamageRatioAttributeTypeByDamageTag(DamageTag::TowerAction), AttributeType::None);
  EXPECT_EQ(EnumMap::GetDamageRatioAttributeTypeByDamageTag(DamageTag::Range), AttributeType::rangeDmgRatio);
  EXPECT_EQ(EnumMap::GetDefenseAttributeTypeByDamageTag(DamageTag::Range), AttributeType::defense);
  EXPECT_THROW(EnumMap::GetDefenseAttributeTypeByDamageTag(static_cast<DamageTag>(99)), std::out_of_range);
}

TEST(EnumMap, ConvertsByName) {
  EXPECT_EQ(EnumMap::Convert<TaskConditionType>(WeaponSubType::BowLong), TaskConditionType::BowLong);
  EXPECT_EQ((EnumMap::Convert<LowerCase>(WeaponSubType::Bow, true)), LowerCase::bow);
  try {
    EnumMap::Convert<TaskConditionType>(WeaponSubType::Gun);
    FAIL();
  } catch (const std::invalid_argument& e) {
    EXPECT_STREQ(e.what(), "无法将 WeaponSubType.Gun 转换为 TaskConditionType，请检查枚举项名称是否一致。");
  }
}

TEST(GameUtil, TapsCountAtIntervalsForEachKey) {
  FrameLoop::Reset();
  EXPECT_TRUE(GameUtil::CanClick());
  EXPECT_TRUE(GameUtil::CanClick("buy"));
  for (auto [seconds, counts] : {std::pair{0.25, false}, {0.25, false}, {0.01, true}, {0.3, false}}) {
    FrameLoop::Run(seconds);
    EXPECT_EQ(GameUtil::CanClick(), counts);
  }
  GameUtil::ClearClickRecords();
  EXPECT_TRUE(GameUtil::CanClick());
  FrameLoop::Reset();
  EXPECT_TRUE(GameUtil::CanClick());  // a new game, whose clock has begun again
  FrameLoop::Reset();
}

TEST(GameUtil, AGameWithoutBackendIsOnlineAndAFailedCallIsNot) {
  EXPECT_TRUE(GameUtil::IsOnline().await_resume());
  Cloud = {.IsEnabled = [] { return true; },
           .IsHealthy = []() -> Task<bool> {
             throw std::runtime_error("no network");
             co_return true;
           }};
  EXPECT_FALSE(GameUtil::IsOnline().await_resume());
  Cloud = {};
}

TEST(GameUtil, ASilentBackendIsOutOfReach) {
  FrameLoop::Reset();
  Cloud = {.IsEnabled = [] { return true; },
           .IsHealthy = []() -> Task<bool> {
             co_await Until([] { return false; });
             co_return true;
           }};
  Task<bool> isOnline = GameUtil::IsOnline();
  FrameLoop::Run(7.5);
  EXPECT_FALSE(isOnline.IsDone());
  FrameLoop::Run(1);
  ASSERT_TRUE(isOnline.IsDone());
  EXPECT_FALSE(isOnline.await_resume());
  Cloud = {};
  FrameLoop::Reset();
}

TEST(GameUtil, RemapGoesOnBeyondTheEnds) {
  EXPECT_EQ(GameUtil::Remap(5, 0, 10, 100, 200), 150);
  EXPECT_EQ(GameUtil::Remap(15, 0, 10, 100, 200), 250);
}

TEST(MethodTimerUtil, RunsFromTheFirstStartToTheFirstEnd) {
  const std::string caller;
  MethodTimerUtil::StartTiming(caller, "Refresh");
  std::this_thread::sleep_for(std::chrono::milliseconds(5));
  MethodTimerUtil::StartTiming(caller, "Refresh");
  EXPECT_GE(MethodTimerUtil::EndTiming(caller, "Refresh"), 5);
  EXPECT_EQ(MethodTimerUtil::EndTiming(caller, "Refresh"), 0);
}
