#include "game/battle/stage/TowerBattleLogic.h"

#include "game/config/Endless.h"
#include "game/config/Season.h"
#include "game/config/StageType.h"
#include "game/player/ActivityData.h"
#include "game/player/ServerConfig.h"
#include "game/player/StageData.h"

[[maybe_unused]] static const bool isTowerRegistered =
    BattleModeLogicBase::Register<TowerBattleLogic>({StageType::Tower});

int TowerBattleLogic::GetMaxSweepLevel() { return Stages().maxTowerEndlessFinishWaveV2; }

void TowerBattleLogic::InitializeRunData() {
  const Config::StageData& stage = Existing(StageRow(TowerStage), "TbStageData");
  stageTrapName = stage.StageTrapName;
  activityRuntimeInfo = Activities().GetCurrentRuntimeInfo(GameMode::TOWER);
  Begin(stage);
  LoadWave();
}

void TowerBattleLogic::OnWaveStart() {
  Run().drops.ResetWaveDropStats();
  LoadWave();
}

// In any season: of two rows for a wave the later one counts.
const Config::TowerEndlessWaveReward* TowerBattleLogic::WaveRow() {
  const Config::TowerEndlessWaveReward* found = nullptr;
  for (const auto& row : Tables::TbTowerEndlessWaveReward.DataList())
    if (row.Wave == Run().CurrentWave) found = &row;
  return found;
}

void TowerBattleLogic::LoadWave() {
  static const Config::TowerEndlessWaveReward unknown{.EquipDropTimes = {5, 5},
                                                      .ResDropTimes = {10, 10},
                                                      .BossDropCount = 2,
                                                      .BossResDropCount = 3,
                                                      .DropNumberTimes = 1,
                                                      .ExtraResDropTimes = {10, 10}};
  const Config::TowerEndlessWaveReward* row = WaveRow();
  const Config::TowerEndlessWaveReward& wave = row ? *row : unknown;
  DropPlan& drops = Run().drops;
  drops.ItemDropRankList = wave.ItemDropRankList;
  drops.extraExpResDropCount = RandomNumber(wave.ExtraResDropTimes);
  drops.targetDrops = RandomNumber(wave.EquipDropTimes);
  drops.normalDropPool = wave.ItemDropPool;
  SetDrops(wave);
  if (row) waveExtraDropNumberTimes = row->ExtraDropNumberTimes;  // else as in the wave before
  InitializeStageDropRate();
}

std::vector<Config::RewardBean> TowerBattleLogic::GetBattleWinRewards() const {
  const Config::TowerEndlessWaveReward* wave = WaveRow();
  return wave ? wave->RewardList : std::vector<Config::RewardBean>();
}

// ---- Coins of the season

void TowerBattleLogic::HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss) {
  TableBattleLogic::HandleEnemyDeath(enemyName, position, isBoss);
  if (CheckActivityDrop()) ActivityDrop(position);
}

bool TowerBattleLogic::CheckActivityDrop() const { return Activities().IsActivityEnable(GameMode::TOWER); }
float TowerBattleLogic::ActivityDropRate(const Config::ActivityInfo&) const {
  return DropPlan::BASE_EXTRA_DROP_RATE * Run().drops.extraResDropRateTimesAdpter;
}
int TowerBattleLogic::ActivityDropLimit(const Config::ActivityInfo& period, bool isDouble) const {
  return (isDouble ? 2 : 1) * period.MaxDropCountLimit;
}

// ---- The end

// Saves the number of completed waves, and the time until the end of the last.
Task<> TowerBattleLogic::Record(float unfinished) {
  Stages().FinishTowerLevel(Run().CurrentWave - 1, _battleControl->totalTime - unfinished, true);
  Activities().SaveData();
  co_return;
}
