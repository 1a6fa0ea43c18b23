// Effects in the fight itself: shields, healing, explosions, and skills that make others fire.
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "game/battle/actors/BattleEntityDefenderBase.h"
#include "game/battle/entity/BattleEntityAttackerInfo.h"
#include "game/battle/skills/RunShare.h"
#include "game/battle/skills/UpgradeSkill.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"

namespace {
class EffectNone : public EffectSkillBase {};  // for affixes without an effect of their own
REGISTER(Component, EffectNone);

// ---- A shield that takes some hits and comes back after a while

struct AtFieldData {
  int effectCount = 0;     // hits
  float intervalTime = 0;  // seconds
  RECORD(AtFieldData, effectCount, intervalTime)
};
class EffectAtField : public EffectWith<AtFieldData> {
 public:
  Ref<Animator> shieldAnimator;  // knows Show, Hit and Hide
  RECORD_OF(EffectAtField, SkillBase, shieldAnimator)

  void InitSkill() override {
    EffectSkillBase::InitSkill();
    haveShield = false;
    leftShieldCreateTime = 0;
    Play("Hide");
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    const auto data = ReadCustomData();
    maxBlockCount = data.effectCount;
    shieldCreateTime = data.intervalTime;
  }
  bool CanUseSkill() override { return haveShield; }
  void UpdateSkill(float elapsed) override {
    EffectSkillBase::UpdateSkill(elapsed);
    if (haveShield || !currentAffixBean) return;
    leftShieldCreateTime -= elapsed;
    if (leftShieldCreateTime < 0) CreateShield();
  }
  void TriggerEffect(DamageInfo* hit) override {
    if (!hit || !haveShield || hit->IsBlocked) return;
    hit->IsBlocked = true;
    Play("Hit");
    if (--leftBlockCount <= 0) ShieldBreak();
  }

 private:
  void CreateShield() {
    haveShield = true;
    leftBlockCount = maxBlockCount;
    Play("Show");
  }
  void ShieldBreak() {
    haveShield = false;
    leftShieldCreateTime = shieldCreateTime;
    Play("Hide");
  }
  void Play(std::string_view state) const {
    if (shieldAnimator) shieldAnimator->Play(state);
  }
  bool haveShield = false;
  int leftBlockCount = 0, maxBlockCount = 1;
  float leftShieldCreateTime = 0, shieldCreateTime = 20;  // seconds
};
REGISTER(Component, EffectAtField);

// A simpler one without levels: it takes one hit. Its interval runs twice as fast as others.
class SkillMagicShield : public SkillBase {
 public:
  Ref<Node> view;  // seen while it is up
  RECORD_OF(SkillMagicShield, SkillBase, view)

  void InitSkill() override {
    SkillBase::InitSkill();
    SetShield(false);
    if (StateInfo()) StateInfo()->OnBeHittedCallback.Add(this, [this](DamageInfo* const& hit) { Block(*hit); });
  }
  bool CanUseSkill() override { return haveShield; }
  void CreateShield() {
    SetShield(true);
    leftTriggerInterval = triggerInterval;
  }
  void UpdateSkill(float elapsed) override {
    SkillBase::UpdateSkill(elapsed);
    if (haveShield) return;
    leftTriggerInterval -= elapsed;
    if (leftTriggerInterval <= 0) CreateShield();
  }

 private:
  void Block(DamageInfo& hit) {
    if (!CanUseSkill() || hit.IsBlocked) return;
    hit.IsBlocked = true;
    SetShield(false);
    UseSkill();
  }
  void SetShield(bool isUp) {
    haveShield = isUp;
    if (view) view->SetActive(isUp);
  }
  bool haveShield = false;
};
REGISTER(Component, SkillMagicShield);

// ---- An ally for each wave

struct SummonData {
  std::string actorName;
  RECORD(SummonData, actorName)
};
class EffectSummon : public EffectWith<SummonData> {
 public:
  void UpdateSkill(float elapsed) override {
    EffectSkillBase::UpdateSkill(elapsed);
    const bool isDue = currentAffixBean && Owner() && BattleStatus() == BattleStatusType::InBattle;
    if (isDue && !std::exchange(hasCome, true)) Come();
  }
  void BattleWaveEnd() override {
    EffectSkillBase::BattleWaveEnd();
    Leave();
  }
  void RemoveSkill() override {
    Leave();
    EffectSkillBase::RemoveSkill();
  }

 private:
  void Come() {
    constexpr Vec3 Beside{1.2f, 0, 0};
    id = GameEntities().ShowEntity<BattleEntitySummonBase>(
        ReadCustomData().actorName, GameConstant::EntityGroup::Default, nullptr,
        BattleEntityAttackerInfo::Create(Owner()->FootPos() + Beside, Owner()->GetNode().WorldRotation()));
  }
  void Leave() {
    if (std::exchange(hasCome, false)) GameEntities().HideEntity(id);
  }
  bool hasCome = false;
  int id = 0;  // of the last ally, which may be dead
};
REGISTER(Component, EffectSummon);

// ---- Broken buildings explode

struct ExplosionData {
  float explosionRadius = 0, dmgRatio = 0;
  std::string bulletName;
  RECORD(ExplosionData, explosionRadius, dmgRatio, bulletName)
};
class EffectExplosion : public EffectWith<ExplosionData> {
 public:
  std::string ExplosionWeaponName = "SkillWeapon_Default";
  RECORD_OF(EffectExplosion, SkillBase, ExplosionWeaponName)

  void InitSkill() override {
    EffectSkillBase::InitSkill();
    CreateWeapon(ExplosionWeaponName);
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    if (!AttachedWeapon()) return;
    const auto data = ReadCustomData();
    AttachedWeapon()->SetCustomBullet(data.bulletName);
    AttachedWeapon()->attributeHolders[AttributeType::dmgRatio] = data.dmgRatio;
    AttachedWeapon()->attributeHolders[AttributeType::explosionRadius] = data.explosionRadius;
  }
  void OnBuildingBreakEvent(BattleEntityPlaceHolder* slot) override {
    if (!AttachedWeapon() || !slot) return;
    const EntityTargetable* camp = BattleControl::Instance ? BattleControl::Instance->baseCamp.Get() : nullptr;
    AttachedWeapon()->attributeHolders[AttributeType::atk] =
        camp ? static_cast<float>(camp->GetAttributeInt(AttributeType::atk)) : 1;
    AttachedWeapon()->GetNode().SetWorldPosition(slot->GetNode().WorldPosition() + Vec3{0, 0.5f, 0});
    AttachedWeapon()->AttackBySkill();
    AfterSkillTrigger();
  }
};
REGISTER(Component, EffectExplosion);

// ---- Other skills fire once more

struct ExtraTriggerText {
  float triggerInterval = 0;                            // seconds
  SubEntityTypeTag skillType = SubEntityTypeTag::None;  // which skills; none: all
  RECORD(ExtraTriggerText, triggerInterval, skillType)
};
class EffectExtraSkillTrigger : public EffectWith<ExtraTriggerText> {
 public:
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    lastTriggerTime = -1e9;
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    const auto data = ReadCustomData();
    _triggerData = {data.triggerInterval, static_cast<int>(data.skillType)};
  }
  void TriggerEffect(DamageInfo* hit) override {
    if (Time.real - lastTriggerTime < _triggerData.triggerInterval) return;
    lastTriggerTime = Time.real;
    OnExtraSkillRelease.Send(_triggerData, hit);
  }

 private:
  ExtraTriggerData _triggerData;
  double lastTriggerTime = -1e9;  // real time
};
REGISTER(Component, EffectExtraSkillTrigger);

struct ReleaseAutoSkillData {
  int count = 3;          // times
  float interval = 0.1f;  // seconds after each
  RECORD(ReleaseAutoSkillData, count, interval)
};
class EffectReleaseAutoSkill : public EffectWith<ReleaseAutoSkillData> {
 public:
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    isTriggering = false;
  }
  void TriggerEffect(DamageInfo*) override {
    if (!isTriggering && Owner() && !Owner()->IsDead) RealTrigger();
  }

 private:
  Task<> RealTrigger() {
    isTriggering = true;
    ReleaseAutoSkillData data;
    Guarded(AssetName(), [&] { data = ReadCustomData(); });
    std::vector<Ref<Skill>> skills;
    for (Skill* skill : SkillController->GetAutoSkills()) skills.push_back(skill);
    for (int i = 0; i < data.count; i++) {
      for (const Ref<Skill>& skill : skills)
        if (skill) Guarded(skill->AssetName(), [&] { dynamic_cast<IAutoSkill&>(*skill).AutoSkillRelease(); });
      co_await Delay(data.interval);
    }
    isTriggering = false;
  }
  bool isTriggering = false;
};
REGISTER(Component, EffectReleaseAutoSkill);

// ---- Healing, by a share of the owner's health

struct HpRecoverData {
  float recoverRatio = 0;
  RECORD(HpRecoverData, recoverRatio)
};
class EffectHpRecoverRatio : public EffectWith<HpRecoverData> {
 public:
  void TriggerEffect(DamageInfo*) override {
    if (!StateInfo()) return;
    const auto most = static_cast<float>(Owner()->GetAttributeInt(AttributeType::hp));
    Owner()->HpAdd(CeilToInt(recoverRatio * most));
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    recoverRatio = ReadCustomData().recoverRatio;
  }

 private:
  float recoverRatio = 0;
};
REGISTER(Component, EffectHpRecoverRatio);

class EffectHpRecoverRatioOnEnemyDeath : public EffectHpRecoverRatio {  // whatever its condition is
 public:
  void InitSkill() override {
    EffectHpRecoverRatio::InitSkill();
    OnDeadEvent.Add(this, [this](DamageInfo* const& hit) {
      if (hit && hit->Targetter && hit->Targetter->campType != CampType::Defender) TriggerEffect(hit);
    });
  }
};
REGISTER(Component, EffectHpRecoverRatioOnEnemyDeath);

// ---- Stage traps, and buildings while the hero is away

// Adds the value of its level to a number of the battle.
template <class Data, float BattleRunData::* Sum, float Data::* Value>
class RunDataEffect : public EffectWith<Data> {
 public:
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    share.Forget();
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    share.Set(Run().*Sum, this->ReadCustomData().*Value);
  }

 private:
  RunShare share;
};
struct AtkTimesData {
  float ratio = 0.2f;
  RECORD(AtkTimesData, ratio)
};
struct CoolDownReduceData {
  float reduce = 0.2f;
  RECORD(CoolDownReduceData, reduce)
};
class EffectStageTrapAtkTimes
    : public RunDataEffect<AtkTimesData, &BattleRunData::StageTrapAtkTimes, &AtkTimesData::ratio> {};
class EffectStageTrapCoolDownReduce
    : public RunDataEffect<CoolDownReduceData, &BattleRunData::StageTrapCoolDownReduce, &CoolDownReduceData::reduce> {};
REGISTER(Component, EffectStageTrapAtkTimes);
REGISTER(Component, EffectStageTrapCoolDownReduce);

class EffectUnmanned : public EffectSkillBase {
 public:
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    if (!currentAffixBean) return;
    Run().UnmannedAffixBeanList.clear();
    for (const Config::AffixBean& bean : currentAffixBean->TriggeredResName_Ref.at(0)->AffixData)
      Run().UnmannedAffixBeanList.push_back(&bean);
  }
  void OnRemove() override {
    if (BattleRunData::IsValid()) Run().UnmannedAffixBeanList.clear();
  }
};
REGISTER(Component, EffectUnmanned);
}  // namespace
