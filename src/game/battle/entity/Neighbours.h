#pragma once
// What actors need from the folders that depend on this one (weapons, buffs, skills, contracts, stages): an interface
// for an object that they keep, a hook for a single call. The folder that implements it provides it:
//
//   class ActorAggroLogic : public IActorAggro { ... };
//   static const bool makesAggro = CreateAggroLogic.Set([](EntityTargetable& actor) { ... });
#include <any>
#include <string>
#include <vector>

#include "base/Hook.h"
#include "base/Task.h"
#include "engine/physics/Colliders.h"
#include "framework/RecyclePool.h"
#include "game/battle/entity/AddAffixInfo.h"

enum class ResType;
class BattleEntityWeaponBase;
class EntityAffixHolderInfo;
class EntityLogic;
class EntityTargetable;
class GameLogicEntity;
class Skill;
struct DamageInfo;

// ---- Kept by an actor while it is shown

// Chooses an actor's target.
class IActorAggro : public Recyclable {
 public:
  virtual void SetAggro(Aggro aggro) = 0;
  virtual bool CheckNewAggro(Aggro aggro) = 0;  // whether that rule outranks the one that chose the current target
  // Removes candidates that cannot be a target, and chooses among the others; null when none fits.
  virtual EntityTargetable* GetAggroTarget(EntityTargetable& actor, std::vector<Ref<EntityTargetable>>& candidates) = 0;
};
inline Hook<Pooled<IActorAggro>(EntityTargetable& actor)> CreateAggroLogic;

// The buffs and debuffs on an actor, one of each name.
class IActorBuffs : public Recyclable {
 public:
  virtual void CheckDebuff(DamageInfo& hit) = 0;  // rolls for one after a hit that the actor has survived
  // Adds the buff of an element with the chance (1 - resistance) * rate; returns whether it did.
  virtual bool CheckDebuff(float rate, float resistance, ElementType element, EntityTargetable* attacker) = 0;
  virtual void AddBuff(const std::string& name, EntityTargetable* attacker, const std::any& data = {}) = 0;
  virtual void RemoveBuff(const std::string& name) = 0;
  virtual bool HaveBuff(const std::string& name) const = 0;
  virtual void RemoveAllBuff() = 0;
};
inline Hook<Pooled<IActorBuffs>(EntityTargetable& actor)> CreateBuffLogic;

// The body and sight of an actor, on a node below it. Registers with EntityTargetable::AddTargetableTrigger whenever it
// is enabled.
class SightSensor : public Component {
 public:
  Ref<EntityTargetable> targetable;
  Ref<CapsuleCollider> capsuleCollider;
  float sightRadius = 5;
  // Every frame of a running wave, while the actor lives. Updates the targets in sight.
  virtual void UpdateSight(float elapsed, float realElapsed) = 0;
};

// ---- Kept by a holder of cards: an actor or a build slot

class ISkillController : public Recyclable {
 public:
  Ref<EntityTargetable> targetable;  // the owner of the skills
  virtual void AddSkill(int cardId) = 0;
  virtual void RemoveSkill(int cardId) = 0;
  virtual void AddGlobalSkill(int cardId) = 0;
  virtual void RemoveGlobalSkill(int cardId) = 0;
  virtual void AddRelic(int cardId) = 0;
  virtual void RemoveRelic(int cardId) = 0;
  virtual void AddAffixOnly(Pooled<AddAffixInfo> request) = 0;
  virtual void RemoveAffixOnly(Pooled<AddAffixInfo> request) = 0;
  virtual std::vector<Skill*> GetAutoSkills() = 0;
  virtual bool HasBannedAffix() = 0;
};
inline Hook<Pooled<ISkillController>(EntityAffixHolderInfo& holder)> CreateSkillController;

// ---- Of the whole battle

// A contract that the player has taken.
class IContract {
 public:
  virtual bool CheckCondition(EntityTargetable& target) = 0;
  virtual bool CheckCondition(EntityTargetable& target, DamageInfo& hit) = 0;
  virtual void CastContract(EntityTargetable* attacker, EntityTargetable& target) = 0;
  virtual void CheckHitDown(EntityTargetable& /*target*/, DamageInfo& /*hit*/) {}  // the Pulse contracts
  virtual float ThunderDamagePercent() const { return 1.3f; }                      // the Electric contract

 protected:
  ~IContract() = default;
};

class IContractController : public Recyclable {
 public:
  static inline Ref<IContractController> Current;  // of the running battle, or of the hub
  // Counts an element as often as it is listed.
  virtual void AddElements(const std::vector<ElementType>& elements) = 0;
  virtual void RemoveElements(const std::vector<ElementType>& elements) = 0;
  virtual bool IsContractActive(ContractType type) = 0;
  virtual IContract* GetContract(ContractType type) = 0;  // null until it is shown
};

// For this folder alone: those that see BattleControl use BattleControl::Instance.
class IBattleControl : public Recyclable {
 public:
  static inline Ref<IBattleControl> Current;  // none outside of battles
  ::BattleStatusType BattleStatusType = ::BattleStatusType::None;

  virtual EntityTargetable* Hero() = 0;
  virtual bool IsBattleFinish() = 0;
  virtual void ShowDamageFloating(Vec3 position, DamageInfo& hit) = 0;
  // Calls the entity's OnAddAffixByEntityQuery for each affix of the active global skills that match it, in order.
  virtual void GiveGlobalAffixes(GameLogicEntity& entity) = 0;
};
// Of the running battle, for all folders. On the island there is no hero, and the status is None.
inline EntityTargetable* BattleHero() { return IBattleControl::Current ? IBattleControl::Current->Hero() : nullptr; }
inline BattleStatusType BattleStatus() {
  return IBattleControl::Current ? IBattleControl::Current->BattleStatusType : BattleStatusType::None;
}

// ---- Weapons, effects, loot

inline Hook<void(const std::string& weaponName, EntityTargetable& owner)> CreateWeapon;
inline Hook<void(BattleEntityWeaponBase& weapon)> CancelWeaponAttack;
inline Hook<void(BattleEntityWeaponBase& weapon, const std::string& actionAffix)> AddWeaponAction;
inline Hook<float(BattleEntityWeaponBase& weapon)> WeaponChargeRatio;  // 1 and more: charged

// A one-shot effect of size 1; `attachTo` may be null.
inline Hook<void(const std::string& name, Vec3 position, EntityLogic* attachTo)> ShowEffectOnce;
inline Hook<void(const std::string& name, float value, Vec3 position, bool isCollectedAtOnce)> CreateLoot;

// What the time bar of a stage trap shows.
struct StageTrapCharge {
  float left = 0, whole = 0;  // seconds until it can fire again
  bool isBusy = false;        // firing, or ready to fire
};
inline Hook<StageTrapCharge(EntityTargetable& trap)> StageTrapChargeOf;

// ---- For the stages

inline Hook<Pooled<IContractController>()> CreateContractController;

// The loot that lies on the ground.
class ILootController : public Recyclable {
 public:
  virtual void OnUpdate(float elapsed) = 0;  // between waves: everything is gathered
  virtual void FindAll() = 0;                // items that still lie or fly count as found
  // Adds what FindAll would find, and leaves it where it is: item ids, and amounts by item id.
  virtual void AddLying(std::vector<int>& equipment, OrderedMap<int, int>& resources) const = 0;
};
inline Hook<Pooled<ILootController>()> CreateLootController;
inline Hook<void(int itemId, Vec3 position)> CreateLootEquip;
inline Hook<void(ResType type, int amount, Vec3 position)> CreateLootRes;

// The logic of the templates TextFloatingCanvas and IndicatorCanvas.
class IFloatingCanvas {
 public:
  virtual void ShowFloatingTmp(Vec3 position, DamageInfo& hit) = 0;
  virtual void ShowOtherFloatingTmp(Vec3 position, DamageInfo& hit) = 0;
  virtual void ShowFloatingText(Vec3 position, DamageInfo& hit) = 0;  // plain: white, red or orange

 protected:
  ~IFloatingCanvas() = default;
};
class IIndicatorCanvas {
 public:
  // Marks on the screen how many of a kind will come from `target`.
  virtual void ShowIndicator(Node& target, const std::string& actorName, int count) = 0;
  virtual void HideIndicator() = 0;  // all of them

 protected:
  ~IIndicatorCanvas() = default;
};

// The hero, as far as stages know it: dynamic_cast<IHero*>(battle.Hero()).
class IHero {
 public:
  // Throws the hero through the air, or along the ground. `speed` in metres a second.
  struct Throw {
    std::string particle;  // a trail; "" for none
    bool isJump = true, hasEmoji = true;
    float speed = 12;
  };
  virtual Task<> ForceMove(Vec3 target, Throw how) = 0;

  // For the first battle: adds equipment by its item ids, 0 for none. A weapon hides the hero's own until
  // ClearGuideLoadout.
  virtual void ApplyGuideLoadout(int weapon, int ring, int necklace, int pet) = 0;
  virtual void ClearGuideLoadout() = 0;

 protected:
  ~IHero() = default;
};
// Shows another skin for a while; 0 restores the hero's own.
inline Hook<void(EntityTargetable& hero, int skinId)> SetTemporarySkin;
