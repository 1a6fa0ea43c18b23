#include <gmock/gmock.h>

#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using enum AttributeType;

struct TestContract : IContract {
  std::string casts;
  bool CheckCondition(EntityTargetable&) override { return true; }
  bool CheckCondition(EntityTargetable&, DamageInfo&) override { return true; }
  void CastContract(EntityTargetable*, EntityTargetable&) override { casts += "cast "; }
  void CheckHitDown(EntityTargetable&, DamageInfo&) override { casts += "down "; }
};
struct TestContracts : IContractController {
  std::map<ContractType, TestContract> active;
  void AddElements(const std::vector<ElementType>&) override {}
  void RemoveElements(const std::vector<ElementType>&) override {}
  bool IsContractActive(ContractType type) override { return active.contains(type); }
  IContract* GetContract(ContractType type) override { return &active[type]; }
  void Clear() override {}
};

struct DamageTest : BattleFixture {
  TestContracts contracts;
  EntityTargetable& hero = Show("Hero", {2, 0, 0});
  EntityTargetable& enemy = Show("Enemy");
  DamageTest() {
    IContractController::Current = &contracts;
    Set(enemy, hp, 1000);
  }
  int DamageOf(TestHit hit) {
    hit.Attacker = &hero;
    const int before = enemy.hp;
    Hit(enemy, hit);
    return before - enemy.hp;
  }
};
}  // namespace

TEST_F(DamageTest, GoesThroughRatiosAndDefencesInOrder) {
  Set(hero, skillDmgRatio, 0.5f);
  Set(hero, fireDmgRatio, 0.2f);
  Set(enemy, defenseFire, 0.3f);
  Set(enemy, defenseWater, 0.5f);
  Set(enemy, defense, 0.9f);
  EXPECT_EQ(DamageOf({.Damage = 100}), 20);  // no more than 80 % is held back
  EXPECT_EQ(DamageOf({.Damage = 100, .ElementType = {ElementType::Ice}}), 100);
  EXPECT_EQ(DamageOf({.Damage = 100, .CritDmg = 150}), 30);
  EXPECT_EQ(DamageOf({.Damage = 100,
                      .DamageTags = {DamageTag::Skill, DamageTag::Fire, DamageTag::TowerAction},
                      .ElementType = {ElementType::Fire, ElementType::Water}}),
            63);
  Set(enemy, defense, 0.2f);
  Set(enemy, baseDefense, 0.5f);
  EXPECT_EQ(DamageOf({.Damage = 100}), 40);
  Set(enemy, baseDefense, 0);
  Set(enemy, defense, -0.5f);
  EXPECT_EQ(DamageOf({.Damage = 100}), 150);
  EXPECT_EQ(DamageOf({.Damage = 3}), 5);  // 4.5
  EXPECT_EQ(DamageOf({.Damage = 0}), 0);
  EXPECT_EQ(DamageOf({.Damage = -7}), 1);
}

TEST_F(DamageTest, TheElectricContractStrengthensThunder) {
  DamageType shown = DamageType::None;
  Subscription listening = OnHurtEvent.Add([&](DamageInfo* hit) { shown = hit->damageType; });
  EXPECT_EQ(DamageOf({.Damage = 10, .DamageType = DamageType::Thunder}), 10);
  contracts.active[ContractType::Electric];
  EXPECT_EQ(DamageOf({.Damage = 10, .DamageType = DamageType::Thunder}), 13);
  EXPECT_EQ(shown, DamageType::Thunder);
  EXPECT_EQ(DamageOf({.Damage = 10, .DamageTags = {DamageTag::Skill, DamageTag::Thunder}}), 13);  // of a weapon
  EXPECT_EQ(DamageOf({.Damage = 10, .DamageType = DamageType::Fire}), 10);
}

TEST_F(DamageTest, ABlockedHitEndsAtTheShield) {
  std::string heard;
  Subscription subscriptions[] = {
      hero.stateInfo->OnHitCallback.Add([&](DamageInfo*) { heard += "hit "; }),
      hero.stateInfo->OnCritHitCallback.Add([&](DamageInfo*) { heard += "crit "; }),
      enemy.stateInfo->OnBeHittedCallback.Add([&](DamageInfo* hit) { heard += "block ", hit->IsBlocked = true; }),
      OnHurtEvent.Add([&](DamageInfo*) { heard += "hurt "; }),
  };
  EXPECT_EQ(DamageOf({.Damage = 100, .CritDmg = 100}), 0);
  EXPECT_EQ(heard, "crit block ");
  EXPECT_EQ(DamageOf({.Damage = 100, .DamageTags = {DamageTag::Action}}), 0);
  EXPECT_EQ(heard, "crit block hit block ");
  EXPECT_TRUE(battle.numbers.empty());
  EXPECT_FALSE(enemy.IsInImpact);
  enemy.hp = -5;  // the maximum has fallen
  DamageOf({.Damage = 100});
  EXPECT_TRUE(enemy.Available());
}

TEST_F(DamageTest, KillsUnlessACallbackHealsInTime) {
  std::string heard;
  bool isHelped = true;
  Subscription subscriptions[] = {
      enemy.stateInfo->OnBeforeKillCallback.Add([&](DamageInfo*) {
        heard += "before ";
        if (isHelped) enemy.hp = 5;
      }),
      OnHurtEvent.Add([&](DamageInfo*) { heard += "hurt "; }),
      OnDeadEvent.Add([&](DamageInfo* hit) { heard += hit->Targetter == &enemy ? "dead " : "?"; }),
      hero.stateInfo->OnKillCallback.Add([&](DamageInfo*) { heard += "kill "; }),
      enemy.stateInfo->OnBeKilledCallback.Add([&](DamageInfo*) { heard += "killed "; }),
  };
  DamageOf({.Damage = 5000});
  EXPECT_FALSE(enemy.IsDead);
  isHelped = false;
  DamageOf({.Damage = 5000, .Impact = 60});  // flinches first
  EXPECT_EQ(heard, "before hurt before dead kill killed ");
  EXPECT_TRUE(enemy.IsDead && enemy.Available());
  DamageOf({.Damage = 1});
  EXPECT_EQ(battle.numbers.size(), 2u);
  RunSeconds(0.5);
  EXPECT_FALSE(enemy.Available());
}

TEST_F(DamageTest, ADeadActorIsRemovedAlsoWhenItsAggroLogicFails) {
  struct Broken : IActorAggro {
    void SetAggro(Aggro) override {}
    bool CheckNewAggro(Aggro) override { throw std::runtime_error("broken"); }
    EntityTargetable* GetAggroTarget(EntityTargetable&, std::vector<Ref<EntityTargetable>>&) override {
      return nullptr;
    }
    void Clear() override {}
  };
  const auto given = CreateAggroLogic.Get();
  CreateAggroLogic.Set([](EntityTargetable&) -> Pooled<IActorAggro> { return RecyclePool::Take<Broken>(); });
  EntityTargetable& broken = Show("Enemy");
  CreateAggroLogic.Set(given);
  broken.AddTarget(hero);
  Hit(broken, {.Damage = 5000, .Attacker = &hero});
  EXPECT_FALSE(broken.Available());
}

TEST_F(DamageTest, AnActorThatDiesAsTheWaveEndsIsStillRemoved) {
  DamageOf({.Damage = 5000, .Impact = 60});
  battle.BattleStatusType = BattleStatusType::Prepare;
  RunSeconds(0.5);
  EXPECT_FALSE(enemy.Available());
}

TEST_F(DamageTest, ActorsTakeNoDamageBetweenWavesOrWhenHidden) {
  battle.BattleStatusType = BattleStatusType::Prepare;
  EXPECT_EQ(DamageOf({.Damage = 10}), 0);
  battle.BattleStatusType = BattleStatusType::InBattle;
  enemy.SetVisible(false);
  EXPECT_EQ(DamageOf({.Damage = 10}), 0);
  enemy.SetVisible(true);
  EXPECT_EQ(DamageOf({.Damage = 10}), 10);
}

TEST_F(DamageTest, AStrongerBlowReplacesAWeakerStagger) {
  Set(enemy, impactResistance, 10);
  using enum ControlType;
  struct Case {
    float impact;
    int level;
    ControlType control;
    float force;
  };
  // One after the other, each while the one before still lasts.
  for (const Case& c :
       {Case{44, 1, Normal, 0}, Case{500, 1, Normal, 0}, Case{109, 2, Normal, 6.85f}, Case{44, 2, Normal, 6.85f},
        Case{110, 3, Knockback, 8.2f}, Case{109, 3, Knockback, 8.2f}, Case{210, 3, Knockback, 8.2f}}) {
    DamageOf({.Impact = c.impact});
    EXPECT_EQ(enemy.CurrentImpactLevel, c.level) << c.impact;
    EXPECT_EQ(enemy.stateInfo->CurrentControlType, c.control) << c.impact;
    EXPECT_EQ(enemy.thisHitbackForce, (Vec3{0, 0, c.force})) << c.impact;
  }
  RunSeconds(0.45);
  EXPECT_FALSE(enemy.IsInImpact);
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, Normal);
  DamageOf({.Impact = 210});
  EXPECT_EQ(enemy.CurrentImpactLevel, 4);
  EXPECT_EQ(enemy.stateInfo->CurrentControlType, Knockup);
  RunSeconds(1.9);
  EXPECT_TRUE(enemy.IsInImpact);
  RunSeconds(0.3);
  EXPECT_FALSE(enemy.IsInImpact);
}

TEST_F(DamageTest, AFrozenActorDoesNotStaggerAndGoesAtOnce) {
  enemy.stateInfo->AddControlType(ControlType::Freeze);
  DamageOf({.Damage = 1, .Impact = 60});
  EXPECT_FALSE(enemy.IsInImpact);
  DamageOf({.Damage = 5000, .Impact = 60});
  EXPECT_FALSE(enemy.Available());
}

TEST_F(DamageTest, PulsesOnceForEachFlightAndOverloadsOnHitsButItsOwn) {
  TestContract &pulse = contracts.active[ContractType::Pulse], &flow = contracts.active[ContractType::FlowPulse];
  DamageOf({.Impact = 300, .DamageTags = {DamageTag::TowerAction}});
  RunSeconds(1.5);
  EXPECT_EQ(flow.casts, "down cast ");
  EXPECT_EQ(pulse.casts, "");
  TestContract& overload = contracts.active[ContractType::OverLoad];
  DamageOf({.Damage = 1});
  DamageOf({.Damage = 1, .DamageType = DamageType::OverLoad});
  EXPECT_EQ(overload.casts, "cast ");
}
