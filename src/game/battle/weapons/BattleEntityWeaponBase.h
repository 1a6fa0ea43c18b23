#pragma once
// Every weapon is an entity attached to its owner: the hero's, those of enemies, towers and stage traps, and the extra
// ones of skills and contracts. This base has the start, end and cool-down of attacks, the damage of hits, and the
// weapon's bonuses for its owner. When and how it attacks is up to the subclasses.
//
// The numbers of an action are written into the owner's attributes as base values, and read back: so affixes and skills
// that change those attributes shape every attack.
#include "game/battle/equipment/BattleEntityEquipBase.h"
#include "game/common/WeightedList.h"
#include "game/config/Weapon.h"

enum class AttributeType;
class BattleEntityEnemyMeleeWeaponBase;

// Components on the weapon's model that are told of its attacks.
class IWeaponAdapter : public Component {
 public:
  virtual void AttackStart() = 0;
  virtual void AttackEnd() = 0;
};

class BattleEntityWeaponBase : public BattleEntityEquipBase {
 public:
  Ref<Node> weaponCamera;  // shown while a stage trap's weapon attacks
  RECORD(BattleEntityWeaponBase, weaponCamera)

  const Config::WeaponBaseInfo* weaponBaseInfo = nullptr;
  DamageType WeaponDamageType = DamageType::None;  // of its hits, but some special bullets ignore it; set by contracts
  bool IsAttacking = false;

  // ---- Of the current action
  float finalAttackRadius = 0;  // metres
  float finalCoolDown = 0;      // seconds
  float realCoolDownTime = 0;   // from one attack to the next: the attack itself and its cool-down
  double nextFireTime = 0;      // game time
  float finalDmgRatio = 1;      // with the bonus of a special action; CalculateDmg does not use it
  float finalImpact = 0;
  int finalWeaponAtk = 0;  // the owner's attack when the action was chosen, of range weapons

  CallbackList<Vec3> OnBulletDisable{"OnBulletDisable"};  // where one of its bullets has ended
  virtual void BulletDisable(Vec3 pos) { OnBulletDisable.Call(pos); }
  float ChargeRatio() const;  // how much of the cool-down is over; 1 and more: charged

  // ---- Attacks
  virtual void AttackBySkill();  // at once, whatever its own conditions are
  void CancelAttack();
  virtual void AddWeaponAction(const std::string& /*actionAffix*/) {}  // unlocks actions; repeated, makes them likelier

  // Special actions, which skills grant: the next attacks are drawn without the first, plain one.
  void AddSpecialActionCount(int limit, float dmgRatioAdd);
  bool IsSpecialAction() const { return specialActionCount > 0; }
  void UseSpecialAction() { specialActionCount--; }
  float GetSpecialActionDmgRatio() const { return specialActionDmgRatio; }

  // ---- Hits
  virtual int CalculateDmg() const;
  virtual int CalculateCritDmg() const;
  virtual float CalculateCriticRate() const;
  virtual bool CheckCritic() const;

  // They arrive later, in the hand of their owner, who fights with them. `weaponId` is the id of an item in the bag, or
  // -1 for a weapon that is none: only then the name counts.
  static void CreateWeapon(int weaponId, const std::string& weaponName, EntityTargetable& owner);
  static void CreateWeapon(const std::string& weaponName, EntityTargetable& owner);
  static void CreateWeaponById(int weaponId, EntityTargetable& owner);
  static void CreateWeaponByRefId(int refItemId, EntityTargetable& owner);
  // Beside the weapon that the owner fights with. Without an owner only BattleEntityEnemyMeleeWeaponBase can attack.
  template <class T>
  static void CreateSkillWeapon(const std::string& name, EntityTargetable* owner, std::function<void(T&)> onShown) {
    const Config::WeaponBaseInfo& row = Tables::TbWeaponBaseInfo.Get(name);
    ShowEquipment<T>(row.CustomWeaponPrefab.value_or(name), owner, -1, row.WeaponName, std::move(onShown));
  }
  template <class T>
  static void CreateSkillWeapon(EntityTargetable* owner, std::function<void(T&)> onShown) {
    CreateSkillWeapon<T>("SkillWeapon_Default", owner, std::move(onShown));
  }
  static void CreateEnemyMeleeWeapon(const std::string& name, EntityTargetable& owner,
                                     std::function<void(BattleEntityEnemyMeleeWeaponBase&)> onShown);

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;

 protected:
  virtual void CheckAttack() {}                                           // every frame
  virtual Task<> Attack(Ref<EntityTargetable> /*target*/) { co_return; }  // ends with attackCancel
  virtual void AttackStart();
  virtual void AttackEnd();
  virtual void NextWeaponAction() {}     // chooses what the coming attack will be
  virtual void CalculateActionInfo() {}  // and works out its times and flights
  virtual bool AngleCheck() { return true; }
  bool IsBattleOn() const;
  void BeginAttack();  // and starts the cool-down

  Task<> AddEquipAttribute() override;

  // An action from the list, and the bonus of a special one for finalDmgRatio.
  template <class Action>
  std::pair<const Action*, float> DrawAction(const WeightedList<const Action*>& actions) {
    if (!IsSpecialAction()) return {actions.GetRandomItem(), 0.f};
    UseSpecialAction();
    return {actions.GetRandomItemExcludeFirst(), GetSpecialActionDmgRatio()};
  }
  void SetBase(AttributeType type, float value);  // of the owner
  float Attribute(AttributeType type) const { return actor->GetAttribute(type); }
  int AttributeInt(AttributeType type) const;

  Cancellation attackCancel;

 private:
  void StartCharge();
  void ChargeFinish();

  std::vector<Ref<IWeaponAdapter>> WeaponAdapters;
  const Config::WeaponBaseTypeInfo* typeInfo = nullptr;  // null when its kind has no row
  int specialActionCount = 0;
  float specialActionDmgRatio = 0;
  bool isCharging = false;
  int chargingEntityId = 0;
};

// The actions that are open from the start, or those that an affix unlocks.
template <class Action>
void UnlockActions(WeightedList<const Action*>& open, const std::vector<Action>& actions, const std::string* affix) {
  for (const Action& action : actions)
    if (affix ? action.ActionAffix == *affix : action.DefaultUnlock) open.Add({action.Weight, &action});
}
