#include <gmock/gmock.h>

#include "game/battle/bullets/BattleEntityBullet.h"
#include "game/battle/weapons/MeleeWeapon.h"
#include "game/battle/weapons/SkillWeapon.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using testing::ElementsAre;

// Towers come with a gun; a test may give other actors a sword or a wand. Bullets fly where the muzzle looks.
struct WeaponTest : BattleFixture {
  Config::RangeActionData shot{.BulletName = "Pea",
                               .DmgRatio = 1,
                               .AttackRadius = 20,
                               .InitialSpeed = 20,
                               .CoolDown = 10,
                               .RotateSpeed = 3600,
                               .ClipNumber = 1,
                               .MuzzleNumber = 1,
                               .MuzzleRandomType = LoopType::Restart,
                               .DefaultUnlock = true,
                               .Weight = 1};
  Config::MeleeActionData cut{
      .DefaultUnlock = true, .Weight = 1, .DmgRatio = 1.5f, .CoolDown = 1, .AttackTime = 0.5f, .AttackRadius = 2};
  Config::BulletInfo pea{.BulletName = "Pea", .BulletRadius = 0.1f, .LifeTime = 5, .HitGround = true};
  std::vector<Config::RangeActionData> moreShots;

  WeaponTest() {
    content.Write("Gun.tree",
                  "- Gun\n  BattleEntityRangeWeaponBase weaponRootTrans=root muzzleTrans=root/muzzle\n"
                  "  - root at=(0,1,0)\n    - muzzle at=(0,0,0.6)\n");
    content.Write("Wand.tree",
                  "- Wand\n  BattleEntitySkillWeapon weaponRootTrans=root muzzleTrans=root/muzzle\n"
                  "  - root at=(0,1,0)\n    - muzzle at=(0,0,0.6)\n");
    content.Write("Sword.tree",
                  "- Sword\n  BattleEntityMeleeWeaponBase\n  WeaponBlade\n"
                  "  SphereCollider radius=1 center=(0,1,1.5) isTrigger=true hears=[targetable]\n");
    content.Write("Pea.tree", "- Pea\n  BattleEntityRaycastBullet\n");
    Content::Open(content.path);
  }
  void Begin() {
    Config::ActorBaseInfo tower = Row("Tower", CampType::Defender), enemy = Row("Enemy", CampType::Attacker);
    tower.DefaultWeapon = "Gun";
    GiveRows({tower, enemy, Row("Hero", CampType::Defender)});
    tables.Set(Tables::TbWeaponBaseInfo,
               std::vector<Config::WeaponBaseInfo>{
                   {.WeaponName = "Gun"}, {.WeaponName = "Wand"}, {.WeaponName = "Sword", .Atk = 5}});
    std::vector<Config::RangeActionData> shots{shot};
    shots.insert(shots.end(), moreShots.begin(), moreShots.end());
    tables.Set(Tables::TbRangeActionInfo, std::vector<Config::RangeActionInfo>{{"Gun", shots}, {"Wand", {shot}}});
    tables.Set(Tables::TbMeleeActionInfo, std::vector<Config::MeleeActionInfo>{{"Sword", {cut}}});
    tables.Set(Tables::TbBulletInfo, std::vector<Config::BulletInfo>{pea});
  }

  struct Pea {
    double at;  // seconds after the attack has begun
    float x;    // where it left, to the right of the muzzle
    float yaw;
  };
  // Fires once at a distant enemy, and returns the bullets.
  std::vector<Pea> Fire() {
    Begin();
    EntityTargetable& tower = Show("Tower");
    EntityTargetable& enemy = Show("Enemy", {0, 0, 15});
    std::vector<Pea> peas;
    double begun = 0;
    auto start = OnWeaponStartAttack.Add([&](BattleEntityWeaponBase*) { begun = Time.game; });
    auto arrivals = ShowEntitySuccess.Add([&](EntityLogic& entity) {
      auto* bullet = dynamic_cast<BattleEntityBulletBase*>(&entity);
      if (!bullet) return;
      const BulletValues& info = *bullet->bulletInfoFromWeapon;
      float yaw = Quat::LookRotation(info.launchDir).Euler().y;
      peas.push_back({Time.game - begun - FrameSeconds, info.firePos.x, yaw > 180 ? yaw - 360 : yaw});
    });
    tower.currentTarget = &enemy;
    RunSeconds(4);
    return peas;
  }
};
}  // namespace

TEST_F(WeaponTest, AVolleyKeepsItsTimes) {
  shot.ClipNumber = 5, shot.FireDelay = 0.2f, shot.StartDelay = 0.1f;
  std::vector<Pea> peas = Fire();
  ASSERT_EQ(peas.size(), 5u);
  for (int i = 0; i < 5; i++) EXPECT_NEAR(peas[i].at, 0.1 + 0.2 * i, 2 * FrameSeconds) << i;
}

TEST_F(WeaponTest, MuzzlesTakeTurns) {
  struct {
    LoopType order;
    int muzzles;
    std::vector<float> places;  // in muzzle intervals from the middle
  } cases[] = {{LoopType::Restart, 3, {-1, 0, 1, -1, 0, 1}},
               {LoopType::Yoyo, 3, {-1, 0, 1, 0, -1, 0}},
               {LoopType::Yoyo, 1, {0, -1, 1, -1, 1, -1}},
               {LoopType::Restart, 4, {-1.5f, -0.5f, 0.5f, 1.5f, -1.5f, -0.5f}}};
  for (const auto& [order, muzzles, places] : cases) {
    shot.ClipNumber = 6, shot.MuzzleNumber = muzzles, shot.MuzzleRandomType = order, shot.MuzzleInterval = 0.1f;
    std::vector<float> found;
    for (const Pea& pea : Fire()) found.push_back(pea.x / 0.1f);
    EXPECT_THAT(found, testing::Pointwise(testing::FloatNear(0.01f), places));
    GameEntities().HideAllEntity();
    RunFrames(2);
  }
}

TEST_F(WeaponTest, AWeaponForManyTargetsAimsAtEachInTurn) {
  content.Write("Gun.tree",
                "- Gun\n  MultiTargetRangeWeapon weaponRootTrans=root muzzleTrans=root/muzzle\n"
                "  - root at=(0,1,0)\n    - muzzle at=(0,0,0.6)\n");
  Content::Open(content.path);
  shot.ClipNumber = 5, shot.StartDelay = 0.1f;
  std::vector<EntityTargetable*> targets;
  auto arrivals = ShowEntitySuccess.Add([&](EntityLogic& entity) {
    if (auto* bullet = dynamic_cast<BattleEntityBulletBase*>(&entity))
      targets.push_back(bullet->bulletInfoFromWeapon->target.Get());
  });
  for (LoopType order : {LoopType::Restart, LoopType::Yoyo, LoopType::None}) {  // the same with a single muzzle
    shot.MuzzleRandomType = order;
    Begin();
    EntityTargetable& tower = Show("Tower");
    std::vector<EntityTargetable*> enemies;
    for (float x : {-2.f, 0.f, 2.f}) enemies.push_back(&Show("Enemy", {x, 0, 15}));
    for (EntityTargetable* enemy : enemies) tower.AddTarget(*enemy);
    tower.currentTarget = enemies[0];
    RunSeconds(1);
    ASSERT_EQ(targets.size(), 5u) << WriteText(order);
    EXPECT_THAT(std::vector(targets.begin(), targets.begin() + 3), testing::UnorderedElementsAreArray(enemies));
    EXPECT_THAT(std::vector(targets.begin() + 3, targets.end()), ElementsAre(targets[0], targets[1]));
    targets.clear();
    GameEntities().HideAllEntity();
    RunFrames(2);
  }
}

TEST_F(WeaponTest, AnEvenSpreadCoversItsAngle) {
  shot.ClipNumber = 5, shot.SpreadSwitch = shot.AverageSpread = true, shot.SpreadAngle = {0, 90, 0};
  std::vector<float> yaws;
  for (const Pea& pea : Fire()) yaws.push_back(pea.yaw);
  EXPECT_THAT(yaws, testing::Pointwise(testing::FloatNear(0.1f), {-45.f, -22.5f, 0.f, 22.5f, 45.f}));
}

TEST_F(WeaponTest, BulletsFlyToTheirTargetAndHurtIt) {
  for (float gravity : {0.f, 9.81f}) {
    shot.Gravity = gravity, shot.BallisticType = BallisticType::PROJECTILE_NO_TRACKING_WITH_GRAVITY;
    Begin();
    EntityTargetable& tower = Show("Tower");
    EntityTargetable& enemy = Show("Enemy", {4, 0, 9});
    tower.currentTarget = &enemy;
    RunSeconds(2);
    EXPECT_EQ(enemy.hp, 40) << gravity;
    EXPECT_EQ(tower.hp, 50) << gravity;
    GameEntities().HideAllEntity();
    RunFrames(2);
  }
}

TEST_F(WeaponTest, ABulletWithoutATargetFindsOne) {
  Begin();
  EntityTargetable& tower = Show("Tower");
  EntityTargetable& enemy = Show("Enemy", {4, 0, 9});
  RunFrames(2);
  ASSERT_TRUE(tower.AttachedWeapon);
  GameEntities().ShowEntity<BattleEntityRaycastBullet>(
      "Pea", "Default", {},
      BattleEntityBulletInfo::Create({.weapon = tower.AttachedWeapon,
                                      .attackerCampType = CampType::Defender,
                                      .firePos = {0, 1, 1},
                                      .launchDir = {0, 0, 20},
                                      .enableTracking = true,
                                      .trackingStrength = 100,
                                      .searchRadius = 20,
                                      .dmg = 10,
                                      .action = &shot}));
  RunSeconds(2);
  EXPECT_EQ(enemy.hp, 40);
}

// A long frame must not make it turn more coarsely: it would pass its target, or strike others on the way.
TEST_F(WeaponTest, ABulletTurnsAsOftenOnASlowDevice) {
  Begin();
  EntityTargetable& tower = Show("Tower");
  EntityTargetable& enemy = Show("Enemy", {14, 0, 12});
  RunFrames(2);
  auto fly = [&](int framesPerSecond) {
    Ref<EntityLogic> bullet;
    GameEntities().ShowEntity<BattleEntityRaycastBullet>(
        "Pea", "Default", [&](EntityLogic& shown) { bullet = &shown; },
        BattleEntityBulletInfo::Create({.weapon = tower.AttachedWeapon,
                                        .target = &enemy,
                                        .attackerCampType = CampType::Defender,
                                        .firePos = {0, 1, 1},
                                        .launchDir = {0, 0, 15},
                                        .enableTracking = true,
                                        .trackingStrength = 5,
                                        .searchRadius = 20,
                                        .action = &shot}));
    FrameLoop::Run(0);
    for (int i = 0; i < framesPerSecond / 2; i++) FrameLoop::Run(1. / framesPerSecond), FrameLoop::End();
    return bullet->GetNode().WorldPosition();
  };
  const Vec3 usual = fly(60);
  for (int framesPerSecond : {10, 30}) EXPECT_LT(Distance(fly(framesPerSecond), usual), 0.02f) << framesPerSecond;
}

TEST_F(WeaponTest, APiercingBulletGrowsWeakerAndHitsEachOnce) {
  shot.PierceNumber = 2, shot.PierceDmgRatio = -0.25f;
  Begin();
  EntityTargetable& tower = Show("Tower");
  EntityTargetable* row[4];
  for (int i = 0; i < 4; i++) row[i] = &Show("Enemy", {0, 0, 4 + 3.f * static_cast<float>(i)});
  tower.currentTarget = row[0];
  RunSeconds(2);
  EXPECT_EQ(row[0]->hp, 40);
  EXPECT_EQ(row[1]->hp, 43);
  EXPECT_EQ(row[2]->hp, 45);  // the last one that it reaches
  EXPECT_EQ(row[3]->hp, 50);
}

TEST_F(WeaponTest, AKnifeThatMayHitAgainFliesOn) {
  content.Write("Pea.tree", "- Pea\n  ThrowKnifeBullet\n");
  Content::Open(content.path);
  pea.MultiHit = true, pea.MultiHitInterval = 5;
  Begin();
  EntityTargetable& tower = Show("Tower");
  EntityTargetable &first = Show("Enemy", {0, 0, 4}), &second = Show("Enemy", {0, 0, 8});
  tower.currentTarget = &first;
  RunSeconds(2);
  EXPECT_EQ(first.hp, 40);
  EXPECT_EQ(second.hp, 40);
}

TEST_F(WeaponTest, AnExplosionHurtsAllEnemiesAroundAndNoFriends) {
  pea.IsExplosion = true, pea.ExplosionRadius = 3;
  Begin();
  EntityTargetable& tower = Show("Tower");
  EntityTargetable& enemy = Show("Enemy", {0, 0, 8});
  EntityTargetable& beside = Show("Enemy", {2, 0, 8});
  EntityTargetable& far = Show("Enemy", {6, 0, 8});
  EntityTargetable& friendly = Show("Hero", {-2, 0, 8});
  tower.currentTarget = &enemy;
  RunSeconds(1);
  EXPECT_EQ(enemy.hp, 40);
  EXPECT_EQ(beside.hp, 40);
  EXPECT_EQ(far.hp, 50);
  EXPECT_EQ(friendly.hp, 50);
}

TEST_F(WeaponTest, ExplosionsOfOneMomentAndPlaceAllHurtButAreSeenOnce) {
  content.Write("Blast.tree", "- Blast\n  ParticleSystem burst=1\n");
  Content::Open(content.path);
  pea.IsExplosion = true, pea.ExplosionRadius = 3, pea.ExplosionEffect = "Blast";
  Begin();
  int seen = 0;
  auto count = ShowEntitySuccess.Add([&](EntityLogic& entity) { seen += entity.AssetName() == "Blast"; });
  EntityTargetable* enemies[3];
  for (int i = 0; i < 3; i++) {
    const float x = i < 2 ? static_cast<float>(i) : 20;
    enemies[i] = &Show("Enemy", {x, 0, 8});
    Show("Tower", {x, 0, 0}).currentTarget = enemies[i];
  }
  RunSeconds(1);
  EXPECT_EQ(enemies[0]->hp, 30);
  EXPECT_EQ(enemies[1]->hp, 30);
  EXPECT_EQ(enemies[2]->hp, 40);
  EXPECT_EQ(seen, 2);
}

TEST_F(WeaponTest, ASwordHurtsActorsThatEnterItsSwing) {
  Begin();
  EntityTargetable& enemy = Show("Enemy");
  EntityTargetable& hero = Show("Hero", {0, 0, 30});
  BattleEntityWeaponBase::CreateWeapon("Sword", enemy);
  RunFrames(3);
  hero.GetNode().SetWorldPosition({0, 0, 1.6f});
  RunFrames(2);
  EXPECT_EQ(hero.hp, 50);  // no swing yet
  hero.GetNode().SetWorldPosition({0, 0, 30});
  RunFrames(2);
  enemy.AttachedWeapon->AttackBySkill();
  hero.GetNode().SetWorldPosition({0, 0, 1.6f});
  RunFrames(2);
  EXPECT_EQ(hero.hp, 50 - 22);  // 10 of its own and 5 of the sword, times 1.5, to the even number
  RunSeconds(1);
  EXPECT_FALSE(enemy.AttachedWeapon->IsAttacking);
}

TEST_F(WeaponTest, AHeldActorDoesNotStrike) {
  Begin();
  EntityTargetable& hero = Show("Hero", {0, 0, 1.6f});
  for (ControlType held : {ControlType::Freeze, ControlType::Stun, ControlType::Electrify}) {
    EntityTargetable& enemy = Show("Enemy");
    enemy.stateInfo->AddControlType(held);
    BattleEntityWeaponBase::CreateWeapon("Sword", enemy);
    int blows = 0;
    auto count = OnWeaponStartAttack.Add([&](BattleEntityWeaponBase* weapon) { blows += weapon->actor == &enemy; });
    enemy.currentTarget = &hero;
    RunSeconds(2);
    EXPECT_EQ(blows, 0) << WriteText(held);
    enemy.stateInfo->RemoveControlType(held);
    RunSeconds(2);
    EXPECT_GT(blows, 0) << WriteText(held);
  }
}

// With a longer reach, actors strike from farther away.
TEST_F(WeaponTest, ALongerReachLengthensTheBlade) {
  Begin();
  EntityTargetable& hero = Show("Hero");
  EntityTargetable& enemy = Show("Enemy", {0, 0, 4});
  BattleEntityWeaponBase::CreateWeapon("Sword", hero);
  RunFrames(3);
  hero.AttachedWeapon->AttackBySkill();
  RunSeconds(1);
  EXPECT_EQ(enemy.hp, 50);
  hero.stateInfo->AttributeHolder->AddAttribute(AttributeType::atkRadius, AlgorithmType::times, 1, "arms");
  hero.AttachedWeapon->AttackBySkill();
  RunSeconds(1);
  EXPECT_LT(enemy.hp, 50);
}

TEST_F(WeaponTest, TheNumbersOfASkillReplaceThoseOfTheOwner) {
  Begin();
  EntityTargetable& hero = Show("Hero");
  BattleEntitySkillWeapon* wand = nullptr;
  BattleEntityWeaponBase::CreateSkillWeapon<BattleEntitySkillWeapon>(
      "Wand", &hero, [&](BattleEntitySkillWeapon& shown) { wand = &shown; });
  RunFrames(2);
  ASSERT_TRUE(wand);
  Set(hero, AttributeType::dmgRatio, 1);
  EXPECT_EQ(wand->CalculateDmg(), 10);
  wand->attributeHolders[AttributeType::atk] = 100;
  wand->attributeHolders[AttributeType::dmgRatio] = 1.2f;
  wand->attributeHolders[AttributeType::skillDmgRatio] = 0.5f;
  EXPECT_EQ(wand->CalculateDmg(), 180);
  EXPECT_EQ(hero.GetAttribute(AttributeType::atk), 10);  // unchanged
}

TEST_F(WeaponTest, AttributesOfAWeaponGoWithIt) {
  Begin();
  EntityTargetable& hero = Show("Hero");
  BattleEntityWeaponBase::CreateWeapon("Sword", hero);
  RunFrames(3);
  EXPECT_EQ(hero.GetAttribute(AttributeType::atk), 15);
  EntityModule::HideEntity(*hero.AttachedWeapon);
  EXPECT_EQ(hero.GetAttribute(AttributeType::atk), 10);
  EXPECT_TRUE(hero.AttachedEquip.empty());
}
