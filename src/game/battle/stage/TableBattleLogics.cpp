// The modes that only read their tables: main quest, secret realm and the evening games.
#include "game/battle/stage/TableBattleLogic.h"
#include "game/config/Activity.h"
#include "game/config/SecretRealm.h"
#include "game/config/StageType.h"

namespace {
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

const bool areRegistered = BattleModeLogicBase::Register<MainQuestBattleLogic>(
                               {StageType::Normal, StageType::Middle, StageType::Hard, StageType::Expert}) &&
                           BattleModeLogicBase::Register<SecretRealmBattleLogic>({StageType::Bonus}) &&
                           BattleModeLogicBase::Register<ActivityBattleLogic>(
                               {StageType::Activity_InfiniteBullet, StageType::Activity_CastleDefense,
                                StageType::Activity_NoEscape, StageType::Activity_JumpJoy});
}  // namespace
