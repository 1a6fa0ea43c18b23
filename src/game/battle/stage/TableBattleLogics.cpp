// The modes that only read their tables: main quest, secret realm and the evening games.
#include "game/battle/stage/BattleModeLogicBase.h"
#include "game/config/Activity.h"
#include "game/config/SecretRealm.h"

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
  void SetDrops(const Row& drops) const {
    BattleRunData& run = Run();
    run.DropNumberTimes = drops.DropNumberTimes;
    run.expResDropCount = RandomNumber(drops.ResDropTimes);
    run.bossDropCount = drops.BossDropCount;
    run.bossDropResCount = drops.BossResDropCount;
    run.bossDropRule = drops.BossDropRule;
  }
  std::string stageTrapName;
};

class MainQuestBattleLogic : public TableBattleLogic {
 public:
  void InitializeRunData() override {
    const auto& [chapter, number, type] = _stageInfo;
    const auto& stage = Existing(Tables::TbStageData.Get(chapter, number, type), "TbStageData");
    stageTrapName = stage.StageTrapName;
    Begin(stage);
    Run().ItemDropRankList = stage.ItemDropRankList;
    Run().targetDrops = RandomNumber(stage.EquipDropTimes);
    Run().normalDropPool = stage.ItemDropPool;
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
    Run().ItemDropRankList = level.ItemDropRankList;
    Run().targetDrops = star.NormalDropTime;
    Run().normalDropPool = star.NormalDropPool;
    Run().upDropPool = star.UpDropPool;
    Run().upDropRate = star.UpRate;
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

const bool areKnown = BattleModeLogicBase::Give<MainQuestBattleLogic>(
                          {StageType::Normal, StageType::Middle, StageType::Hard, StageType::Expert}) &&
                      BattleModeLogicBase::Give<SecretRealmBattleLogic>({StageType::Bonus}) &&
                      BattleModeLogicBase::Give<ActivityBattleLogic>(
                          {StageType::Activity_InfiniteBullet, StageType::Activity_CastleDefense,
                           StageType::Activity_NoEscape, StageType::Activity_JumpJoy});
}  // namespace
