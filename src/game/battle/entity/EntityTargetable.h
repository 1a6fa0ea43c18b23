#pragma once
// An actor that can be aimed at, hurt and killed: enemies, towers, the camp, summons, the hero. It has a row of
// TbActorBaseInfo, health, a target and a weapon, takes hits and staggers under them. The rest (walking, being built,
// giving experience) is up to derived classes.
#include "game/battle/entity/ActorOverlays.h"
#include "game/battle/entity/DamageInfo.h"
#include "game/battle/entity/EntityAffixHolderInfo.h"
#include "game/battle/entity/GameLogicEntity.h"
#include "game/common/HurtEffect.h"
#include "game/config/Actor.h"

enum class AttributeType;
class BattleEntityEquipBase;
class BattleEntityPlaceHolder;

class EntityTargetable : public GameLogicEntity {
 public:
  enum class StopMoveTag { Nav, HitBack, Attack };  // why an actor stands still

  // ---- Set in the template
  ::AttackType attackType = ::AttackType::None;
  DefenderType defenderType = DefenderType::None;  // of the player's side
  EnemyType enemyType = EnemyType::None;           // of the other
  Ref<Node> modelTrans;                            // the visible part; rises when the actor is thrown
  Ref<Node> weaponPoint;                           // where the weapon is held; none: the actor's own node
  RECORD(EntityTargetable, attackType, defenderType, enemyType, modelTrans, weaponPoint, impactLevel1, impactLevel2,
         impactLevel3, impactTime, flyTime)

  // ---- Identity
  std::string ActorName;  // the key of its row
  const Config::ActorBaseInfo* actorBaseInfo = nullptr;
  ::CampType campType = ::CampType::None;
  Ref<BattleEntityPlaceHolder> entityPlaceHolder;  // the build slot it stands on
  virtual bool IsStatic() const { return false; }  // buildings

  // ---- While it is shown
  Ref<EntityActorStateInfo> stateInfo;            // owned by the affix holder, its own or that of its slot
  Pooled<EntityAffixHolderInfo> affixHolderInfo;  // its own; null on a slot, which has one for it
  Pooled<IActorBuffs> BuffLogic;
  bool IsDead = false;  // may still be visible, falling
  bool IsInit = false;  // its show is complete
  bool IsFighting() const { return IsInit && !IsDead; }
  bool CanBeTarget = true;
  // Blades, bullets and blasts pass traps, which are no targets: one stray hit would destroy them.
  bool CanBeStruck() const { return actorBaseInfo && actorBaseInfo->AttackedTargetType != TargetType::None; }
  float ActorRadius = 0.1f, ModelHeight = 1;  // metres, of its body
  int hp = 20, maxHp = 20;
  float HpRatio() const { return static_cast<float>(hp) / static_cast<float>(maxHp); }
  float GetAttribute(AttributeType type, float defaultValue = 0) const;  // the default without a state too
  int GetAttributeInt(AttributeType type, int defaultValue = 0) const;   // away from zero: 2.1 gives 3

  Vec3 FootPos() const { return GetNode().WorldPosition(); }
  Vec3 TargetPos() const { return FootPos() + Vec3{0, 0.6f * ModelHeight, 0}; }  // point to aim at
  Vec3 TopPos() const { return FootPos() + Vec3{0, ModelHeight, 0}; }

  CallbackList<AttributeType> OnPropertyChanged{"OnPropertyChanged"};  // both defences report `defense`
  CallbackList<> OnAttacked{"OnAttacked"};                             // each hit that was not blocked
  virtual void UpdateAttribute(AttributeType attributeType);           // after one of its attributes changed

  // ---- Sight and targets
  Ref<SightSensor> targetableTrigger;
  Ref<EntityTargetable> currentTarget, lastTarget;
  std::vector<Ref<EntityTargetable>> allTargetInRange;  // those in sight
  void AddTargetableTrigger(SightSensor& sensor);
  void AddTarget(EntityTargetable& target);  // once each
  void ClearTargets();
  void SetSightRadius(float radius);

  // The actor that a collider of the layer `targetable` belongs to, or null.
  static EntityTargetable* Of(ColliderId collider);
  // Writes the actors that touch the sphere to `found`, in the order in which they were shown, and returns their
  // number. Stops when it is full. Includes the dead while they fall, and the dead hero until it revives.
  static int Near(Vec3 center, float radius, std::span<EntityTargetable*> found, ::CampType camp = ::CampType::All);

  // ---- Weapons and equipment
  Ref<BattleEntityWeaponBase> AttachedWeapon;
  std::vector<Ref<BattleEntityEquipBase>> AttachedEquip;
  float AttackRadius = 0;
  virtual void RemoveWeapon() {}
  virtual void SetAttackRadius(float atkRadius);
  virtual void PlayAttackAni(const std::string& /*aniName*/, float /*attackTime*/, bool /*isLockRotate*/) {}

  // ---- Health
  void HpAdd(int hpValue);
  void HpAddRatio(float hpRatio);  // of the maximum
  void TakeDamage(Pooled<DamageInfo> damageInfo);
  void DirectDead();    // without a hit: sends no OnDeadEvent
  virtual void Dead();  // removes the dead actor
  Ref<EntityHpBar> hpBar;
  void AimLock();  // the hero aims at it
  void AimUnlock();

  // ---- Being moved, if it walks
  virtual void MoveBy(Vec3 /*way*/) {}                        // pushed or pulled; obstacles still stop it
  virtual bool Teleport(Vec3 /*position*/) { return false; }  // to the ground near it; false where there is none

  // ---- Staggering: 1 a flash, 2 a flinch, 3 a slide, 4 a flight
  bool IsInImpact = false;
  int CurrentImpactLevel = 0;
  Vec3 thisHitbackForce;  // metres a second
  void HitBack(Vec3 hitDir) { thisHitbackForce = hitDir * 10; }
  void ResetImpact() { isPulseTriggerd = false; }  // it can set off another pulse while it flies

  int CoinsPerWave() const;  // dropped when a wave ends

  std::string ShowProperty() const;  // its main attributes, one a line, for developers

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  void AddGlobalAffix(int instanceId, const std::string& relateAffixResName,
                      const std::vector<float>& customValue) override;
  void RemoveGlobalAffix(int instanceId, const std::string& relateAffixResName) override;

 protected:
  // ---- What the kinds of actors do in their own way
  virtual void InitProperty();  // attributes from its row
  virtual void AddWeapon();     // the default weapon of its row, a frame later
  virtual void ChangeWeapon() {}
  virtual void TargetChanged() {}
  virtual void BattleWaveStart() {}
  virtual void BattleWaveEnd();
  virtual void SetMoveSpeed() {}
  virtual void StopMove(StopMoveTag /*stopTag*/) {}
  virtual void ResumeMove(StopMoveTag /*stopTag*/) {}
  virtual void OnControlTypeChange(ControlType /*controlType*/) {}
  virtual void UpdateHitBack(float /*deltaTime*/) {}  // moves it by thisHitbackForce
  virtual void HurtColorAni();
  virtual void PlayHurtAni();
  virtual void PlayModelFly();

  void CreateHpBar();
  std::vector<StopMoveTag> StopTagList;  // of one that walks

 private:
  // ---- Set in the template, too
  float impactLevel1 = 35, impactLevel2 = 100, impactLevel3 = 200;  // the least that makes it flinch, slide, fly
  float impactTime = 0.1f;                                          // minimum seconds of a stagger
  float flyTime = 1.72f;                                            // additional seconds when it flies

  void EnterBodies();
  void LeaveBodies();
  void FindRow(Recyclable* userData);
  void FindState(Recyclable* userData);
  Task<> CreateDefaultWeapon();
  Task<> OnHpBarShow();
  void UpdateHpPerSec(float elapsed);
  void Heal(float ratio, int of);
  float CheckAggroInterval() const;  // seconds
  void CheckAggro(float elapsed);
  bool KeepsTarget(EntityTargetable& target) const;
  void ForgetTarget();

  bool ProcessHit(DamageInfo& hit);
  bool TellOfHit(DamageInfo& hit) const;
  bool LoseHealth(DamageInfo& hit);
  void ApplyRatios(DamageInfo& hit) const;
  void ApplyDefense(DamageInfo& hit) const;
  void Die(DamageInfo& hit, int hpBefore);
  void Hurt(DamageInfo& hit);
  static void ScreenShake(Vec3 direction);
  void CountKill(const DamageInfo& hit, int hpBefore) const;
  void CheckAttackedAggro(EntityTargetable* attacker);
  void CheckContractOverload(DamageInfo& hit);
  void CheckContractPulseHitDown(DamageInfo& hit);
  void CheckContractPulse();
  int ImpactLevel(float impact) const;  // 1 to 4, see above
  void ImpactTest(Vec3 direction, float impact);
  void BeginImpact(int level, Vec3 direction);
  void EndControl();
  void UpdateImpact(float deltaTime);

  Pooled<IActorAggro> aggroLogic;
  Ref<HurtEffect> hurtEffect;
  int sight = 0;   // the number of its last look around
  int seenIn = 0;  // the last look that found it
  float checkAggroTime = 0, tempHpTime = 0;
  float leftImpactTime = 0, leftHitbackTime = 0;
  bool isPulseTriggerd = false;
  double lastPulseTime = -1e9;  // real time
};
