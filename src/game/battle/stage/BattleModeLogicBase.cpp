#include "game/battle/stage/BattleModeLogicBase.h"

#include <algorithm>

#include "base/Random.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleControl.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/StageType.h"
#include "game/player/ActivityData.h"

OrderedMap<StageType, BattleModeLogicBase::Maker>& BattleModeLogicBase::Makers() {
  static OrderedMap<StageType, Maker> makers;
  return makers;
}

std::unique_ptr<BattleModeLogicBase> BattleModeLogicBase::CreateBattleModeLogic(StageType type) {
  if (const Maker* make = Makers().Find(type)) return (*make)();
  Log::Error("Unsupported stage type: {}", EnumName(type));
  return Makers()[StageType::Normal]();
}

void BattleModeLogicBase::Initialize(BattleControl* battle, const StageInfo& stage, int difficulty, int star) {
  _battleControl = battle;
  _stageInfo = Run().StageInfo = stage;
  _difficulty = difficulty;
  _star = star;
}

void BattleModeLogicBase::InitializeStageDropRate() { Run().InitStageDropRate(); }

void BattleModeLogicBase::HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss) {
  isBoss ? Run().HandleBossDeath(enemyName, position) : Run().HandleNormalEnemyDeath(enemyName, position);
}

void BattleModeLogicBase::CheckWaveEnd() {
  if (!_battleControl->HasEnemies()) _battleControl->EndWave();
}

int BattleModeLogicBase::RandomNumber(Vec2 range) { return RoundHalfEven(Util::EngineRandom.Range(range.x, range.y)); }

float BattleModeLogicBase::WaveRatio(float Config::WaveBean::* ofWave, float ofStage) const {
  const Config::WaveBean* wave = Run().GetWaveInfo(Run().CurrentWave);
  return ofStage + (wave ? wave->*ofWave : 0);
}

float BattleModeLogicBase::GetWaveExp() const {
  const Config::WaveBean* wave = Run().GetWaveInfo(Run().CurrentWave);
  return wave ? static_cast<float>(wave->WaveExp) : 0;
}

// ---- Resources of an activity: limited per day, doubled for players who bought that

float BattleModeLogicBase::ActivityDropRate(const Config::ActivityInfo& period) const { return period.DropRate; }
int BattleModeLogicBase::ActivityDropLimit(const Config::ActivityInfo& period, bool) const {
  return period.MaxDropCountLimit;
}

void BattleModeLogicBase::ActivityDrop(Vec3 position) {
  ActivityData& activities = Activities();
  const Config::ActivityInfo* period =
      activityRuntimeInfo ? activities.GetCurrentActivityInfo(activityRuntimeInfo->mode) : nullptr;
  if (!period || !activities.IsActivityEnable(activityRuntimeInfo->mode)) return;
  const bool isDouble = activities.HasVipFeature(activityRuntimeInfo->mode, "double_TowerFallingRate");
  const int limit = ActivityDropLimit(*period, isDouble);
  if (limit > 0 && activityRuntimeInfo->dailyDropResCount >= limit) return;
  if (!Util::Random.RandomRoll(ActivityDropRate(*period))) return;
  int amount = std::max(1, RollDropAmount(Tables::TbResMap.Get(period->DropResType), waveExtraDropNumberTimes));
  for (int i = 0; i < (isDouble ? 2 : 1); i++) {
    if (limit > 0) amount = std::min(amount, limit - activityRuntimeInfo->dailyDropResCount);
    if (amount <= 0) return;
    CreateLootRes(period->DropResType, amount, position);
    activityRuntimeInfo->AddDailyDropResCount(amount);
  }
}
