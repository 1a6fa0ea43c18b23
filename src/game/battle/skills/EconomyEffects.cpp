// Effects on gold, prices and hands of cards. They set numbers of the battle; what a skill has set stays when it goes.
#include "base/Random.h"
#include "game/battle/skills/EffectSkill.h"
#include "game/battle/skills/RunShare.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"

namespace {
void DropCoins(int count, Vec3 place, float spread = 0) {
  for (int i = 0; i < count; i++)
    CreateLoot("Loot_coin", 1, place + (spread > 0 ? Util::EngineRandom.OnUnitCircle(spread) : Vec3{}), true);
}

// ---- Gold

struct AnoWalletData {
  int min = 0, max = 0;  // coins; fewer than `max`, unless both are the same
  RECORD(AnoWalletData, min, max)
};
class EffectAnoWallet
    : public EffectWith<AnoWalletData> {  // pays once for each level and battle, however many there are
 public:
  void OnAdd() override {
    std::any& paid = Run().AffixEffectData[AssetName()];
    const int* level = std::any_cast<int>(&paid);
    if ((level && *level >= effectSkillLevel) || !BattleHero()) return;
    const auto data = ReadCustomData();
    DropCoins(Util::Random.Range(data.min, std::max(data.max, data.min + 1)), BattleHero()->FootPos());
    paid = effectSkillLevel;
  }
};
REGISTER(Component, EffectAnoWallet);

struct GoldData {
  int gold = 0;
  RECORD(GoldData, gold)
};
class EffectDirectAddGold : public EffectWith<GoldData> {
 public:
  void OnAdd() override { Run().AddGold(ReadCustomData().gold); }
};
REGISTER(Component, EffectDirectAddGold);

class EffectContractGold : public EffectWith<GoldData> {
 public:
  void TriggerEffect(DamageInfo*) override {
    if (BattleHero()) DropCoins(ReadCustomData().gold, BattleHero()->FootPos(), 0.5f);
  }
};
REGISTER(Component, EffectContractGold);

struct GoldenTouchData {
  float dropRate = 0;  // 0 to 1
  int coinNumber = 1;
  RECORD(GoldenTouchData, dropRate, coinNumber)
};
class EffectGoldenTouch : public EffectWith<GoldenTouchData> {
 public:
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    data = ReadCustomData();
  }
  void OnEnemyDeadEvent(Vec3 place) override {
    dropGoldPos = place;
    TriggerEffect(nullptr);
  }
  void TriggerEffect(DamageInfo*) override {
    if (Util::Random.RandomRoll(data.dropRate * GetTriggerChanceCorrectionFactor()))
      DropCoins(data.coinNumber, dropGoldPos);
  }

 private:
  Vec3 dropGoldPos;
  GoldenTouchData data;
};
REGISTER(Component, EffectGoldenTouch);

// ---- New hands of cards

struct DiceData {
  int freeCount = 0;
  RECORD(DiceData, freeCount)
};
class EffectDice : public EffectWith<DiceData> {
 public:
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    Run().hands.OnceFreeRefreshCount = ReadCustomData().freeCount;
  }
};
REGISTER(Component, EffectDice);

struct FreeRefreshData {
  int SkillFreeRefreshCount = 0, BuildingFreeRefreshCount = 0;
  RECORD(FreeRefreshData, SkillFreeRefreshCount, BuildingFreeRefreshCount)
};
class EffectFreeRefresh : public EffectWith<FreeRefreshData> {
 public:
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    const auto data = ReadCustomData();
    Run().hands.TotalSkillFreeRefreshCount += data.SkillFreeRefreshCount;
    Run().hands.TotalBuildingFreeRefreshCount += data.BuildingFreeRefreshCount;
  }
};
REGISTER(Component, EffectFreeRefresh);

struct RefreshPriceData {
  float discount = 0.2f;
  RECORD(RefreshPriceData, discount)
};
class EffectRefreshPrice : public EffectWith<RefreshPriceData> {
 public:
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    discount.Forget();
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    discount.Set(Run().hands.RefreshPriceDiscount, -ReadCustomData().discount);
    ::CoinChangeEvent.Send();
  }

 private:
  RunShare discount;
};
REGISTER(Component, EffectRefreshPrice);

// ---- Buildings

struct SimpleBuildData {
  int chooseCount = 2;     // cards to choose from
  float discount = 0.2f;   // of each upgrade
  int effectiveCount = 5;  // steps of building until it ends
  RECORD(SimpleBuildData, chooseCount, discount, effectiveCount)
};
class EffectSimpleBuild : public EffectWith<SimpleBuildData> {
 public:
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    discount.Forget();
    OnBuildingCardChoose.Add(this, [this](const bool&) { CountDown(); });
  }
  void RefreshSkillData() override {
    EffectSkillBase::RefreshSkillData();
    const auto data = ReadCustomData();
    discount.Set(Run().BuildingUpgradeCostDiscount, -data.discount);
    Run().hands.BuildingUpgradeChooseCount = data.chooseCount;
    leftEffectiveCount = data.effectiveCount;
    ::CoinChangeEvent.Send();
  }

 private:
  // Its end is that of all such discounts.
  Task<> CountDown() {
    co_await Delay(1);  // the cards of this step are still to be dealt
    if (--leftEffectiveCount != 0) co_return;
    Run().BuildingUpgradeCostDiscount = 1;
    Run().hands.BuildingUpgradeChooseCount = 3;
    discount.Forget();
    ::CoinChangeEvent.Send();
  }
  RunShare discount;
  int leftEffectiveCount = 0;
};
REGISTER(Component, EffectSimpleBuild);

class EffectEngineer : public EffectSkillBase {  // the next upgrades cost nothing
 public:
  int totalSelectionCount = 3;
  RECORD_OF(EffectEngineer, SkillBase, totalSelectionCount)
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    OnBuildingCardChoose.Add(this, [this](const bool& isFree) {
      if (isFree && currentAffixBean) TriggerEffect(nullptr);
    });
  }
  void OnAdd() override { SetLeft(totalSelectionCount); }
  void TriggerEffect(DamageInfo*) override { SetLeft(leftCount - 1); }

 private:
  void SetLeft(int count) {
    leftCount = count;
    Run().IsFreeUpgradeBuilding = leftCount > 0;
    ::CoinChangeEvent.Send();
  }
  int leftCount = 0;
};
REGISTER(Component, EffectEngineer);

// ---- Level-ups

class EffectSelection : public EffectSkillBase {  // two cards at each of the next levels, but no choice
 public:
  int totalSelectionCount = 3;
  RECORD_OF(EffectSelection, SkillBase, totalSelectionCount)
  void InitSkill() override {
    EffectSkillBase::InitSkill();
    OnLevelUpChooseFinish.Add(this, [this] {
      if (currentAffixBean) TriggerEffect(nullptr);
    });
  }
  void OnAdd() override { SetLeft(totalSelectionCount); }
  void TriggerEffect(DamageInfo*) override { SetLeft(leftCount - 1); }

 private:
  void SetLeft(int count) {
    leftCount = count;
    Run().hands.LevelUpCardCount = leftCount > 0 ? 1 : 3;
    Run().hands.LevelUpOnceChooseCount = leftCount > 0 ? 2 : 1;
  }
  int leftCount = 0;
};
REGISTER(Component, EffectSelection);

struct CardData {
  int cardId = 0;
  RECORD(CardData, cardId)
};
class EffectRelicCard : public EffectWith<CardData> {  // a card for as long as the effect is there
 public:
  void OnAdd() override {
    cardId = ReadCustomData().cardId;
    cardType = Tables::TbCardDataBase.Get(cardId).CardType;
    if (Holder()) Holder()->AddCard(cardId, cardType);
  }
  void RemoveSkill() override {
    if (cardId && Holder()) Holder()->RemoveCard(cardId, cardType);
    // The holder keeps relics: taking the heirloom off and on again would add up.
    if (cardId && SkillController && cardType == CardType::Relic) SkillController->RemoveRelic(cardId);
    cardId = 0;
    EffectSkillBase::RemoveSkill();
  }

 private:
  EntityAffixHolderInfo* Holder() const { return SkillController ? SkillController->affixHolder.Get() : nullptr; }
  int cardId = 0;
  CardType cardType = CardType::None;
};
REGISTER(Component, EffectRelicCard);
}  // namespace
