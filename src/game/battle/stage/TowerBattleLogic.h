#pragma once
// The Creaky Stairs: one stage, as many waves as the player survives. Each wave has drops and a reward of its own, and
// multiplies HpTimes and DmgRatioTimes of the stage, where the base class adds. Destroyed buildings do not come back by
// themselves.
#include "game/battle/stage/SweepDrops.h"
#include "game/battle/stage/TableBattleLogic.h"

namespace Config {
struct TowerEndlessWaveReward;
}

class TowerBattleLogic : public TableBattleLogic {
 public:
  // ---- Sweeps: see TowerSweepDropLogic
  static constexpr float DEFAULT_SWEEP_REWARD_RATIO = 0.8f;
  static float GetDefaultSweepRewardRatio() { return DEFAULT_SWEEP_REWARD_RATIO; }
  static int GetMaxSweepLevel();  // most waves that the player has survived this season
  static BattleControl::Loot ExecuteSweep(int targetLevel, float rewardRatio) {
    return TowerSweepDropLogic::SweepDrop(targetLevel, rewardRatio);
  }

  static const Config::TowerEndlessWaveReward* WaveRow();  // of the present wave, or null

  void InitializeRunData() override;
  void OnWaveStart() override;
  void InitializeStageDropRate() override { Run().InitWaveDropRate(); }
  void HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss) override;
  float CalcHpRatio() const override { return Grown(&Config::WaveBean::WaveHpTimes, Run().HpTimes); }
  float CalcDmgRatio() const override { return Grown(&Config::WaveBean::WaveDmgRatioTimes, Run().DmgRatioTimes); }
  // Called after the last wave, when the counter has moved on.
  std::vector<Config::RewardBean> GetBattleWinRewards() const override;
  bool CheckActivityDrop() const override;
  float ActivityDropRate(const Config::ActivityInfo& period) const override;
  int ActivityDropLimit(const Config::ActivityInfo& period, bool isDouble) const override;
  Task<> OnBattleWin() override { return Record(0); }
  Task<> OnBattleLose() override { return Record(_battleControl->GetCurrentWaveTime()); }

 private:
  void LoadWave();
  float Grown(float Config::WaveBean::* ofWave, float ofStage) const { return ofStage * (WaveRatio(ofWave, 0) + 1); }
  Task<> Record(float unfinished);
};
