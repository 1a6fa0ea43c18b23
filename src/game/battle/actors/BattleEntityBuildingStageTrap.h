#pragma once
// A trap that the player fires by hand. It recharges while a wave runs, and may show the battle through its own camera
// while it fires.
#include "game/battle/actors/BattleEntityDefenderBase.h"
#include "game/battle/entity/ActorOverlays.h"

class BattleEntityBuildingStageTrap : public BattleEntityBuildingBase {
 public:
  float triggerTime = 5;          // seconds to recharge
  Ref<Node> triggerStateModelGo;  // seen while it is ready
  bool IsControlPlayer = true;    // takes over the view
  RECORD_OF(BattleEntityBuildingStageTrap, BattleEntityBuildingBase, triggerTime, triggerStateModelGo, IsControlPlayer)

  void ActiveTrap();                 // fires if it is ready
  bool IsTrapActive = false;         // it is firing
  bool IsTrapTriggerActive = false;  // it is ready
  float RealTriggerTime() const;     // as reduced by skills
  float LeftTriggerTime() const { return std::max(RealTriggerTime() - currentTriggerTime, 0.f); }

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  Task<> TriggerTrap();
  void SetEnableState(bool enable);
  void StrengthenShot();
  void TakeView(bool isTaken);
  Ref<EntityStageTrapTimeBar> _timeBar;
  Pooled<AttributeModifierInfo> _modifierInfo;
  float currentTriggerTime = 0;
};
