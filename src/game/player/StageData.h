#pragma once
// How far the player has come: main-quest stages with their stars, the gates between chapters, the secret realm, the
// activity stages, endless floors and the tower.
#include "base/Task.h"
#include "game/common/StageInfo.h"
#include "game/config/StageType.h"
#include "game/player/TaskStatus.h"
#include "game/save/GameDataBase.h"

ENUM(StageState, None = 0, Locked = 1, Unlocking = 2, Unlocked = 3, Finishing = 4, Finished = 5, All = 6)

// Of the gate that leads out of a chapter.
ENUM(ChapterStatus,
     Default = 0,          // hidden
     ReadyToShow = 1,      // every normal stage is won: it is about to appear
     ShowEnd = 2,          // shown, the next chapter is not available yet
     ReadyToUnlock = 3,    // the next chapter became available: about to be announced
     ReadyUnlockIdle = 4,  // waits for the player to open it
     Unlocked = 5)

namespace Config {
struct EndlessStageInfo;
struct RewardBean;
}  // namespace Config

struct StageStatus {
  int FinishCount = 0;    // wins
  int MaxFinishWave = 0;  // best wave; after a win all of them
  StageState State = StageState::None;
  std::vector<GameTaskStatus> StageTask;  // as the stage's row lists them; each finished one is a star
  int GetFinishStageTaskCount() const;
  bool HasChest() const;  // a finished task whose reward was not taken yet

  static constexpr SavedAs Saved[] = {
      {"FinishCount", "f"}, {"MaxFinishWave", "m"}, {"State", "s"}, {"StageTask", "st"}};
  RECORD_DECLARE()
};

struct SecretStageStatus {
  int chapter = 0;
  int difficult = 0;
  int finishCount = 0;
  int loseCount = 0;

  static constexpr SavedAs Saved[] = {{"chapter", "c"}, {"difficult", "d"}, {"finishCount", "f"}, {"loseCount", "l"}};
  RECORD_DECLARE()
};

// The best run of one endless floor, and the time of the quickest one, which opens the chests for speed.
struct EndlessStageStatus {
  bool isFinish = false;     // was ever completed
  float finishTime = 0;      // seconds of the quickest completed run
  float finishProgress = 0;  // 0 to 1
  int deadCount = 0;
  int timeScore = 0, progressScore = 0, surviveScore = 0, bestScore = 0;
  static constexpr int Chests = 4;  // the first for finishing the floor, the others for finishing in time
  std::vector<int> claimTaskList = std::vector<int>(Chests);  // 1 for each that was taken

  static constexpr SavedAs Saved[] = {{"isFinish", "f"},      {"finishTime", "ft"}, {"finishProgress", "p"},
                                      {"deadCount", "d"},     {"timeScore", "tis"}, {"progressScore", "ps"},
                                      {"surviveScore", "ss"}, {"bestScore", "bs"},  {"claimTaskList", "c"}};
  RECORD_DECLARE()
};

// The score of one endless run.
struct EndlessLevelScore {
  int progressScore = 0, timeScore = 0, surviveScore = 0;
  int Total() const { return progressScore + timeScore + surviveScore; }
};

struct TowerStageStatus {
  int wave = 0;
  bool isFinish = false;
  float finishProgress = 0;
  float finishTime = 0;
  RECORD_DECLARE()
};

class StageData : public GameDataBase {
 public:
  static constexpr int maxChapterNo = 7;  // the last chapter
  // Difficulties of the main quest.
  static constexpr StageType StartStageType = StageType::Normal, EndStageType = StageType::Hard;

  StageInfo CurrentStageInfo;                  // where the hero stands in the hub
  StageType CurStageType = StageType::Normal;  // the difficulty that the hub shows
  StageInfo LastFinishNormalStageInfo;         // the furthest normal stage that was won
  int CurrentSecretChapter = 1;
  OrderedMap<int, ChapterStatus> chapterStatusDict;          // by chapter
  OrderedMap<int, StageStatus> stageStatusDict;              // by stage key
  OrderedMap<int, SecretStageStatus> secretStageStatusDict;  // by chapter * 1000 + difficulty
  bool isInitCheck = false;                                  // the stars were counted once
  OrderedMap<StageType, int> activityWinCount, activityFailCount;
  int stageSeason = 0;  // unused; old saves hold it

  OrderedMap<int, EndlessStageStatus> endlessStageStatusV2;  // by floor
  OrderedMap<int, TowerStageStatus> towerStageStatus;        // by floor; only old saves have any
  int maxTowerEndlessFinishWaveV2 = 0;                       // most waves in one run of the season
  float bestTowerEndlessTimeV2 = 0;                          // seconds of that run
  int bestTowerEndlessScoreV2 = 0;
  int lastTowerMaxLevelV2 = 0;                   // highest wave whose reward was taken
  OrderedMap<int, bool> towerWaveRewardClaimed;  // unused; old saves hold it

  // ---- Main quest: a stage has a record for each difficulty, created on first access. Changing or reading the state
  // of a stage that TbStageData lacks throws KeyNotFound.
  void InitData() override;
  void MatchTables();  // at every start: stages and tasks may have come or gone since the profile was saved
  StageStatus* GetStageStatus(const StageInfo& stage);  // null when TbStageData lacks the stage
  StageState GetStageState(const StageInfo& stage);
  StageState GetStageState(int chapterNo, int stageNo, StageType type) {
    return GetStageState({chapterNo, stageNo, type});
  }
  StageState GetCurrentStageState() { return GetStageState(CurrentStageInfo); }
  bool IsWon(const StageInfo& stage) { return GetStageState(stage) >= StageState::Finishing; }
  void SetStageState(int chapterNo, int stageNo, StageType stageType, StageState state, bool isSave);

  int GetMaxFinishWave(int chapterNo, int stageNo, StageType stageType) const;
  void SetMaxFinishWave(int chapterNo, int stageNo, StageType stageType, int wave, bool isSave);
  int GetFinishCount(int chapterNo, int stageNo, StageType stageType) const;

  void StageWin(int chapterNo, int stageNo, StageType stageType);
  void StageFail(int chapterNo, int stageNo, int finishWave, StageType stageType);

  static StageInfo GetNextNormalStageInfo(const StageInfo& stage);  // {0, 0, None} after the last one
  static int GetNormalStageCount(StageInfo start, StageInfo end);   // steps from one to the other, in either direction
  bool DoesNextWait(const StageInfo& stage);  // the normal stage after this normal one is open and not won yet
  bool IsChapterFinishing(int chapterNo);     // every normal stage is won, or was once
  bool IsChapterFinished(int chapterNo);      // and the hub has shown it
  bool IsStageUnlock(int chapterNo, int stageNo) {
    return GetUnlockingStageType(chapterNo, stageNo) != StageType::None;
  }
  StageType GetUnlockingStageType(int chapterNo, int stageNo);  // the highest difficulty that is open
  bool IsFinishGuideStage() { return IsWon({1, 1, StageType::Normal}); }

  // ---- Stars: stage tasks that were met
  int GetTotalStageStarCount() const;
  int GetStageTaskFinishCount(int chapterNo) const;
  int GetStageTaskFinishCount(int chapterNo, StageType stageType) const;
  bool CollectStageTask(GameTaskStatus& task);  // true when its reward was not taken before; only for finished tasks
  Task<> CheckStar();

  // ---- Gates between chapters, and the difficulty that the hub shows
  ChapterStatus GetChapterStatus(int chapterNo) const { return chapterStatusDict.Get(chapterNo); }
  void ChangeChapterStatus(int chapterNo, ChapterStatus status);
  bool CheckIsReadyToShowDoor(int chapterNo);
  bool CheckIsReadyToUnlockNextChapter(int chapterNo) const;
  void CheckIsReadyToUnlockNextChapter();  // advances gates whose next chapter became available
  void ChangeStageType(StageType stageType);

  // ---- Secret realm and activities
  int GetSecretStageFinishCount(int chapter, int difficulty) const;
  bool IsFinishSecretStage(int chapter, int difficulty) const {
    return GetSecretStageFinishCount(chapter, difficulty) > 0;
  }
  void UpdateSecretStageFinishCount(int chapter, int difficulty);
  void UpdateSecretStageLoseCount(int chapter, int difficulty);
  void ActivityWin(StageType stageType);
  void ActivityFail(StageType stageType);
  bool IsFinishActivity(StageType stageType) const { return activityWinCount.Get(stageType) > 0; }

  void TestFinishAllStage();  // for developer pages

  // ---- Endless: floors of their own, each with its best run
  void FinishEndlessStage(int endlessLevel, bool isFinish, float finishTime, float finishProgress, int deadCount,
                          bool submitScore);
  static EndlessLevelScore CalculateEndlessLevelScore(const Config::EndlessStageInfo& floor, float progress,
                                                      float finishTime, int deadCount, bool isFinish);
  const EndlessStageStatus* GetEndlessStageStatus(int endlessLevel) const {
    return endlessStageStatusV2.Find(endlessLevel);
  }
  bool IsEndlessFinish(int endlessLevel) const { return endlessStageStatusV2.Get(endlessLevel).isFinish; }
  // Chests of a floor are known by their index in claimTaskList.
  static const std::vector<Config::RewardBean>& GetEndlessChest(const Config::EndlessStageInfo& floor, int taskId);
  bool CanClaimEndlessStageTask(const Config::EndlessStageInfo& floor, int taskId) const;
  bool ClaimEndlessStageTask(int endlessLevel, int taskId);  // false when it was taken before; ask CanClaim first
  int GetDefaultEndlessLevel() const;                        // the floor that the player most likely wants next
  void TestFinishAllEndless();                               // for developer pages

  // ---- Tower: as many waves as possible in one run
  void FinishTowerLevel(int level, float totalTime, bool submitToLeaderboard);
  static int CalculateTowerEndlessLevelScore(int finishWave, float totalTime);
  bool HasRewardableLevels() const { return lastTowerMaxLevelV2 < maxTowerEndlessFinishWaveV2; }
  std::pair<int, int> GetRewardableLevelRange() const;           // first and last wave; {0, 0} for none
  std::vector<Config::RewardBean> CollectEndlessTowerRewards();  // of those waves, which then count as taken

  // ---- Both, by mode: "endless" or "tower"
  struct SeasonStats {
    int highest = 0;      // finished floor
    int score = 0;        // of all floors
    int finishCount = 0;  // floors
  };
  SeasonStats GetEndlessSeasonStats() const;
  SeasonStats GetTowerSeasonStats() const;  // without a score
  bool HasCurrentSeasonData(std::string_view mode) const;
  void ClearSeasonData(std::string_view mode);

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  StageStatus& RecordOf(const StageInfo& stage);
  void Open(const StageInfo& stage, StageState state);
  void WinFirstTime(const StageInfo& stage);
  void OpenStagesAfter(const StageInfo& stage, StageState next);
  void CheckStageTask(const StageInfo& stage);
  void RecallQuickRuns();
  void Check_1_7_NormalStar();
  void Check_1_7_AllStar();
};

StageData& Stages();  // of the current profile
