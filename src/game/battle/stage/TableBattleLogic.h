#pragma once
// Base of the modes whose stages are rows of a table: it takes from the row what all these tables have.
#include "game/battle/stage/BattleModeLogicBase.h"

class TableBattleLogic : public BattleModeLogicBase {
 public:
  std::string GetStageTrapName() const override { return stageTrapName; }
  float CalcHpRatio() const override { return WaveRatio(&Config::WaveBean::WaveHpTimes, Run().HpTimes); }
  float CalcDmgRatio() const override { return WaveRatio(&Config::WaveBean::WaveDmgRatioTimes, Run().DmgRatioTimes); }

 protected:
  template <class Row>
  static const Row& Existing(const Row* row, const char* table) {
    if (!row) throw KeyNotFound(std::string("the stage has no row in ") + table);
    return *row;
  }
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
