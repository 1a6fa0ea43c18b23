#include "game/player/StageData.h"

#include "base/Json.h"
#include "game/common/CloudBackend.h"
#include "game/common/FirstStage.h"
#include "game/common/GameEvents.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Wave.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/IsKnown.h"

namespace {
constexpr int NormalStarGoal = 63, AllStarGoal = 189;

int WaveCount(const StageInfo& stage) {
  const auto* row = StageRow(stage);
  return row && row->WaveInfo_Ref ? static_cast<int>(row->WaveInfo_Ref->Wave.size()) : 0;
}

// Called when a battle is won, while its own counters still exist.
bool IsMet(TaskConditionType condition) {
  if (condition == TaskConditionType::FirstClear) return true;
  const GameProgressData& progress = Progress();
  if (IsGoal(condition, "No")) return progress.IsNoActionTaskCompleted(condition);
  return IsGoal(condition, "Require") && progress.IsRequirementTaskCompleted(condition);
}

template <class F>
int CountStars(const StageData& data, F&& isCounted) {
  int stars = 0;
  for (const auto& [key, status] : data.stageStatusDict)
    if (isCounted(key)) stars += status.GetFinishStageTaskCount();
  return stars;
}

// A chapter that was won stays so when an update adds a stage to it: its secret realm is open.
bool WasWon(StageData& data, int chapterNo) {
  const StageStatus* secret = data.GetStageStatus({chapterNo, 0, StageType::Bonus});
  return secret && secret->State >= StageState::Unlocked;
}
// Whether every normal stage has reached that state, except those that an update has added.
bool HaveStagesReached(StageData& data, int chapterNo, StageState goal) {
  const StageState added = WasWon(data, chapterNo) ? StageState::Unlocked : StageState::None;
  return std::ranges::all_of(Tables::TbStageData.DataList(), [&](const Config::StageData& row) {
    if (row.Chapter != chapterNo || row.StageType != StageType::Normal || row.Id == 0) return true;
    const StageState state = data.GetStageState(row.Chapter, row.Id, row.StageType);
    return state >= goal || state <= added;
  });
}

SecretStageStatus& SecretRecordOf(StageData& data, int chapter, int difficulty) {
  SecretStageStatus& status = data.secretStageStatusDict[chapter * 1000 + difficulty];
  status.chapter = chapter;
  status.difficult = difficulty;
  return status;
}
}  // namespace

int StageStatus::GetFinishStageTaskCount() const {
  return static_cast<int>(std::ranges::count(StageTask, true, &GameTaskStatus::isFinished));
}
bool StageStatus::HasChest() const { return std::ranges::any_of(StageTask, &GameTaskStatus::IsCollectable); }

void StageData::InitData() {
  CurrentStageInfo = FirstStage;
  LastFinishNormalStageInfo = {0, 0, StageType::Normal};
}

// Keeps all progress: records of removed stages keep their stars, and a task that replaces a removed one inherits its
// result. What follows a won stage is open, also when it was added since; a new chapter waits for its gate.
void StageData::MatchTables() {
  stageStatusDict.Erase(GuideStage.GetHashCode());  // older games counted the guide battle twice, with its stars
  const StageInfo stage = CurrentStageInfo;
  if (stage != FirstStage && stage.StageType != StageType::Endless && !StageRow(stage)) {
    Log::Warning("There is no stage {}: the hero begins at the first one", stage.ToString());
    CurrentStageInfo = FirstStage;
  }
  for (auto& [key, status] : stageStatusDict) {
    const auto* row = StageRow(StageInfo::FromHashCode(key));
    if (!row) Log::Warning("The profile contains the stage {}, which is not in the tables", key);
    for (size_t i = 0; row && i < row->StageTask.size(); i++)
      if (i == status.StageTask.size())
        status.StageTask.push_back({.taskId = row->StageTask[i]});
      else if (!IsKnown(Tables::TbStageTask, status.StageTask[i].taskId))
        status.StageTask[i].taskId = row->StageTask[i];
  }
  for (const Config::StageData& row : Tables::TbStageData.DataList()) {
    const StageInfo known{row.Chapter, row.Id, row.StageType};
    const StageStatus* status = stageStatusDict.Find(known.GetHashCode());
    if (status && status->State >= StageState::Finishing) OpenStagesAfter(known, StageState::Unlocked);
  }
  RecallQuickRuns();
}

// ---- Records

StageStatus* StageData::GetStageStatus(const StageInfo& stage) {
  if (StageStatus* known = stageStatusDict.Find(stage.GetHashCode())) return known;
  if (stage.StageType == StageType::Endless) {  // always open; its results are kept elsewhere
    static StageStatus endless;
    endless = {.State = StageState::Finished};
    return &endless;
  }
  const auto* row = StageRow(stage);
  if (!row) return nullptr;
  StageStatus& status = stageStatusDict[stage.GetHashCode()];
  status.State = stage == FirstStage ? StageState::Unlocked : StageState::Locked;
  for (int taskId : row->StageTask) status.StageTask.push_back({.taskId = taskId});
  return &status;
}

StageStatus& StageData::RecordOf(const StageInfo& stage) {
  if (StageStatus* status = GetStageStatus(stage)) return *status;
  throw KeyNotFound("there is no stage " + stage.ToString());
}

StageState StageData::GetStageState(const StageInfo& stage) { return RecordOf(stage).State; }

void StageData::SetStageState(int chapterNo, int stageNo, StageType stageType, StageState state, bool isSave) {
  StageInfo stage{chapterNo, stageNo, stageType};
  RecordOf(stage).State = state;
  bool isWon = state == StageState::Finishing || state == StageState::Finished;
  const StageInfo& last = LastFinishNormalStageInfo;
  if (isWon && stageType == StageType::Normal &&
      std::pair(chapterNo, stageNo) > std::pair(last.ChapterNo, last.StageNo))
    LastFinishNormalStageInfo = stage;
  if (isSave) SaveData();
}

int StageData::GetMaxFinishWave(int chapterNo, int stageNo, StageType stageType) const {
  return stageStatusDict.Get(StageInfo{chapterNo, stageNo, stageType}.GetHashCode()).MaxFinishWave;
}
int StageData::GetFinishCount(int chapterNo, int stageNo, StageType stageType) const {
  return stageStatusDict.Get(StageInfo{chapterNo, stageNo, stageType}.GetHashCode()).FinishCount;
}
void StageData::SetMaxFinishWave(int chapterNo, int stageNo, StageType stageType, int wave, bool isSave) {
  RecordOf({chapterNo, stageNo, stageType}).MaxFinishWave = wave;
  if (isSave) SaveData();
}

// ---- Results of battles

void StageData::StageWin(int chapterNo, int stageNo, StageType stageType) {
  StageInfo stage{chapterNo, stageNo, stageType};
  StageStatus& status = RecordOf(stage);
  if (status.State == StageState::Unlocked) WinFirstTime(stage);
  status.MaxFinishWave = WaveCount(stage);
  status.FinishCount++;
  CheckStageTask(stage);
  SaveData();
}

void StageData::StageFail(int chapterNo, int stageNo, int finishWave, StageType stageType) {
  if (finishWave > GetMaxFinishWave(chapterNo, stageNo, stageType))
    SetMaxFinishWave(chapterNo, stageNo, stageType, finishWave, false);
  SaveData();
}

void StageData::WinFirstTime(const StageInfo& stage) {
  auto [chapterNo, stageNo, stageType] = stage;
  const bool isNormal = stageType == StageType::Normal;
  SetStageState(chapterNo, stageNo, stageType, isNormal ? StageState::Finishing : StageState::Finished, false);
  const bool wasWon = WasWon(*this, chapterNo);
  // The island opens the stage after the last one won, before the player's eyes.
  OpenStagesAfter(stage, stage == LastFinishNormalStageInfo ? StageState::Unlocking : StageState::Unlocked);
  if (isNormal) LogEvent("FirstFinish", {{"stage", ToJson(stage)}});
  if (isNormal && !wasWon && GetNextNormalStageInfo(stage).ChapterNo != chapterNo) {
    Progress().AddData(TaskConditionType::ChapterClear, 1);
    CurrentSecretChapter = chapterNo;
  }
  Unlocks().CheckUnlockByStage();
}

void StageData::OpenStagesAfter(const StageInfo& stage, StageState next) {
  const auto& [chapterNo, stageNo, stageType] = stage;
  if (stageType == StageType::Middle) Open({chapterNo, stageNo, StageType::Hard}, StageState::Unlocked);
  if (stageType != StageType::Normal) return;
  const StageInfo following = GetNextNormalStageInfo(stage);
  const bool isBehindGate = following.ChapterNo != chapterNo;
  if (isBehindGate) Open({chapterNo, 0, StageType::Bonus}, StageState::Unlocked);
  Open(following, isBehindGate ? StageState::Unlocking : next);  // a boat could reach it before the gate opens
  Open({chapterNo, stageNo, StageType::Middle}, StageState::Unlocked);
}

// Changes only locked stages. Skips those that the tables lack: a win must be recorded all the same.
void StageData::Open(const StageInfo& stage, StageState state) {
  StageStatus* status = GetStageStatus(stage);
  if (status && status->State <= StageState::Locked) status->State = state;
}

void StageData::CheckStageTask(const StageInfo& stage) {
  for (GameTaskStatus& task : RecordOf(stage).StageTask) {
    const auto* row = Tables::TbStageTask.GetOrDefault(task.taskId);
    if (row && !task.isFinished) task.isFinished = IsMet(row->ConditionType);
  }
  Progress().AddData(TaskConditionType::StageClean, 1);
  Unlocks().CheckUnlockByStageStar();
  if (stage.StageType == StageType::Normal) Check_1_7_NormalStar();
  Check_1_7_AllStar();
  CheckIsReadyToUnlockNextChapter();
}

// ---- The way through the stages

bool StageData::DoesNextWait(const StageInfo& stage) {
  const StageStatus* next =
      stage.StageType == StageType::Normal ? GetStageStatus(GetNextNormalStageInfo(stage)) : nullptr;
  return next && (next->State == StageState::Unlocking || next->State == StageState::Unlocked);
}

StageInfo StageData::GetNextNormalStageInfo(const StageInfo& stage) {
  for (StageInfo next : {StageInfo{stage.ChapterNo, stage.StageNo + 1, StageType::Normal},
                         StageInfo{stage.ChapterNo + 1, 1, StageType::Normal}})
    if (StageRow(next)) return next;
  return {};
}

// Before the first win, the way begins at chapter 0.
int StageData::GetNormalStageCount(StageInfo start, StageInfo end) {
  if (start.ChapterNo > end.ChapterNo) std::swap(start, end);
  if (start.ChapterNo == end.ChapterNo) return std::abs(end.StageNo - start.StageNo);
  int count = end.StageNo - start.StageNo;
  for (int chapter = std::max(start.ChapterNo, 1); chapter < end.ChapterNo; chapter++)
    count += Tables::TbChapterInfo.Get(chapter).StageNumber;
  return count;
}

bool StageData::IsChapterFinishing(int chapterNo) { return HaveStagesReached(*this, chapterNo, StageState::Finishing); }
bool StageData::IsChapterFinished(int chapterNo) { return HaveStagesReached(*this, chapterNo, StageState::Finished); }

StageType StageData::GetUnlockingStageType(int chapterNo, int stageNo) {
  for (int type = static_cast<int>(EndStageType); type >= static_cast<int>(StartStageType); type--) {
    const StageInfo stage{chapterNo, stageNo, static_cast<StageType>(type)};
    const StageStatus* status = GetStageStatus(stage);
    if (status && status->State >= StageState::Unlocking) return stage.StageType;
  }
  return StageType::None;
}

// ---- Stars

int StageData::GetTotalStageStarCount() const {
  return CountStars(*this, [](int) { return true; });
}
int StageData::GetStageTaskFinishCount(int chapterNo) const {
  return CountStars(*this, [&](int key) { return StageInfoChecker::IsHashCodeBelongToChapter(key, chapterNo); });
}
int StageData::GetStageTaskFinishCount(int chapterNo, StageType stageType) const {
  return CountStars(
      *this, [&](int key) { return StageInfoChecker::IsHashCodeBelongToChapterAndType(key, chapterNo, stageType); });
}

bool StageData::CollectStageTask(GameTaskStatus& task) {
  if (std::exchange(task.isCollected, true)) return false;
  SaveData();
  return true;
}

// All stars of the first seven chapters: those of the normal stages are an achievement, those of all difficulties are
// only recorded.
void StageData::Check_1_7_NormalStar() {
  GameProgressData& progress = Progress();
  if (progress.GetData(TaskConditionType::NormalStarCollect) > 0) return;
  auto isNormal = [](int key) {
    const StageInfo stage = StageInfo::FromHashCode(key);
    return stage.ChapterNo <= 7 && stage.StageType == StageType::Normal;
  };
  if (CountStars(*this, isNormal) >= NormalStarGoal) progress.SetMaxData(TaskConditionType::NormalStarCollect, 1);
}
void StageData::Check_1_7_AllStar() {
  GameProgressData& progress = Progress();
  if (progress.GetData(TaskConditionType::AllStarCollect) > 0) return;
  if (CountStars(*this, [](int key) { return StageInfo::FromHashCode(key).ChapterNo <= 7; }) >= AllStarGoal)
    progress.SetMaxData(TaskConditionType::AllStarCollect, 1);
}

// For players who earned their stars before these were recorded.
Task<> StageData::CheckStar() {
  if (isInitCheck) co_return;
  co_await Delay(1);
  isInitCheck = true;
  Check_1_7_NormalStar();
  Check_1_7_AllStar();
  SaveData();
}

// ---- Gates and difficulty

void StageData::ChangeChapterStatus(int chapterNo, ChapterStatus status) {
  chapterStatusDict[chapterNo] = status;
  SaveData();
}

bool StageData::CheckIsReadyToShowDoor(int chapterNo) {
  return chapterNo <= maxChapterNo && IsChapterFinishing(chapterNo);
}

bool StageData::CheckIsReadyToUnlockNextChapter(int chapterNo) const {
  ChapterStatus status = GetChapterStatus(chapterNo);
  if (chapterNo > maxChapterNo || status == ChapterStatus::Default || status == ChapterStatus::Unlocked) return false;
  std::string next = "chapter_" + std::to_string(chapterNo + 1);
  return Unlocks().GetFeatureState(next) == FeatureState::Available;
}
void StageData::CheckIsReadyToUnlockNextChapter() {
  for (int chapter = 1; chapter <= maxChapterNo; chapter++)
    if (GetChapterStatus(chapter) == ChapterStatus::ShowEnd && CheckIsReadyToUnlockNextChapter(chapter))
      ChangeChapterStatus(chapter, ChapterStatus::ReadyToUnlock);
}

void StageData::ChangeStageType(StageType stageType) {
  if (std::exchange(CurStageType, stageType) == stageType) return;
  SaveData();
  OnStageTypeChange.Send();
}

// ---- Secret realm and activities

int StageData::GetSecretStageFinishCount(int chapter, int difficulty) const {
  return secretStageStatusDict.Get(chapter * 1000 + difficulty).finishCount;
}
void StageData::UpdateSecretStageFinishCount(int chapter, int difficulty) {
  SecretRecordOf(*this, chapter, difficulty).finishCount++;
  SaveData();
}
void StageData::UpdateSecretStageLoseCount(int chapter, int difficulty) {
  SecretRecordOf(*this, chapter, difficulty).loseCount++;
  SaveData();
}

void StageData::ActivityWin(StageType stageType) {
  activityWinCount[stageType]++;
  SaveData();
}
void StageData::ActivityFail(StageType stageType) {
  activityFailCount[stageType]++;
  SaveData();
}

void StageData::TestFinishAllStage() {
  for (const auto& row : Tables::TbStageData.DataList()) {
    if (row.Id == 0) continue;
    StageInfo stage{row.Chapter, row.Id, row.StageType};
    SetStageState(row.Chapter, row.Id, row.StageType, StageState::Finished, false);
    SetMaxFinishWave(row.Chapter, row.Id, row.StageType, WaveCount(stage), false);
    RecordOf(stage).FinishCount++;
  }
  for (int chapter = 1; chapter <= maxChapterNo; chapter++) ChangeChapterStatus(chapter, ChapterStatus::Unlocked);
  for (auto& entry : stageStatusDict)
    for (GameTaskStatus& task : entry.second.StageTask) task.isFinished = true;
  SaveData();
}
