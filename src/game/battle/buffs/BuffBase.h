#pragma once
// Something that lasts on an actor after a hit or a skill: fire, water, a breeze. It hangs on him as an entity of its
// own ("Buff_" and its name), lives until nobody has renewed it for its duration, and takes everything back when it
// goes, however it goes.
#include <any>

#include "game/battle/entity/EntityTargetable.h"

struct EntityBuffInfo : Recyclable {
  Ref<EntityTargetable> attacker, target;
  std::string buffName;
  std::any data;
  void Clear() override { data.reset(); }
};

class BuffBase : public EntityLogic {
 public:
  int maxStack = 1, onceAddStack = 1;  // how often it counts at most, and how much more with each application
  float duration = 3;                  // seconds after the last application
  bool canTrigger = false;             // does something again and again, at once for the first time
  float triggerInterval = 0;           // seconds; less than 0: only once
  bool isContinuousTrigger = false;    // each time lasts triggerDuration seconds
  float triggerDuration = 0;
  std::string buffParticleName, triggerParticleName;  // a loop as long as it lasts; once each time
  RECORD(BuffBase, maxStack, onceAddStack, duration, canTrigger, triggerInterval, isContinuousTrigger, triggerDuration,
         buffParticleName, triggerParticleName)

  Ref<EntityTargetable> Actor;  // who has it
  std::string buffName;
  int CurrentStack = 0;
  bool IsTriggering = false;

  virtual void ApplyBuff(EntityTargetable* caster, const std::any& data);
  void RemoveBuff();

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
  void TriggerDebuff();

  // Changes a number of the actor for as long as the buff lasts.
  void Modify(AttributeType type, AlgorithmType how, float value);
  // A hit of 0 shows what has befallen the actor, and wakes whatever listens to hits.
  void Hit(DamageType type, EntityTargetable* attacker, int damage = 0, DamageTag tag = DamageTag::None);

  Ref<EntityTargetable> _caster;  // who applied it last
  int BaseAtk = 1;                // his attack then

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

// Classes that skills ask for when somebody has got a buff.
class BuffThunder : public BuffBase {
 protected:
  void OnBuffAdd() override;
  void OnDebuffTriggerOn() override;
  void OnDebuffTriggerOff() override;
};

class BuffWater : public BuffBase {
 public:
  float speedRatio = -0.5f;  // added to 1 times his speed
  RECORD_OF(BuffWater, BuffBase, speedRatio)

 protected:
  void OnBuffAdd() override;
  int CalculateMaxStack() const override;

 private:
  void OnBeHitted(DamageInfo* const& hit);
  int coldHits = 0;  // since he is wet, for the contract Cold Wind
};

class BuffWind : public BuffBase {
 public:
  float ratio = -0.9f;       // added to 1 times his resistance to impacts
  int afterPlusValue = -50;  // and then to the result
  RECORD_OF(BuffWind, BuffBase, ratio, afterPlusValue)

 protected:
  void OnBuffAdd() override;
};
