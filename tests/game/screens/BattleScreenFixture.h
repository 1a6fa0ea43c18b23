#pragma once
// A player in stage 1-2 before its first wave.
#include "ScreenFixture.h"
#include "game/battle/stage/BattleControl.h"

struct BattleScreenFixture : ScreenFixture {
  Pooled<BattleControl> control;
  BattleScreenFixture() {
    StartUp();
    Profile().progressData.BeginTempCollect();
    Content::LoadScene("Stage_1_2");
    control = BattleControl::Create();
    control->OnEnter({1, 2, StageType::Normal});
    Seconds(0.5);
  }
  ~BattleScreenFixture() override {
    control->OnLeave(false);
    control = nullptr;
    FrameLoop::Reset();
  }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
};
