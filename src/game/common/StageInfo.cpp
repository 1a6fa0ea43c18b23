#include "game/common/StageInfo.h"

#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Stage.h"
#include "game/config/StageType.h"

namespace {
constexpr int ChapterWeight = 100'000, StageWeight = 1'000;

struct StageUnlockData {
  int chapterNo = 0;
  StageType stageType = StageType::None;
  int stageNo = 0;
  RECORD(StageUnlockData, chapterNo, stageType, stageNo)
};
}  // namespace

RECORD_DEFINE(StageInfo, ChapterNo, StageNo, StageType)
const StageInfo TowerStage{98, 1, StageType::Tower};

int StageInfo::GetHashCode() const {
  uint32_t key = uint32_t(ChapterNo) * ChapterWeight + uint32_t(StageNo) * StageWeight + uint32_t(StageType);
  return static_cast<int>(key);
}

StageInfo StageInfo::FromHashCode(int hashCode) {
  return {hashCode / ChapterWeight, hashCode % ChapterWeight / StageWeight,
          static_cast<::StageType>(hashCode % StageWeight)};
}

std::string StageInfo::ToString() const { return FormatText("第{0}章_第{1}关_{2}", ChapterNo, StageNo, StageType); }

const Config::StageData* StageRow(const StageInfo& stage) {
  return Tables::TbStageData.Get(stage.ChapterNo, stage.StageNo, stage.StageType);
}

StageInfo ReadStage(const std::string& json) {
  auto stage = FromJson<StageUnlockData>(Json::Parse(json));
  return {stage.chapterNo, stage.stageNo, stage.stageType};
}

bool StageInfoChecker::IsHashCodeBelongToChapter(int hashCode, int chapterNo) {
  return hashCode / ChapterWeight == chapterNo;
}
bool StageInfoChecker::IsHashCodeBelongToChapterAndType(int hashCode, int chapterNo, StageType stageType) {
  return hashCode % StageWeight == static_cast<int>(stageType) && IsHashCodeBelongToChapter(hashCode, chapterNo);
}

Color StageStarColor::GetStarColorByStageType(StageType stageType) {
  Color color{1, 1, 1, 1};
  Guarded("StageTypeStarColors", [&] {
    color = ReadText<Color>(Tables::TbGameConfig.Data().StageTypeStarColors.at(static_cast<size_t>(stageType)));
  });
  return color;
}
