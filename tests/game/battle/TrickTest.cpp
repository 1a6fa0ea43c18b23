// Tricks of common enemies.
#include <gtest/gtest.h>

#include "game/battle/entity/ActorMovement.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/RealBattle.h"

namespace {
struct TrickTest : testing::Test, RealContent {
  RealBattle battle;
};
}  // namespace

TEST_F(TrickTest, AWobblebottleBurstsASecondAfterItFellAsleep) {
  EntityTargetable& hero = battle.Hero();
  std::vector<std::string> hurt;
  struct : Referable {
  } listener;
  OnHurtEvent.Add(&listener, [&](DamageInfo* const& hit) {
    if (hit->attackWeapon && hit->attackWeapon->AssetName() == "LastBlow_HotBottle")
      hurt.push_back(hit->Targetter->ActorName);
  });
  for (bool walksAway : {false, true}) {
    const Vec3 place = hero.FootPos() + Vec3{1.5f, 0, 0};
    EntityTargetable& bottle = battle.Send("Enemy_HotBottle", place);
    battle.Send("Enemy_Bedpost", place + Vec3{1, 0, 0});
    battle.Fell(bottle);
    battle.Play(0.8);
    EXPECT_EQ(hurt, std::vector<std::string>{}) << "there is time to step back";
    if (walksAway) hero.GetNode().Get<CharacterControllerMovement>()->SetPosition(place - Vec3{5, 0, 0});
    battle.Play(0.6);
    std::ranges::sort(hurt);
    EXPECT_EQ(hurt, walksAway ? std::vector<std::string>{"Enemy_Bedpost"}
                              : (std::vector<std::string>{"Enemy_Bedpost", "TestPlayer"}));
    hurt.clear();
    battle.control->TestKillAllEnemy();
  }
}

TEST_F(TrickTest, ATicktockHurriesOthersUntilItSleeps) {
  const Vec3 place = battle.Hero().FootPos() + Vec3{9, 0, 0};
  EntityTargetable& pillow = battle.Send("Enemy_Pillowfoot", place);
  const float usual = pillow.GetAttribute(AttributeType::moveSpeed);
  EntityTargetable& tick = battle.Send("Enemy_TickTock", place + Vec3{1, 0, 0});
  const float alone = tick.GetAttribute(AttributeType::moveSpeed);
  battle.Play(1);
  EXPECT_GT(pillow.GetAttribute(AttributeType::moveSpeed), 1.3f * usual);
  EXPECT_EQ(tick.GetAttribute(AttributeType::moveSpeed), alone);
  battle.Fell(tick);
  battle.Play(1);
  EXPECT_EQ(pillow.GetAttribute(AttributeType::moveSpeed), usual);
}

TEST_F(TrickTest, AShiverglobeFreezesTowersForAWhile) {
  using enum ControlType;
  EntityTargetable& tower = battle.Build(PlaceHolderType::Tower, "Tower_Cannon_1");
  const Ref<EntityActorStateInfo> state = tower.stateInfo;
  auto freeze = [&] {
    EntityTargetable& globe = battle.Send("Enemy_Shiverglobe", tower.FootPos() + Vec3{0, 0, 5});
    globe.hp = globe.maxHp = 1'000'000;
    for (int i = 0; i < 50 && state->CurrentControlType != Freeze; i++) battle.Play(0.1);
    EXPECT_EQ(state->CurrentControlType, Freeze);
    GameEntities().HideEntity(&globe);
  };
  freeze();
  battle.Play(3);
  EXPECT_EQ(state->CurrentControlType, Normal);
  freeze();
  tower.DirectDead();  // its slot keeps the state for the next tower
  battle.Play(3);
  EXPECT_TRUE(!state || state->CurrentControlType == Normal);
}

TEST_F(TrickTest, SocksComeOutOfAHamperlump) {
  auto socks = [&] {
    std::vector<Ref<EntityTargetable>> found;
    for (const auto& [id, enemy] : battle.control->EnemyDicts())
      if (enemy && enemy->ActorName == "Enemy_Oddsock") found.push_back(enemy);
    return found;
  };
  const Vec3 place = battle.Hero().FootPos() + Vec3{9, 0, 0};
  const int& killed = BattleRunData::Instance().enemiesTotalKilled;
  battle.Fell(battle.Send("Enemy_Hamperlump", place));
  EXPECT_GE(battle.control->EnemyCount(), 3) << "the wave waits for them while they load";
  battle.Play(0.5);
  EXPECT_EQ(socks().size(), 3);
  const int before = killed;
  for (const auto& sock : socks()) sock->DirectDead();
  EXPECT_EQ(killed, before) << "the basket has counted for them";

  battle.Send("Enemy_Hamperlump", place);
  battle.control->TestKillAllEnemy();
  battle.Play(0.5);
  EXPECT_TRUE(socks().empty()) << "only a hit lets them out";
}

TEST_F(TrickTest, AnEnemyWithoutExperienceStillCounts) {
  auto& row = const_cast<Config::EnemyExpWeight&>(Tables::TbEnemyExpWeight.Get("Enemy_Pillowfoot"));
  const int weight = std::exchange(row.ExpWeight, 0), before = BattleRunData::Instance().enemiesTotalKilled;
  battle.Fell(battle.Send("Enemy_Pillowfoot", battle.Hero().FootPos() + Vec3{9, 0, 0}));
  EXPECT_EQ(BattleRunData::Instance().enemiesTotalKilled, before + 1);
  row.ExpWeight = weight;
}

TEST_F(TrickTest, TheLightOfALightfingerStopsTwelveHits) {
  EntityTargetable& thief = battle.Send("Enemy_Lightfinger", battle.Hero().FootPos() + Vec3{30, 0, 0});
  battle.Play(0.2);
  auto isHurt = [&] {
    const int before = thief.hp;
    auto hit = DamageInfo::Create(nullptr, &thief);
    hit->Damage = 1;
    thief.TakeDamage(std::move(hit));
    return thief.hp < before;
  };
  for (int i = 1; i <= 12; i++) EXPECT_FALSE(isHurt()) << i;
  EXPECT_TRUE(isHurt());
}
