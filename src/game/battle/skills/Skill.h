#pragma once
// A skill of an actor or a build slot: an entity without a body, whose class says what it does. Its controller gives it
// affix names, and a name given n times means level n of that affix.
//
// `SkillBase` has what all skills share: levels, a cool-down, a chance, a search for enemies, and weapons of their own
// that fire beside the one in the owner's hand. Skill entities are reused: RemoveSkill takes back what a skill has
// done, and InitSkill must reset the members that its class adds.
#include "framework/EntityModule.h"
#include "game/battle/skills/SkillController.h"
#include "game/battle/weapons/SkillWeapon.h"
#include "game/config/AttributeType.h"

// Where a skill is shown, and its controller.
struct SkillEntityInfo : Recyclable {
  Vec3 position, rotation, scale{1, 1, 1};  // rotation in degrees
  Ref<::SkillController> userData;
  static Pooled<SkillEntityInfo> Create(::SkillController& userData, Vec3 position = {}, Vec3 rotation = {},
                                        Vec3 scale = {1, 1, 1});
  void Clear() override { position = rotation = {}, scale = {1, 1, 1}, userData = nullptr; }
};

class Skill : public GameLogicEntity {
 public:
  Ref<::SkillController> SkillController;
  EntityTargetable* Owner() const { return SkillController ? SkillController->targetable.Get() : nullptr; }

  virtual void UpdateSkill(float /*elapsed*/) {}
  virtual void InitSkill() {}
  virtual bool CanUseSkill() { return false; }
  virtual void UseSkill() {}
  virtual void UseSkillAtPos(Vec3 /*position*/) {}
  virtual void AfterSkillTrigger();  // sends AfterSkillRelease
  virtual void UpdateSkillData() {}
  virtual void AddAffixKey(const std::string& /*affix*/) {}
  virtual void RemoveAffixKey(const std::string& /*affix*/) {}
  virtual void RemoveSkill() {}

  void SetCustomValueList(std::vector<float> values) { _customValueList = std::move(values); }  // rolled for it
  std::vector<float> GetCustomValueList() const { return _customValueList; }

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  // Global affixes change the skill's own attributes.
  void AddGlobalAffix(int instanceId, const std::string& affixName, const std::vector<float>& values) override;
  void RemoveGlobalAffix(int instanceId, const std::string& affixName) override;

 protected:
  std::vector<float> _customValueList;

 private:
  OrderedMap<std::string, std::vector<Pooled<AttributeModifierInfo>>> globalAffixDict;
};

class SkillBase : public Skill {
 public:
  bool isFollowPlayer = true;  // stands where its owner stands
  bool needUpgrade = false;    // neither its interval nor its chance is shown
  bool haveTriggerChance = true, haveTriggerInterVal = true;
  int triggerChance = 50;        // percent
  float triggerInterval = 0.1f;  // seconds
  float minInterval = 0.5f;      // seconds: shortest cool-down of automatic skills
  RECORD(SkillBase, isFollowPlayer, needUpgrade, haveTriggerChance, haveTriggerInterVal, triggerChance, triggerInterval,
         minInterval)

  OrderedMap<std::string, int> affixDic;  // levels
  std::vector<std::string> affixList;     // names as they came, repeated ones too
  float leftTriggerInterval = 0;          // seconds until it may be used again
  float SearchEnemyRadius = 8;
  std::vector<Ref<EntityTargetable>> allTargets;  // of the last search
  Ref<EntityTargetable> currentTarget;            // the nearest of them to the owner

  void SearchTarget();
  void ClearTarget();
  bool CheckShowInterval() const { return haveTriggerInterVal && !needUpgrade; }
  bool CheckShowChance() const { return haveTriggerChance && !needUpgrade; }

  virtual void RefreshSkillData() {}  // levels or attributes have changed
  virtual void BattleWaveStart() { ClearTarget(); }
  virtual void BattleWaveEnd() { ClearTarget(); }
  virtual float GetSkillCdRatio() const { return 1 + Attribute(AttributeType::skillCDRatio); }
  virtual float GetTriggerChanceRatio() const { return 1 + Attribute(AttributeType::skillTriggerChangeRatio); }
  virtual float GetSkillDmgRatio() const { return 1 + Attribute(AttributeType::skillDmgRatio); }
  float GetTriggerChanceCorrectionFactor() const;  // of the owner
  int GetSkillHitTimeChange() const;

  void UpdateSkill(float elapsed) override;
  void InitSkill() override;
  bool CanUseSkill() override;
  void UseSkill() override { leftTriggerInterval = triggerInterval; }
  void UseSkillAtPos(Vec3 position) override;
  void UpdateSkillData() override;
  void AddAffixKey(const std::string& affix) override;
  void RemoveAffixKey(const std::string& affix) override;
  void RemoveSkill() override;

 protected:
  using Weapon = BattleEntitySkillWeapon;
  bool isInit = false;
  float Attribute(AttributeType type) const { return EntityAttributeHolder->GetAttValueF(type); }
  EntityActorStateInfo* StateInfo() const;  // of the owner; null without one
  // Modifies an attribute of the owner. Withdraw, also called at the end, undoes all of these.
  void Apply(AttributeType type, AlgorithmType how, float value, const std::string& source);
  void Withdraw();
  virtual std::string SourceText() const { return AssetName() + std::to_string(Id()); }  // of its modifiers

  // An extra weapon of the owner. It arrives later, followed by UpdateSkillData, and stays with the owner when the
  // skill goes.
  void CreateWeapon(const std::string& name);
  Weapon* GetWeapon(size_t index) const { return index < weapons.size() ? weapons[index].Get() : nullptr; }
  Weapon* AttachedWeapon() const { return GetWeapon(0); }
  size_t WeaponCount() const { return weapons.size(); }

 private:
  std::vector<Ref<Weapon>> weapons;
  std::vector<Pooled<AttributeModifierInfo>> applied;
};
