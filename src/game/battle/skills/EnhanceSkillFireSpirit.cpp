#include <algorithm>

#include "base/Random.h"
#include "engine/navigation/Walkers.h"
#include "game/battle/bullets/BattleEntityBullet.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/skills/EnhanceSkill.h"

namespace {
constexpr Vec3 SpiritHeight{0, 0.5f, 0};

struct FireSpiritSkillData : UpgradeSkillDataBase {
  float dmgRatio = 0;
  int fireSpiritLimit = 0;       // that live at once
  float stayDuration = 0;        // seconds that one hovers before it looks for a target
  bool enableDeathBorn = false;  // one where a burning enemy falls
  bool enableWildfire = false;   // one where fire has hit
  float wildfireTriggerChance = 0;
  bool enableFireContract = false;  // some for each contract with fire, every summonTime seconds
  float summonTime = 0;
  int summonNumber = 1;
  float splitDmgRatio = 0;
  bool enableSpreadingFlames = false;  // more fire damage for each that lives
  float perAtkTimes = 0, maxAtkTimes = 0;
  bool enableFireFairy = false;  // while one hovers, a small one comes every splitTime seconds
  float splitTime = 0;
  RECORD_OF(FireSpiritSkillData, UpgradeSkillDataBase, dmgRatio, fireSpiritLimit, stayDuration, enableDeathBorn,
            enableWildfire, wildfireTriggerChance, enableFireContract, summonTime, summonNumber, splitDmgRatio,
            enableSpreadingFlames, perAtkTimes, maxAtkTimes, enableFireFairy, splitTime)
};

// Matchstick friends: they hover where something has burned, then fly at an enemy.
class EnhanceSkillFireSpirit : public EnhanceSkillBase<FireSpiritSkillData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_FireSpirit", SkillWeaponName_Split = "SkillWeapon_FireSpirit_Split";
  RECORD_OF(EnhanceSkillFireSpirit, EnhanceSkillBase, SkillWeaponName, SkillWeaponName_Split)

  void InitSkill() override {
    FireSpirits.clear();
    _fireContractTime = 0;
    EnhanceSkillBase::InitSkill();
    OnDeadEvent.Add(this, [this](DamageInfo* const& hit) { OnEnemyDead(*hit); });
    OnHurtEvent.Add(this, [this](DamageInfo* const& hit) { OnEnemyHurt(*hit); });
  }
  // The limit holds only while there is a fight.
  bool CanUseSkill() override { return !IsReady() || static_cast<int>(FireSpirits.size()) < SkillData.fireSpiritLimit; }
  void TriggerEffect(DamageInfo* hit) override {
    if (hit && hit->Targetter) SpawnFireSpirit(hit->Targetter->FootPos() + SpiritHeight);
  }
  void UpdateSkill(float elapsed) override {
    EnhanceSkillBase::UpdateSkill(elapsed);
    UpdateFireContract(elapsed);
  }
  void AddFireSpirit(BattleEntityBulletBase& spirit) {
    FireSpirits.push_back(&spirit);
    UpdateHeroDmgRatio();
  }
  void RemoveFireSpirit(BattleEntityBulletBase& spirit) {
    std::erase(FireSpirits, &spirit);
    UpdateHeroDmgRatio();
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName_Split}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override;

 private:
  void OnEnemyDead(DamageInfo& hit) {
    const EntityTargetable* dead = hit.Targetter.Get();
    if (SkillData.enableDeathBorn && dead && dead->campType != CampType::Defender && dead->BuffLogic &&
        dead->BuffLogic->HaveBuff("Fire") && CanUseSkill())
      TriggerEffect(&hit);
  }
  void OnEnemyHurt(DamageInfo& hit) {
    const EntityTargetable* target = hit.Targetter.Get();
    if (SkillData.enableWildfire && target && target->campType != CampType::Defender &&
        hit.damageType == DamageType::Fire && RollSkillChance(SkillData.wildfireTriggerChance) && CanUseSkill())
      TriggerEffect(&hit);
  }
  void UpdateFireContract(float elapsed) {
    const ContractController* contracts = ContractController::Instance.Get();
    if (!SkillData.enableFireContract || !contracts || !Owner() || !IsReady()) return;
    _fireContractTime += elapsed;
    if (_fireContractTime < SkillData.summonTime) return;
    _fireContractTime = 0;
    constexpr float Around = 3;
    // Counted here, since spirits fired in this frame are not in the list yet.
    const int left = SkillData.fireSpiritLimit - static_cast<int>(FireSpirits.size());
    const int wanted = contracts->GetActiveContractCountByElement(ElementType::Fire) * SkillData.summonNumber;
    for (int i = 0; i < std::min(wanted, left); i++) SpawnFireSpirit(PlaceNear(Owner()->FootPos(), Around));
  }
  static Vec3 PlaceNear(Vec3 center, float around) {
    constexpr float Farthest = 5;
    const Vec3 place = center + Util::EngineRandom.InsideUnitCircle(around);
    return SceneNavigation::Ground().Nearest(place, Farthest).value_or(place) + SpiritHeight;
  }

  void SpawnFireSpirit(Vec3 position) {
    if (!FireFrom(AttachedWeapon(), position)) return;
    if (SkillData.enableFireFairy && SkillData.splitTime > 0)
      SplitFireSpirit(this, GetWeapon(1), position, SkillData.stayDuration, SkillData.splitTime);
    AfterSkillTrigger();
  }
  // Continues after the skill has ended.
  static Task<> SplitFireSpirit(Ref<EnhanceSkillFireSpirit> skill, Ref<Weapon> weapon, Vec3 center, float duration,
                                float splitTime) {
    constexpr float Around = 5;
    for (float left = duration - splitTime; left > 0; left -= splitTime) {
      co_await Delay(splitTime);
      if (!weapon || (skill && !skill->CanUseSkill())) co_return;
      FireFrom(weapon.Get(), PlaceNear(center, Around));
      if (skill) skill->AfterSkillTrigger();
    }
  }

  void UpdateHeroDmgRatio() {
    if (!SkillData.enableSpreadingFlames) return;
    Withdraw();
    Apply(AttributeType::fireDmgRatio, AlgorithmType::plus,
          std::min(SkillData.perAtkTimes * static_cast<float>(FireSpirits.size()), SkillData.maxAtkTimes),
          SourceText());
  }

  std::vector<Ref<BattleEntityBulletBase>> FireSpirits;  // the living ones
  float _fireContractTime = 0;
};
REGISTER(Component, EnhanceSkillFireSpirit);

// Tells the spirits that it fires which skill they belong to.
class FireSpiritWeapon : public BattleEntitySkillWeapon {
 public:
  Ref<EnhanceSkillFireSpirit> enhanceSkillFireSpirit;
  void SetSkillController(EnhanceSkillFireSpirit* skill) { enhanceSkillFireSpirit = skill; }
  void AddFireSpirit(BattleEntityBulletBase& spirit) {
    if (enhanceSkillFireSpirit) enhanceSkillFireSpirit->AddFireSpirit(spirit);
  }
  void RemoveFireSpirit(BattleEntityBulletBase& spirit) {
    if (enhanceSkillFireSpirit) enhanceSkillFireSpirit->RemoveFireSpirit(spirit);
  }
};
REGISTER(Component, FireSpiritWeapon);

void EnhanceSkillFireSpirit::SetUpWeapon(size_t index, Weapon& weapon) {
  Set(weapon, AttributeType::dmgRatio, Scaled(index == 0 ? SkillData.dmgRatio : SkillData.splitDmgRatio));
  weapon.customAttributeDict.Set("stayDuration", SkillData.stayDuration);
  if (auto* own = dynamic_cast<FireSpiritWeapon*>(&weapon)) own->SetSkillController(this);
}

class FireSpirit : public BattleEntityRaycastBullet {
 public:
  void OnShow(Recyclable* userData) override {
    BattleEntityRaycastBullet::OnShow(userData);
    stayDuration = stayTimeElapsed = 0;
    realActive = false;
    fireSpiritWeapon = dynamic_cast<FireSpiritWeapon*>(Weapon());
    if (!fireSpiritWeapon) return Log::Error("FireSpirit必须配FireSpiritWeapon");
    fireSpiritWeapon->AddFireSpirit(*this);
    stayDuration = fireSpiritWeapon->customAttributeDict.Get("stayDuration");
  }
  void OnHide(bool isShutdown) override {
    if (fireSpiritWeapon) fireSpiritWeapon->RemoveFireSpirit(*this);
    BattleEntityRaycastBullet::OnHide(isShutdown);
  }
  void OnUpdate(float elapsed, float realElapsed) override {
    if (stayTimeElapsed < stayDuration) return void(stayTimeElapsed += elapsed);
    if (!std::exchange(realActive, true)) {
      SearchTarget();
      if (!currentTarget) return BulletDisable();
    }
    BattleEntityRaycastBullet::OnUpdate(elapsed, realElapsed);
  }

 private:
  Ref<FireSpiritWeapon> fireSpiritWeapon;
  float stayDuration = 0, stayTimeElapsed = 0;  // seconds
  bool realActive = false;
};
REGISTER(Component, FireSpirit);
}  // namespace
