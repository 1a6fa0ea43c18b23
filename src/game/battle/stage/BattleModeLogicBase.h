#pragma once
// What differs between the kinds of stage: where waves, gold and drops come from, how strong enemies are, when the
// battle is lost, what a win gives. A battle has one of these, chosen by its stage type. A mode's .cpp registers it:
//
//   static const bool isRegistered = BattleModeLogicBase::Register<TowerBattleLogic>({StageType::Tower});
#include <initializer_list>
#include <memory>

#include "base/Task.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/config/Stage.h"

enum class StageType;
class BattleControl;
struct ActivityRuntimeInfo;

namespace Config {
struct ActivityInfo;
}

class BattleModeLogicBase : public Referable {
 public:
  // The main quest's for a type without its own.
  static std::unique_ptr<BattleModeLogicBase> CreateBattleModeLogic(StageType type);
  template <class T>
  static bool Register(std::initializer_list<StageType> types) {
    for (StageType type : types)
      Makers()[type] = [] { return std::unique_ptr<BattleModeLogicBase>(std::make_unique<T>()); };
    return true;
  }

  // `battle` may be null to plan drops only: see SweepDrops.h.
  void Initialize(BattleControl* battle, const StageInfo& stage, int difficulty, int star);
  // Throws when the tables lack the stage: then there is no battle.
  virtual void InitializeRunData() = 0;
  virtual void InitializeStageDropRate();
  virtual void OnWaveStart() {}
  virtual void HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss);
  virtual void CheckWaveEnd();                          // every frame of a wave
  virtual void Tick([[maybe_unused]] float elapsed) {}  // every frame
  virtual bool IsFailed() const { return false; }
  virtual std::string GetFailReason() const { return {}; }
  virtual Task<> OnBattleWin() { co_return; }
  virtual Task<> OnBattleLose() { co_return; }
  virtual void Cleanup() {}

  virtual std::string GetStageTrapName() const { return {}; }
  virtual std::string GetDefaultHeroWeapon() const { return {}; }  // in place of the player's own
  virtual std::vector<Config::RewardBean> GetBattleWinRewards() const { return {}; }
  virtual float CalcHpRatio() const { return 0; }  // 0.5: enemies have 1.5 times the health
  virtual float CalcDmgRatio() const { return 0; }
  virtual float GetWaveExp() const;  // of all enemies of the present wave
  virtual float GetExpByEnemyId(const std::string& /*enemyId*/) const { return 0; }  // 0: what the wave's plan says
  // Buildings that stand from the beginning; null: those of the stage's waves.
  virtual const std::vector<Config::PreBuildingBean>* PreBuilding() const { return nullptr; }

  // The resource of a running activity, dropped where an enemy fell.
  virtual bool CheckActivityDrop() const { return false; }
  virtual void ActivityDrop(Vec3 position);
  virtual float ActivityDropRate(const Config::ActivityInfo& period) const;
  virtual int ActivityDropLimit(const Config::ActivityInfo& period, bool isDouble) const;  // a day; 0: no limit

 protected:
  static int RandomNumber(Vec2 range);  // whole, between both ends
  float WaveRatio(float Config::WaveBean::* ofWave, float ofStage) const;

  BattleControl* _battleControl = nullptr;  // it owns the mode
  StageInfo _stageInfo;
  int _difficulty = 0, _star = 0;  // of the secret realm
  Ref<ActivityRuntimeInfo> activityRuntimeInfo;
  float waveExtraDropNumberTimes = 0;

 private:
  using Maker = std::unique_ptr<BattleModeLogicBase> (*)();
  static OrderedMap<StageType, Maker>& Makers();
};
