// The modes that only read their tables: main quest, secret realm, the evening games and the tower.
#include "game/battle/stage/BattleControl.h"
#include "game/config/Activity.h"
#include "game/config/Endless.h"
#include "game/config/Season.h"
#include "game/config/SecretRealm.h"
#include "game/player/ActivityData.h"
#include "game/player/ServerConfig.h"
#include "game/player/StageData.h"

namespace {
template <class Row>
const Row& Existing(const Row* row, const char* table) {
  if (!row) throw KeyNotFound(std::string("the stage has no row in ") + table);
  return *row;
}

class TableBattleLogic : public BattleModeLogicBase {
 public:
  std::string GetStageTrapName() const override { return stageTrapName; }
  float CalcHpRatio() const override { return WaveRatio(&Config::WaveBean::WaveHpTimes, Run().HpTimes); }
  float CalcDmgRatio() const override { return WaveRatio(&Config::WaveBean::WaveDmgRatioTimes, Run().DmgRatioTimes); }

 protected:
  // What the rows of all these tables have in common.
  template <class Row>
  void Begin(const Row& stage) const {
    BattleRunData& run = Run();
    run.InitHeroLevel();
    run.SetWaveInfo(&Existing(stage.WaveInfo_Ref, "TbWaveInfo"), &Existing(stage.WaveDetail_Ref, "TbWaveDetailData"));
    run.Gold = stage.DefaultGold;
    run.MaxCampLevel = stage.MaxCampLevel;
    run.HpTimes = stage.HpTimes;
    run.DmgRatioTimes = stage.DmgRatioTimes;
  }
  // And what boss and resource drops have in common.
  template <class Row>
  void SetDrops(const Row& row) const {
    DropPlan& drops = Run().drops;
    drops.DropNumberTimes = row.DropNumberTimes;
    drops.expResDropCount = RandomNumber(row.ResDropTimes);
    drops.bossDropCount = row.BossDropCount;
    drops.bossDropResCount = row.BossResDropCount;
    drops.bossDropRule = row.BossDropRule;
  }
  std::string stageTrapName;
};

class MainQuestBattleLogic : public TableBattleLogic {
 public:
  void InitializeRunData() override {
    const auto& stage = Existing(StageRow(_stageInfo), "TbStageData");
    stageTrapName = stage.StageTrapName;
    Begin(stage);
    DropPlan& drops = Run().drops;
    drops.ItemDropRankList = stage.ItemDropRankList;
    drops.targetDrops = RandomNumber(stage.EquipDropTimes);
    drops.normalDropPool = stage.ItemDropPool;
    SetDrops(stage);
    InitializeStageDropRate();
  }
};

class SecretRealmBattleLogic : public TableBattleLogic {
 public:
  void InitializeRunData() override {
    const int chapter = _stageInfo.ChapterNo;
    const auto& level = Existing(Tables::TbSecretStageDifficulty.Get(chapter, _difficulty), "TbSecretStageDifficulty");
    const auto& star = Existing(Tables::TbSecretStageStar.Get(chapter, _star), "TbSecretStageStar");
    stageTrapName = Tables::TbSecretStageInfo.Get(chapter).StageTrapName;
    Begin(level);
    DropPlan& drops = Run().drops;
    drops.ItemDropRankList = level.ItemDropRankList;
    drops.targetDrops = star.NormalDropTime;
    drops.normalDropPool = star.NormalDropPool;
    drops.upDropPool = star.UpDropPool;
    drops.upDropRate = star.UpRate;
    SetDrops(star);
    InitializeStageDropRate();
  }
  // The same in every wave.
  float CalcHpRatio() const override { return Run().HpTimes; }
  float CalcDmgRatio() const override { return Run().DmgRatioTimes; }
};

// Enemies drop nothing here: the reward is that of the win.
class ActivityBattleLogic : public TableBattleLogic {
 public:
  void InitializeRunData() override {
    const auto& [chapter, number, type] = _stageInfo;
    activity = &Tables::TbActivityBaseInfo.Get(type);
    stageTrapName = activity->StageTrapName;
    Begin(Existing(Tables::TbActivityStageDetail.Get(type, number), "TbActivityStageDetail"));
    InitializeStageDropRate();
  }
  std::string GetDefaultHeroWeapon() const override { return activity->HeroWeapon; }
  std::vector<Config::RewardBean> GetBattleWinRewards() const override { return activity->RewardList; }

 private:
  const Config::ActivityBaseInfo* activity = nullptr;
};

// One stage, as many waves as the player survives. Each wave has drops and a reward of its own, and multiplies HpTimes
// and DmgRatioTimes of the stage, where the base class adds. Destroyed buildings do not come back by themselves.
class TowerBattleLogic : public TableBattleLogic {
 public:
  void InitializeRunData() override {
    stage = &Existing(StageRow(TowerStage), "TbStageData");
    stageTrapName = stage->StageTrapName;
    activityRuntimeInfo = Activities().GetCurrentRuntimeInfo(GameMode::TOWER);
    Begin(*stage);
    LoadWave();
  }
  void OnWaveStart() override {
    Run().drops.ResetWaveDropStats();
    LoadWave();
  }
  void InitializeStageDropRate() override { Run().InitWaveDropRate(); }
  void HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss) override {
    TableBattleLogic::HandleEnemyDeath(enemyName, position, isBoss);
    if (CheckActivityDrop()) ActivityDrop(position);
  }
  float CalcHpRatio() const override { return Grown(&Config::WaveBean::WaveHpTimes, Run().HpTimes); }
  float CalcDmgRatio() const override { return Grown(&Config::WaveBean::WaveDmgRatioTimes, Run().DmgRatioTimes); }
  // Called after the last wave, when the counter has moved on.
  std::vector<Config::RewardBean> GetBattleWinRewards() const override {
    const auto* wave = WaveRow();
    return wave ? wave->RewardList : std::vector<Config::RewardBean>();
  }
  bool CheckActivityDrop() const override { return Activities().IsActivityEnable(GameMode::TOWER); }
  float ActivityDropRate(const Config::ActivityInfo&) const override {
    return DropPlan::BASE_EXTRA_DROP_RATE * Run().drops.extraResDropRateTimesAdpter;
  }
  int ActivityDropLimit(const Config::ActivityInfo& period, bool isDouble) const override {
    return (isDouble ? 2 : 1) * period.MaxDropCountLimit;
  }
  Task<> OnBattleWin() override { return Record(0); }
  Task<> OnBattleLose() override { return Record(_battleControl->GetCurrentWaveTime()); }

 private:
  // In any season: of two rows for a wave the later one counts.
  const Config::TowerEndlessWaveReward* WaveRow() const {
    const Config::TowerEndlessWaveReward* found = nullptr;
    for (const auto& row : Tables::TbTowerEndlessWaveReward.DataList())
      if (row.Wave == Run().CurrentWave) found = &row;
    return found;
  }
  void LoadWave() {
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
  float Grown(float Config::WaveBean::* ofWave, float ofStage) const { return ofStage * (WaveRatio(ofWave, 0) + 1); }
  // Saves the number of completed waves, and the time until the end of the last.
  Task<> Record(float unfinished) {
    Stages().FinishTowerLevel(Run().CurrentWave - 1, _battleControl->totalTime - unfinished, true);
    Activities().SaveData();
    co_return;
  }

  const Config::StageData* stage = nullptr;
};

const bool areRegistered = BattleModeLogicBase::Register<MainQuestBattleLogic>(
                               {StageType::Normal, StageType::Middle, StageType::Hard, StageType::Expert}) &&
                           BattleModeLogicBase::Register<SecretRealmBattleLogic>({StageType::Bonus}) &&
                           BattleModeLogicBase::Register<TowerBattleLogic>({StageType::Tower}) &&
                           BattleModeLogicBase::Register<ActivityBattleLogic>(
                               {StageType::Activity_InfiniteBullet, StageType::Activity_CastleDefense,
                                StageType::Activity_NoEscape, StageType::Activity_JumpJoy});
}  // namespace
