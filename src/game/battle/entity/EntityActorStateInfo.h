#pragma once
// The state of an actor: attributes, control effects, whether it moves or fights, and callbacks. A rebuilt building
// continues with the record of the previous one.
#include "base/CallbackList.h"
#include "game/battle/entity/EntityAttributeHolder.h"
#include "game/config/BattleEnums.h"

class EntityAffixHolderInfo;
class EntityTargetable;
struct AddAffixInfo;
struct DamageInfo;

// Frozen, stunned or electrified actors cannot act.
constexpr bool Holds(ControlType type) {
  return type == ControlType::Freeze || type == ControlType::Stun || type == ControlType::Electrify;
}

class EntityActorStateInfo : public Recyclable {
 public:
  static Pooled<EntityActorStateInfo> Create(EntityTargetable& actor);

  Ref<EntityTargetable> entityTargetable;
  Ref<EntityAffixHolderInfo> holderInfo;
  Pooled<EntityAttributeHolder> AttributeHolder;

  // Each control effect adds its type and removes it at its end; the highest value counts.
  void AddControlType(ControlType type);
  void RemoveControlType(ControlType type);  // one entry, if any
  ControlType CurrentControlType = ControlType::Normal;

  bool IsMove() const { return _isMove; }
  void SetIsMove(bool isMove);
  bool IsCombating() const { return _isCombating; }
  void Combat();             // in combat for the next 2 s of real time
  void UpdateCombatState();  // once a frame

  void AddAffix(Pooled<AddAffixInfo> affix);
  void RemoveAffix(Pooled<AddAffixInfo> affix);
  void AddWeaponAction(const std::string& weaponAction);  // an affix name

  // A callback ends with its owner. Those of the attacker:
  CallbackList<DamageInfo*> OnHitCallback{"OnHitCallback"};  // a hit tagged Action, before the target's defence
  CallbackList<DamageInfo*> OnCritHitCallback{"OnCritHitCallback"};
  CallbackList<DamageInfo*> OnKillCallback{"OnKillCallback"};
  // Callbacks of the target:
  CallbackList<DamageInfo*> OnBeHittedCallback{"OnBeHittedCallback"};  // may block the hit
  // May prevent the death by setting `hp` above 0. HpAdd does nothing here: it heals only the living.
  CallbackList<DamageInfo*> OnBeforeKillCallback{"OnBeforeKillCallback"};
  CallbackList<DamageInfo*> OnBeKilledCallback{"OnBeKilledCallback"};
  CallbackList<> OnHpStateChangeCallback{"OnHpStateChangeCallback"};
  CallbackList<> OnMoveStateChangeCallback{"OnMoveStateChangeCallback"};
  CallbackList<> OnCombatStateChangeCallback{"OnCombatStateChangeCallback"};
  CallbackList<ControlType> OnControlTypeChange{"OnControlTypeChange"};

  void OnHit(DamageInfo& hit);  // calls OnHitCallback when the hit is tagged Action

  void Clear() override;

 private:
  void RefreshControlType();
  std::vector<ControlType> controlTypeList;
  bool _isMove = false, _isCombating = false;
  double _lastCombatTime = 0;  // real time
};
