// The endless and the tower half of StageData: what a run is worth, the best ones, and their rewards.
#include "game/config/Endless.h"
#include "game/player/LeaderboardData.h"
#include "game/player/ServerConfig.h"
#include "game/player/StageData.h"

namespace {
constexpr float FullScoreTime = 35;  // seconds within which a run gets all points for time
constexpr float DeathPenaltyFactor = 0.9f, DeathPenaltyGrowthFactor = 0.1f;

int ScoreForTime(const Config::EndlessStageInfo& floor, float seconds) {
  if (seconds <= FullScoreTime) return floor.TimeScore;
  float span = static_cast<float>(floor.TotalTime) - FullScoreTime;
  if (span <= 0) return 0;
  return RoundHalfEven(std::max((1 - (seconds - FullScoreTime) / span) * static_cast<float>(floor.TimeScore), 0.f));
}

// The part that is left is 0.9 after one death, 0.8 squared after two, 0.7 cubed after three, and so on.
int ScoreForSurvival(const Config::EndlessStageInfo& floor, int deaths) {
  float factor = std::max(DeathPenaltyFactor - static_cast<float>(deaths - 1) * DeathPenaltyGrowthFactor, 0.1f);
  float part = deaths <= 0 ? 1 : static_cast<float>(std::pow(double{factor}, deaths));
  return std::max(RoundHalfEven(part * static_cast<float>(floor.SurvivalScore)), 0);
}

StageData::SeasonStats CountFinished(const auto& floors) {
  StageData::SeasonStats stats;
  for (const auto& [floor, status] : floors) {
    if (!status.isFinish) continue;
    stats.highest = std::max(stats.highest, floor);
    stats.finishCount++;
  }
  return stats;
}
}  // namespace

// ---- Endless

EndlessLevelScore StageData::CalculateEndlessLevelScore(const Config::EndlessStageInfo& floor, float progress,
                                                        float finishTime, int deadCount, bool isFinish) {
  EndlessLevelScore score;
  score.progressScore = std::max(RoundHalfEven(Clamp01(progress) * static_cast<float>(floor.ProgressScore)), 0);
  if (!isFinish) return score;
  score.timeScore = std::max(ScoreForTime(floor, finishTime), 0);
  score.surviveScore = ScoreForSurvival(floor, deadCount);
  return score;
}

void StageData::FinishEndlessStage(int endlessLevel, bool isFinish, float finishTime, float finishProgress,
                                   int deadCount, bool submitScore) {
  EndlessStageStatus& best = endlessStageStatusV2[endlessLevel];
  int season = Leaderboards().GetStageConfigSeasonId("endless");
  if (const auto* floor = Tables::TbEndlessStageInfo.Get(season, endlessLevel)) {
    EndlessLevelScore score = CalculateEndlessLevelScore(*floor, finishProgress, finishTime, deadCount, isFinish);
    if (isFinish) {
      best.finishTime = best.isFinish ? std::min(best.finishTime, finishTime) : finishTime;
      best.isFinish = true;
    }
    if (score.Total() > best.bestScore) {
      best.progressScore = score.progressScore;
      best.timeScore = score.timeScore;
      best.surviveScore = score.surviveScore;
      best.bestScore = score.Total();
      best.finishProgress = finishProgress;
      best.deadCount = deadCount;
    }
    if (submitScore) Ranking.SubmitEndlessResult(endlessLevel, isFinish, finishTime, finishProgress, deadCount, score);
  }
  SaveData();
}

// Older games kept the time of the best run: a claimed speed chest proves that there was a quicker one.
void StageData::RecallQuickRuns() {
  const int season = LeaderboardData::GetStageConfigSeasonId("endless");
  for (auto& [floor, status] : endlessStageStatusV2) {
    status.claimTaskList.resize(EndlessStageStatus::Chests);
    if (const auto* row = Tables::TbEndlessStageInfo.Get(season, floor))
      for (size_t i = 0; i < row->TimeConfig.size() && i + 1 < EndlessStageStatus::Chests; i++)
        if (status.claimTaskList[i + 1])
          status.finishTime = std::min(status.finishTime, static_cast<float>(row->TimeConfig[i]));
  }
}

const std::vector<Config::RewardBean>& StageData::GetEndlessChest(const Config::EndlessStageInfo& floor, int taskId) {
  const std::vector<Config::RewardBean>* const chests[EndlessStageStatus::Chests] = {
      &floor.FirstClear, &floor.TimeReward1, &floor.TimeReward2, &floor.TimeReward3};
  return *chests[taskId];
}
bool StageData::CanClaimEndlessStageTask(const Config::EndlessStageInfo& floor, int taskId) const {
  const EndlessStageStatus* status = GetEndlessStageStatus(floor.Floor);
  const auto index = static_cast<size_t>(taskId);
  if (!status || !status->isFinish || status->claimTaskList.at(index)) return false;
  if (index == 0) return true;
  return index <= floor.TimeConfig.size() && status->finishTime <= static_cast<float>(floor.TimeConfig[index - 1]);
}

bool StageData::ClaimEndlessStageTask(int endlessLevel, int taskId) {
  EndlessStageStatus* status = endlessStageStatusV2.Find(endlessLevel);
  if (!status) {
    Log::Error("无尽关{0}没有完成,不能领取", endlessLevel);
    return false;
  }
  if (std::exchange(status->claimTaskList.at(taskId), 1) == 1) {
    Log::Error("无尽关{0}任务{1}已经领取过了", endlessLevel, taskId);
    return false;
  }
  SaveData();
  return true;
}

int StageData::GetDefaultEndlessLevel() const {
  const int floors = static_cast<int>(Tables::TbEndlessStageInfo.DataList().size());
  int highest = 1;
  for (const auto& entry : endlessStageStatusV2)
    if (entry.first <= floors) highest = std::max(highest, entry.first);
  return highest < floors && IsEndlessFinish(highest) ? highest + 1 : highest;
}

void StageData::TestFinishAllEndless() {
  for (const auto& floor : Tables::TbEndlessStageInfo.DataList())
    FinishEndlessStage(floor.Floor, true, 30, 1, 0, false);
  SaveData();
}

// ---- Tower

int StageData::CalculateTowerEndlessLevelScore(int finishWave, float totalTime) {
  return std::max(0, finishWave * 10000 - RoundHalfEven(totalTime));
}

void StageData::FinishTowerLevel(int level, float totalTime, bool submitToLeaderboard) {
  if (maxTowerEndlessFinishWaveV2 >= level) return;
  maxTowerEndlessFinishWaveV2 = level;
  if (totalTime > 0) {
    bestTowerEndlessTimeV2 = totalTime;
    bestTowerEndlessScoreV2 = CalculateTowerEndlessLevelScore(level, totalTime);
    if (submitToLeaderboard) Ranking.SubmitTowerResult(level, totalTime, bestTowerEndlessScoreV2);
  }
  SaveData();
}

std::pair<int, int> StageData::GetRewardableLevelRange() const {
  if (lastTowerMaxLevelV2 == maxTowerEndlessFinishWaveV2) return {0, 0};
  return {lastTowerMaxLevelV2 + 1, maxTowerEndlessFinishWaveV2};
}

std::vector<Config::RewardBean> StageData::CollectEndlessTowerRewards() {
  std::vector<Config::RewardBean> rewards;
  auto [first, last] = GetRewardableLevelRange();
  if (first == 0 && last == 0) return rewards;
  int season = Leaderboards().GetStageConfigSeasonId("tower");
  for (int wave = first; wave <= last; wave++)
    if (const auto* row = Tables::TbTowerEndlessWaveReward.Get(season, wave))
      rewards.insert(rewards.end(), row->RewardList.begin(), row->RewardList.end());
  lastTowerMaxLevelV2 = maxTowerEndlessFinishWaveV2;
  SaveData();
  return rewards;
}

// ---- Seasons

StageData::SeasonStats StageData::GetEndlessSeasonStats() const {
  SeasonStats stats = CountFinished(endlessStageStatusV2);
  for (const auto& entry : endlessStageStatusV2) stats.score += entry.second.bestScore;
  return stats;
}
StageData::SeasonStats StageData::GetTowerSeasonStats() const { return CountFinished(towerStageStatus); }
bool StageData::HasCurrentSeasonData(std::string_view mode) const {
  return (mode == "endless" && !endlessStageStatusV2.empty()) || (mode == "tower" && !towerStageStatus.empty());
}
void StageData::ClearSeasonData(std::string_view mode) {
  if (mode == "endless") endlessStageStatusV2.clear();
  if (mode == "tower") {
    towerStageStatus.clear();
    towerWaveRewardClaimed.clear();
    maxTowerEndlessFinishWaveV2 = bestTowerEndlessScoreV2 = lastTowerMaxLevelV2 = 0;
    bestTowerEndlessTimeV2 = 0;
  }
  SaveData();
}
