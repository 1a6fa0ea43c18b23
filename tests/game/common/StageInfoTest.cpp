#include <gtest/gtest.h>

#include "game/common/StageInfo.h"
#include "game/config/GlobalConfig.h"
#include "game/config/StageType.h"
#include "tests/game/TestTables.h"

TEST(StageInfo, KeyAndTextAreThoseOfSavedRecords) {
  StageInfo stage{12, 40, StageType::Tower};
  EXPECT_EQ(stage.GetHashCode(), 1'240'012);
  EXPECT_EQ(StageInfo::FromHashCode(1'240'012), stage);
  EXPECT_EQ(StageInfo().GetHashCode(), 0);
  EXPECT_EQ((StageInfo{2, 5, StageType::Hard}.ToString()), "第2章_第5关_Hard");
}

TEST(StageInfo, AKeyTellsItsChapterAndType) {
  int key = StageInfo{3, 7, StageType::Hard}.GetHashCode();
  EXPECT_TRUE(StageInfoChecker::IsHashCodeBelongToChapter(key, 3));
  EXPECT_FALSE(StageInfoChecker::IsHashCodeBelongToChapter(key, 30));
  EXPECT_TRUE(StageInfoChecker::IsHashCodeBelongToChapterAndType(key, 3, StageType::Hard));
  EXPECT_FALSE(StageInfoChecker::IsHashCodeBelongToChapterAndType(key, 3, StageType::Middle));
}

TEST(StageInfo, StarsHaveTheColourOfTheDesignDataOrWhite) {
  TestTables tables;
  tables.Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{});  // the settings' rewards refer to it
  tables.Set(Tables::TbGameConfig,
             std::vector<Config::GameConfig>{{.StageTypeStarColors = {"#000000", "#00FF00", "greenish"}}});
  const Color white{1, 1, 1, 1};
  EXPECT_EQ(StageStarColor::GetStarColorByStageType(StageType::Normal), (Color{0, 1, 0, 1}));
  EXPECT_EQ(StageStarColor::GetStarColorByStageType(StageType::Middle), white);
  EXPECT_EQ(StageStarColor::GetStarColorByStageType(StageType::Tower), white);
}
