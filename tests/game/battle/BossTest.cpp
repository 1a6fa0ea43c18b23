// Special abilities of bosses.
#include <gtest/gtest.h>

#include "game/battle/entity/ActorMovement.h"
#include "tests/game/battle/RealBattle.h"

namespace {
struct BossTest : testing::Test, RealContent {};
}  // namespace

// The hero stands close and walks away 0.3 seconds after each blow begins. The boss stays where the sign lies. Cold
// Feet strike only the lamp.
TEST_F(BossTest, HeavyBlowsCanBeWalkedOutOf) {
  for (const char* name : {"Boss_Bolster", "Boss_Quilt", "Boss_Kettle", "Boss_Twelve", "Boss_Laundry"}) {
    RealBattle battle;
    EntityTargetable& hero = battle.Hero();
    EntityTargetable& boss = battle.Send(name, {6, 0, 0});
    int blows = 0, hits = 0;
    struct : Referable {
    } listener;
    OnHurtEvent.Add(&listener,
                    [&](DamageInfo* const& hit) { hits += hit->Targetter == &hero && hit->Attacker == &boss; });
    constexpr float Step = 0.02f, Speed = 4.2f, Reaction = 0.3f;
    float begun = 0, followed = 0;
    Vec3 place;
    for (float t = 0; t < 30; t += Step) {
      for (EntityTargetable* one : {&boss, &hero}) one->HpAddRatio(1);
      const Vec3 toMiddle = (boss.FootPos() * -1).OnGround().Normalized();
      auto& movement = *hero.GetNode().Get<CharacterControllerMovement>();
      if (!boss.AttachedWeapon->IsAttacking) {
        movement.SetPosition(boss.FootPos() + toMiddle * (boss.ActorRadius + 0.8f));
        begun = t;
        place = boss.FootPos();
      } else if (t - begun > Reaction) {
        movement.SetPosition(hero.FootPos() +
                             (hero.FootPos() - boss.FootPos()).OnGround().Normalized() * (Speed * Step));
      }
      blows += t - begun > 0 && t - begun < 1.5f * Step;
      if (boss.AttachedWeapon->IsAttacking) followed = std::max(followed, Distance(boss.FootPos(), place));
      battle.Play(Step / 2);
    }
    EXPECT_GE(blows, 5) << name;
    EXPECT_EQ(hits, 0) << name;
    EXPECT_LT(followed, 0.3f) << name;  // metres; braking takes some
  }
}

// Two hits are enough to put the hero to sleep.
TEST_F(BossTest, NightWarnsBeforeItThrowsAStar) {
  RealBattle battle;
  EntityTargetable& hero = battle.Hero();
  EntityTargetable& night = battle.Send("Boss_Night", hero.FootPos() + Vec3{3, 0, 0});
  const Node* warning = night.GetNode().Find("modelTrans/warning");
  ASSERT_TRUE(warning);
  int hits = 0;
  double warned = 0;
  struct : Referable {
  } listener;
  OnHurtEvent.Add(&listener, [&](DamageInfo* const& hit) {
    if (hit->Targetter != &hero || hit->Attacker != &night) return;
    EXPECT_GE(std::exchange(warned, 0), 0.9);
    hits++;
  });
  constexpr double Step = 0.02;
  for (double t = 0; t < 20; t += Step) {
    for (EntityTargetable* one : {&night, &hero}) one->HpAddRatio(1);
    battle.Play(Step);
    if (warning->IsActiveInTree()) warned += Step;
  }
  EXPECT_GE(hits, 5);
}

// An enemy stuck on a rug, out of sight of the towers, would keep the battle from ending.
TEST_F(BossTest, TheSlowestOneGetsAcrossARug) {
  RealBattle battle("Stage_Tower");
  const Vec3 rug = battle.Build(PlaceHolderType::SlowTrap, "SlowTrap_Rug").FootPos();
  EntityTargetable& night = battle.Send("Boss_Night", rug + Vec3{4, 0, 0.5f});
  for (int t = 0; t < 40 && night.FootPos().x > rug.x - 2; t++) night.HpAddRatio(1), battle.Play(1);
  EXPECT_LT(night.FootPos().x, rug.x - 2);
}
