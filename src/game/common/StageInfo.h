#pragma once
// Which stage of which mode. Procedure data, requests to enter a battle and saved records carry it by value.
#include <string>

enum class StageType;

namespace Config {
struct StageData;
}

struct StageInfo {
  int ChapterNo = 0;
  int StageNo = 0;  // within the chapter, below 100
  ::StageType StageType{};
  RECORD_DECLARE()

  bool operator==(const StageInfo&) const = default;
  int GetHashCode() const;  // the key under which records of the stage are saved
  static StageInfo FromHashCode(int hashCode);
  std::string ToString() const;  // part of the cloud save and of analytics events
};

// The tower: one stage with as many waves as one can survive.
extern const StageInfo TowerStage;

// Its row in TbStageData, or null: other modes have tables of their own.
const Config::StageData* StageRow(const StageInfo& stage);

// A stage as design tables name it: {"chapterNo": 1, "stageType": "Normal", "stageNo": 5}. Throws for other text.
StageInfo ReadStage(const std::string& json);

// Checks on a saved key, without its StageInfo.
namespace StageInfoChecker {
bool IsHashCodeBelongToChapter(int hashCode, int chapterNo);
bool IsHashCodeBelongToChapterAndType(int hashCode, int chapterNo, StageType stageType);
}  // namespace StageInfoChecker

namespace StageStarColor {
Color GetStarColorByStageType(StageType stageType);  // white when the design data has none
}
