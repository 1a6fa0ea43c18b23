#pragma once
// A lasting effect on an actor after a hit or a skill: fire, water, a breeze. It is an entity attached to the actor
// ("Buff_" and its name), ends when it was not renewed for its duration, and undoes its changes however it ends.
#include <any>

#include "game/battle/entity/EntityTargetable.h"
#include "game/config/BattleEnums.h"

enum class AttributeType;

struct EntityBuffInfo : Recyclable {
  Ref<EntityTargetable> attacker, target;
  std::string buffName;
  std::any data;

  static Pooled<EntityBuffInfo> Create(EntityTargetable* attacker, EntityTargetable* target, std::string_view buffName);
  void Clear() override;
};

class BuffBase : public EntityLogic {
 public:
  int maxStack = 1, onceAddStack = 1;  // stack limit, and stacks added by each application
  float duration = 3;                  // seconds after the last application
  bool canTrigger = false;             // triggers repeatedly, the first time at once
  float triggerInterval = 0;           // seconds; less than 0: only once
  bool isContinuousTrigger = false;    // each trigger lasts triggerDuration seconds
  float triggerDuration = 0;
  std::string buffParticleName, triggerParticleName;  // looped while it lasts; once each trigger
  RECORD(BuffBase, maxStack, onceAddStack, duration, canTrigger, triggerInterval, isContinuousTrigger, triggerDuration,
         buffParticleName, triggerParticleName)

  Ref<EntityTargetable> Actor;  // its carrier
  std::string buffName;
  int CurrentStack = 0;
  bool IsTriggering = false;

  virtual void ApplyBuff(EntityTargetable* caster, const std::any& data);
  virtual void RemoveBuff();

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 protected:
  virtual void OnBuffAdd();  // with the first application
  virtual void OnBuffRemove() {}
  virtual void UpdateBuff(float /*elapsed*/) {}
  virtual void OnDebuffTriggerOn();
  virtual void OnDebuffTriggerOff();
  virtual int CalculateMaxStack() const { return maxStack; }
  virtual void TriggerDebuff();

  // Changes a number of the actor for as long as the buff lasts.
  void Modify(AttributeType type, AlgorithmType how, float value);
  // A hit of 0 damage tells that an element has taken hold: by its sign, a flash of the actor, and the events of hits.
  void Hit(DamageType type, EntityTargetable* attacker, int damage = 0, DamageTag tag = DamageTag::None);

  Ref<EntityTargetable> _caster;  // of the last application
  int BaseAtk = 1;                // its attack then

 private:
  bool isAdded = false;
  float LeftDuration = 0, LeftInterval = 0, LeftTriggerDuration = 0;  // seconds
  int buffParticleEntityId = 0, triggerParticleEntityId = 0;
  std::vector<Pooled<AttributeModifierInfo>> modifiers;
};

// Data of an application of "Breeze".
struct BreezeData {
  int maxStack = 1, onceAddStack = 1;
};

// Here because skills react to these types in OnBuffAddEvent.
class BuffThunder : public BuffBase {
 protected:
  void OnBuffAdd() override;
  void OnDebuffTriggerOn() override;
  void OnDebuffTriggerOff() override;
};

class BuffWater : public BuffBase {
 public:
  float speedRatio = -0.5f;  // speed times (1 + this)
  RECORD_OF(BuffWater, BuffBase, speedRatio)

 protected:
  void OnBuffAdd() override;
  int CalculateMaxStack() const override;

 private:
  void OnBeHitted(DamageInfo* const& hit);
  int coldHits = 0;  // since it got wet or last froze, for the contract Cold Wind
};

class BuffWind : public BuffBase {
 public:
  float ratio = -0.9f;       // impact resistance times (1 + this)
  int afterPlusValue = -50;  // then added to the result
  RECORD_OF(BuffWind, BuffBase, ratio, afterPlusValue)

 protected:
  void OnBuffAdd() override;
};
