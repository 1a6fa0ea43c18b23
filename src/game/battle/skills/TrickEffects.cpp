// Tricks of the Drowse: affixes that an enemy's template lists in `tricks`. Auras are in AuraEffects.cpp.
#include "base/Random.h"
#include "engine/Node.h"
#include "engine/navigation/Walkers.h"
#include "game/battle/skills/EffectSkill.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/weapons/MeleeWeapon.h"

namespace {
// ---- What it leaves behind when it falls asleep strikes once

struct LastBlowData {
  std::string weapon;
  float dmgRatio = 0;     // of its attack, for the player's side
  float dmgToDrowse = 0;  // of its full health, for the other Drowse; 0 spares them
  RECORD(LastBlowData, weapon, dmgRatio, dmgToDrowse)
};

Task<> StrikeOnce(Ref<BattleEntityEnemyMeleeWeaponBase> weapon) {
  weapon->AttackBySkill();
  co_await Until([weapon] { return !weapon || !weapon->IsAttacking; });
  if (weapon) GameEntities().HideEntity(weapon.Get());
}

class EffectLastBlow : public EffectWith<LastBlowData> {
 public:
  // Not when it is hit, as in EffectContents: the hit may throw it. The event tells only the place where it has fallen;
  // the owner is still there.
  void OnEnemyDeadEvent(Vec3 place) override {
    if (!Owner() || !Owner()->IsDead || Owner()->FootPos() != place) return;
    const auto data = ReadCustomData();
    const float dmg = data.dmgRatio * Owner()->GetAttribute(AttributeType::atk);
    const float dmgToDrowse = data.dmgToDrowse * static_cast<float>(Owner()->maxHp);
    BattleEntityWeaponBase::CreateSkillWeapon<BattleEntityEnemyMeleeWeaponBase>(
        data.weapon, nullptr, [place, dmg, dmgToDrowse](BattleEntityEnemyMeleeWeaponBase& weapon) {
          weapon.customAttributeDict.Set("dmg", dmg);
          weapon.customAttributeDict.Set("dmgToAttackers", dmgToDrowse);
          weapon.GetNode().SetWorldPosition(place);
          StrikeOnce(&weapon);
        });
  }
};
REGISTER(Component, EffectLastBlow);

// ---- Towers that it hits are held for a while

struct HoldTowerData {
  std::string buff;
  RECORD(HoldTowerData, buff)
};
class EffectHoldTower : public EffectWith<HoldTowerData> {
 public:
  void TriggerEffect(DamageInfo* hit) override {
    EntityTargetable* target = hit ? hit->Targetter.Get() : nullptr;
    if (target && target->defenderType == DefenderType::Tower && target->BuffLogic)
      target->BuffLogic->AddBuff(ReadCustomData().buff, Owner());
  }
};
REGISTER(Component, EffectHoldTower);

// ---- Others come out of it when it falls asleep

struct ContentsData {
  std::string actorName;
  int count = 0;
  RECORD(ContentsData, actorName, count)
};
class EffectContents : public EffectWith<ContentsData> {
 public:
  void InitSkill() override {
    EffectWith::InitSkill();
    if (StateInfo()) StateInfo()->OnBeKilledCallback.Add(this, [this](DamageInfo*) { LetOut(); });
  }

 private:
  void LetOut() {
    BattleControl* battle = BattleControl::Instance.Get();
    if (!battle || !Owner() || battle->BattleStatusType != BattleStatusType::InBattle) return;
    constexpr float Apart = 0.8f;  // metres
    constexpr bool AreCounted = false;
    const auto data = ReadCustomData();
    for (int i = 0; i < data.count; i++) {
      const Vec3 beside = Owner()->FootPos() + Scatter.Within(Apart);
      battle->SpawnEnemy(data.actorName, SceneNavigation::Ground().Nearest(beside, Apart).value_or(Owner()->FootPos()),
                         AreCounted);
    }
  }
};
REGISTER(Component, EffectContents);
}  // namespace
