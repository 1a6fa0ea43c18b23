#pragma once
// Everybody who can be aimed at, hurt and killed: enemies, towers, the camp, summons, the hero. It has the actor's row
// of TbActorBaseInfo, health, target and weapon, takes hits and staggers under them. What it does besides (walking,
// being built, giving experience) is up to the classes built on it.
#include "game/battle/entity/ActorOverlays.h"
#include "game/battle/entity/DamageInfo.h"
#include "game/battle/entity/EntityAffixHolderInfo.h"
#include "game/battle/entity/GameLogicEntity.h"
#include "game/common/HurtEffect.h"
#include "game/config/Actor.h"

class BattleEntityEquipBase;
class BattleEntityPlaceHolder;

class EntityTargetable : public GameLogicEntity {
 public:
  enum class StopMoveTag { Nav, HitBack, Attack };  // why somebody stands still

  // ---- Set in the template
  ::AttackType attackType = ::AttackType::None;
  DefenderType defenderType = DefenderType::None;  // of the player's side
  EnemyType enemyType = EnemyType::None;           // of the other
  Ref<Node> modelTrans;                            // what is seen of the actor; it flies when he is thrown
  Ref<Node> weaponPoint;                           // where the weapon is held; none: the actor's own node
  float impactLevel1 = 35, impactLevel2 = 100,
        impactLevel3 = 200;  // an impact from which on he flinches, slides, flies
  float impactTime = 0.1f;   // seconds of the shortest stagger
  float flyTime = 1.72f;     // seconds longer when he flies
  RECORD(EntityTargetable, attackType, defenderType, enemyType, modelTrans, weaponPoint, impactLevel1, impactLevel2,
         impactLevel3, impactTime, flyTime)

  // ---- Who he is
  std::string ActorName;  // the key of his row
  const Config::ActorBaseInfo* actorBaseInfo = nullptr;
  ::CampType campType = ::CampType::None;
  ::MoveType moveType = ::MoveType::None;
  Ref<BattleEntityPlaceHolder> entityPlaceHolder;  // the build slot he stands on
  virtual bool IsStatic() const { return false; }  // buildings

  // ---- While he is shown
  Ref<EntityActorStateInfo> stateInfo;            // owned by the affix holder, his own or that of his slot
  Pooled<EntityAffixHolderInfo> affixHolderInfo;  // his own; none on a slot, which has one for him
  Pooled<IActorAggro> aggroLogic;
  Pooled<IActorBuffs> BuffLogic;
  bool IsInit = false;
  bool IsDead = false;  // he may still be seen falling
  bool CanBeTarget = true;
  // Blades, bullets and blasts pass traps, which nobody attacks: one stray blow would be their end.
  bool CanBeStruck() const { return actorBaseInfo && actorBaseInfo->AttackedTargetType != TargetType::None; }
  bool IsLockRotate = false;
  float ActorRadius = 0.1f, ModelRadius = 1, ModelHeight = 1;
  int hp = 20, maxHp = 20;
  float HpRatio() const { return static_cast<float>(hp) / static_cast<float>(maxHp); }
  float GetAttribute(AttributeType type, float defaultValue = 0) const;  // the default without a state too
  int GetAttributeInt(AttributeType type, int defaultValue = 0) const;   // away from zero: 2.1 gives 3
  std::vector<StopMoveTag> StopTagList;

  Vec3 FootPos() const { return GetNode().WorldPosition(); }
  Vec3 TargetPos() const { return FootPos() + Vec3{0, 0.6f * ModelHeight, 0}; }  // where one aims
  Vec3 TopPos() const { return FootPos() + Vec3{0, ModelHeight, 0}; }

  CallbackList<AttributeType> OnPropertyChanged{"OnPropertyChanged"};  // both defences come as `defense`
  CallbackList<> OnAttacked{"OnAttacked"};                             // each hit that was not blocked
  virtual void InitProperty();                                         // the numbers of his row
  virtual void UpdateAttribute(AttributeType attributeType);           // after one of his attributes changed

  // ---- Whom he sees and whom he wants
  Ref<SightSensor> targetableTrigger;
  Ref<EntityTargetable> currentTarget, lastTarget;
  std::vector<Ref<EntityTargetable>> allTargetInRange;  // those in sight
  void AddTargetableTrigger(SightSensor& sensor);
  void AddTarget(EntityTargetable& target);  // once each
  void ClearTargets();
  void SetSightRadius(float radius);
  virtual void TargetChanged() {}

  // Whose body a collider of the layer `targetable` is; null when nobody's.
  static EntityTargetable* Of(ColliderId collider);
  // Writes down whose bodies touch the ball, in the order in which they were shown, and says how many. What does not
  // fit is left out. The dead are among them while they fall.
  static int Near(Vec3 center, float radius, std::span<EntityTargetable*> found, ::CampType camp = ::CampType::All);

  // ---- Weapons and equipment
  Ref<BattleEntityWeaponBase> AttachedWeapon;
  std::vector<Ref<BattleEntityEquipBase>> AttachedEquip;
  float AttackRadius = 0;
  virtual void AddWeapon();  // the default weapon of his row, a frame later
  virtual void RemoveWeapon() {}
  virtual void ChangeWeapon() {}
  virtual void SetAttackRadius(float atkRadius);
  virtual void PlayAttackAni(const std::string& /*aniName*/, float /*attackTime*/, bool /*isLockRotate*/) {}

  // ---- Health
  void HpAdd(int hpValue);
  void HpAddRatio(float hpRatio);  // of the maximum
  void TakeDamage(Pooled<DamageInfo> damageInfo);
  void DirectDead();    // without a hit, and without anybody hearing of it
  virtual void Dead();  // takes the dead actor away
  Ref<EntityHpBar> hpBar;
  void CreateHpBar();
  void AimLock();  // the hero aims at him
  void AimUnlock();

  // ---- Walking, as far as he does
  virtual void MoveBy(Vec3 /*way*/) {}  // something pushes or draws him; what stands in the way still stops him
  virtual void SetMoveSpeed() {}
  virtual void StopMove(StopMoveTag /*stopTag*/) {}
  virtual void ResumeMove(StopMoveTag /*stopTag*/) {}
  virtual void OnControlTypeChange(ControlType /*controlType*/) {}

  // ---- Staggering: 1 a flash, 2 a flinch, 3 a slide, 4 a flight
  bool IsInImpact = false;
  int CurrentImpactLevel = 0;
  Vec3 thisHitbackForce;  // metres a second
  virtual void UpdateImpact(float deltaTime);
  virtual void UpdateHitBack(float /*deltaTime*/) {}  // moves him by thisHitbackForce
  virtual void HurtColorAni();
  virtual void PlayHurtAni();
  virtual void PlayModelFly();

  // ---- The wave
  virtual void BattleWaveStart() {}
  virtual void BattleWaveEnd();
  int CoinsPerWave() const;  // what he brings when it is over

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  void AddGlobalAffix(int instanceId, const std::string& relateAffixResName,
                      const std::vector<float>& customValue) override;
  void RemoveGlobalAffix(int instanceId, const std::string& relateAffixResName) override;

 private:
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
  void ForgetTarget();

  bool ProcessHit(DamageInfo& hit);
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
  void ImpactTest(Vec3 direction, float impact);
  void BeginImpact(int level, Vec3 direction);
  void EndControl();

  Ref<HurtEffect> hurtEffect;
  int sight = 0;   // the number of his last look around
  int seenIn = 0;  // the last look that found him
  float checkAggroTime = 0, tempHpTime = 0;
  float leftImpactTime = 0, leftHitbackTime = 0;
  bool isPulseTriggerd = false;
  double lastPulseTime = -1e9;  // real time
};
