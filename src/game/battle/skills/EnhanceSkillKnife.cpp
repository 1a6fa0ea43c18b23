#include <algorithm>

#include "base/Contains.h"
#include "base/Random.h"
#include "base/Time.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/skills/EnhanceSkill.h"
#include "game/common/GameUtil.h"

namespace {
struct EnhanceSkillKnifeData : UpgradeSkillDataBase {
  int minBonusGold = 0, maxBonusGold = 0;  // of a bounty; the maximum is excluded
  float knifeTriggerChance = 0;
  int waveTriggerLimit = 0;                              // bounties for hits in a wave
  float perBonusDmgRatioPlus = 0, maxDmgRatioLimit = 0;  // knife damage for each bounty so far, and at most
  float perKnifeCount = 0;                               // bounties for each blade that a new contract asks for
  bool enableHunting = false, enableAccepting = false, enableFrenzy = false;  // hits, contracts, damage
  RECORD_OF(EnhanceSkillKnifeData, UpgradeSkillDataBase, minBonusGold, maxBonusGold, knifeTriggerChance,
            waveTriggerLimit, perBonusDmgRatioPlus, maxDmgRatioLimit, perKnifeCount, enableHunting, enableAccepting,
            enableFrenzy)
};

// Blades that earn money.
class EnhanceSkillKnife : public EnhanceSkillBase<EnhanceSkillKnifeData> {
 public:
  void InitSkill() override {
    _tempWaveHuntingCount = _totalBountyCount = _leftAniQueue = 0;
    EnhanceSkillBase::InitSkill();
    OnHurtEvent.Add(this, [this](DamageInfo* const& hit) { OnEnemyHurt(*hit); });
    OnContractTypeActiveEvent.Add(this, [this](const ContractType& type) { OnContractTypeActive(type); });
  }
  void BattleWaveStart() override {
    EnhanceSkillBase::BattleWaveStart();
    _tempWaveHuntingCount = 0;
  }
  void UpdateSkill(float elapsed) override {
    EnhanceSkillBase::UpdateSkill(elapsed);
    if (Time.paused || _leftAniQueue <= 0 || !BattleHero() || !Util::GameUtil::CanClick("GoldAni", 0.1f)) return;
    _leftAniQueue--;
    ShowNumber(BattleHero()->TopPos(), DamageType::Bounty, 0);
    EntityParticleOnce::CreateParticle("EnhanceBountyCoin", BattleHero()->TopPos());
  }
  void AddGoldAniQueue() { _leftAniQueue++; }

 private:
  void OnEnemyHurt(const DamageInfo& hit) {
    auto has = [&](DamageTag tag) { return Contains(hit.DamageTags, tag); };
    if (!SkillData.enableHunting || !has(DamageTag::Skill) || !has(DamageTag::Knife)) return;
    if (_tempWaveHuntingCount >= SkillData.waveTriggerLimit || !RollSkillChance(SkillData.knifeTriggerChance)) return;
    _tempWaveHuntingCount++;
    Bounty();
  }
  void OnContractTypeActive(ContractType type) {
    if (!SkillData.enableAccepting || !ContractController::Instance) return;
    const int blades = ContractController::Instance->GetElementCountByContract(type, ElementType::Knife);
    const int bounties = CeilToInt(SkillData.perKnifeCount * static_cast<float>(blades));
    for (int i = 0; i < bounties; i++) Bounty();
  }
  void Bounty() {
    _totalBountyCount++;
    const int gold =
        Util::Random.Range(SkillData.minBonusGold, std::max(SkillData.maxBonusGold, SkillData.minBonusGold + 1));
    for (int i = 0; i < gold; i++) AddGoldAniQueue();
    Run().AddGold(gold);
    if (!SkillData.enableFrenzy) return;
    Withdraw();
    Apply(AttributeType::knifeDmgRatio, AlgorithmType::plus,
          std::min(SkillData.perBonusDmgRatioPlus * static_cast<float>(_totalBountyCount), SkillData.maxDmgRatioLimit),
          SourceText());
  }

  int _tempWaveHuntingCount = 0, _totalBountyCount = 0;  // for hits in this wave; all of the battle
  int _leftAniQueue = 0;                                 // coins still to be seen
};
REGISTER(Component, EnhanceSkillKnife);
}  // namespace
