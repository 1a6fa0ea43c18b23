#include <algorithm>

#include "base/Random.h"
#include "engine/navigation/Walkers.h"
#include "game/battle/skills/EnhanceSkill.h"

namespace {
constexpr Vec3 BallHeight{0, 0.5f, 0};

struct SecondaryExpSkillData : UpgradeSkillDataBase {
  float expRatio = 0;                   // of the wave's experience, at most in one ball
  int maxSecondaryExpBallsPerWave = 0;  // further ones are worth nothing
  bool enableAutoLightPickup = false;   // one near the hero every autoPickupInterval seconds
  float autoPickupInterval = 0;
  bool enableLightDance = false;   // experience charges the weapon
  float attackDamageBonus = 0;     // of a charged attack
  int maxStackLayers = 0;          // charged attacks at once
  bool enableLightReload = false;  // one where a bullet of the experience skill hits
  float reloadTriggerChance = 0;
  bool enableLightMultiplier = false;  // one beside a common ball
  float multiplierChance = 0;
  bool enableLightEssence = false;  // they are worth more
  float essenceExpBonus = 0;
  RECORD_OF(SecondaryExpSkillData, UpgradeSkillDataBase, expRatio, maxSecondaryExpBallsPerWave, enableAutoLightPickup,
            autoPickupInterval, enableLightDance, attackDamageBonus, maxStackLayers, enableLightReload,
            reloadTriggerChance, enableLightMultiplier, multiplierChance, enableLightEssence, essenceExpBonus)
};

// Extra balls of experience, out of a budget for each wave.
class EnhanceSkillSecondaryExp : public EnhanceSkillBase<SecondaryExpSkillData> {
 public:
  void InitSkill() override {
    autoPickupTimer = 0;
    lightDanceStackCount = 0;
    EnhanceSkillBase::InitSkill();
    OnWaveStart();  // the card may come in the middle of a wave
    GetExpEvent.Add(this, [this] { AddLightDanceBuff(); });
    NormalExpBallGeneratedEvent.Add(this, [this](const Vec3& place) {
      if (SkillData.enableLightMultiplier && RollSkillChance(SkillData.multiplierChance)) SpawnSecondaryExpBall(place);
    });
    OnHurtEvent.Add(this, [this](DamageInfo* const& hit) { OnMagicBulletHit(*hit); });
  }
  void BattleWaveStart() override {
    EnhanceSkillBase::BattleWaveStart();
    OnWaveStart();
  }
  void UpdateSkill(float elapsed) override {
    EnhanceSkillBase::UpdateSkill(elapsed);
    if (!SkillData.enableAutoLightPickup || !Owner() || !IsReady()) return;
    autoPickupTimer += elapsed;
    if (autoPickupTimer < SkillData.autoPickupInterval) return;
    autoPickupTimer = 0;
    const Vec3 place = Owner()->FootPos() + Util::EngineRandom.InsideUnitCircle(2);
    SpawnSecondaryExpBall(SceneNavigation::Ground().Nearest(place, 3).value_or(place) + BallHeight);
  }

 private:
  void OnWaveStart() {
    currentWaveSecondaryExpCount = 0;
    currentWaveSecondaryExpTotal = 0;
    const float exp = BattleControl::Instance ? BattleControl::Instance->BattleModeLogic->GetWaveExp() : 0;
    if (exp > 0) currentWaveTotalExp = exp;
  }
  // The budget is shared out evenly over the balls that may still come.
  float CalculateSecondaryExpValue() const {
    constexpr float Budget = 0.6f;  // of the wave's experience
    const int left = SkillData.maxSecondaryExpBallsPerWave - currentWaveSecondaryExpCount;
    const float rest = Budget * currentWaveTotalExp - currentWaveSecondaryExpTotal;
    if (left <= 0 || rest <= 0) return 0;
    const float value = std::min(rest / static_cast<float>(left), currentWaveTotalExp * SkillData.expRatio);
    return SkillData.enableLightEssence ? value * (1 + SkillData.essenceExpBonus) : value;
  }
  void SpawnSecondaryExpBall(Vec3 place, bool hasExpValue = true) {
    const float value = hasExpValue ? CalculateSecondaryExpValue() : 0;
    if (value > 0) {
      currentWaveSecondaryExpCount++;
      currentWaveSecondaryExpTotal += value;
    }
    CreateLoot(value > 0 ? "EntityLootSecondaryExp" : "EntityLootSecondaryExpNoExp", value, place, false);
    AfterSkillTrigger();
  }
  void OnMagicBulletHit(const DamageInfo& hit) {
    const bool isOfSkill = hit.attackWeapon && hit.attackWeapon->equipName.find("SkillExpBullet") != std::string::npos;
    if (SkillData.enableLightReload && hit.Attacker && isOfSkill && hit.Targetter &&
        RollSkillChance(SkillData.reloadTriggerChance))
      SpawnSecondaryExpBall(hit.Targetter->FootPos() + BallHeight);
  }
  void AddLightDanceBuff() {
    if (!SkillData.enableLightDance || !IsReady()) return;
    lightDanceStackCount = std::min(lightDanceStackCount + 1, SkillData.maxStackLayers);
    if (BattleEntityWeaponBase* weapon = BattleHero()->AttachedWeapon.Get())
      weapon->AddSpecialActionCount(lightDanceStackCount, SkillData.attackDamageBonus);
  }

  float currentWaveTotalExp = 0, currentWaveSecondaryExpTotal = 0;
  int currentWaveSecondaryExpCount = 0;
  int lightDanceStackCount = 0;  // grows with each gain of experience
  float autoPickupTimer = 0;     // seconds
};
REGISTER(Component, EnhanceSkillSecondaryExp);
}  // namespace
