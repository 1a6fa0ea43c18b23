#pragma once
// A player in a stage of chapter 1, 1-2 if none is given, before its first wave.
#include "ScreenFixture.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/config/StageType.h"

struct BattleScreenFixture : ScreenFixture {
  Pooled<BattleControl> control;
  explicit BattleScreenFixture(int stage = 2) {
    StartUp();
    Profile().progressData.BeginTempCollect();
    Content::LoadScene("Stage_1_" + std::to_string(stage));
    control = BattleControl::Create();
    control->OnEnter({1, stage, StageType::Normal});
    Seconds(0.5);
  }
  ~BattleScreenFixture() override {
    control->OnLeave(false);
    control = nullptr;
    FrameLoop::Reset();
  }
  static void BuildCamp() {
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (slot->placeHolderType == PlaceHolderType::BaseCamp) slot->CreateBuildingByName("BaseCamp_1", 0, 1);
    Seconds(2.5);
  }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
};
