// The game's own actors: how they see and choose targets, how enemies approach, how the hero falls and revives.
#include "game/battle/actors/ActorAggroLogic.h"
#include "game/battle/actors/BattleEntityAttackerBase.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/battle/actors/TestPlayer.h"
#include "game/config/AttributeType.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct ActorsTest : StageFixture {
  Config::ActorBaseInfo bird = Row("Bird", CampType::Attacker);

  ActorsTest() {
    const char* body =
        "  - targetableTrigger layer=targetable\n"
        "    TargetableTrigger\n"
        "    CapsuleCollider radius=0.5 height=2 center=(0,1,0) isTrigger=true\n";
    auto write = [&](const char* name, const std::string& components) {
      content.Write(std::string(name) + ".tree", std::string("- ") + name + "\n" + components + body);
    };
    for (const char* name : {"Foe", "Brute", "Bird"})
      write(name, "  TestAttacker enemyType=Fighter attackType=Melee\n  Walker\n");
    for (const char* name : {"Bow_1", "Bow_2"}) write(name, "  BattleEntityBuildingTower defenderType=Tower\n");
    for (const char* name : {"Camp_1", "Camp_2"}) write(name, "  BattleEntityBuildingBaseCamp defenderType=Base\n");
    write("Fence_1", "  BattleEntityBuildingBase defenderType=Trap\n");
    write("Gate", "  BattleEntityBuildingBase defenderType=Obstacle\n  GroundObstacle size=(.4,1,70)\n");
    write("Clock", "  BattleEntityBuildingStageTrap defenderType=Trap IsControlPlayer=false\n");
    write("Ally", "  BattleEntitySummonBase defenderType=Army\n  Walker\n");
    write("TestPlayer",
          "  TestPlayer defenderType=Hero normalPlayerGo=alive deadPlayerGo=melted arrowTipGo=arrow\n"
          "  CharacterControllerMovement\n  - alive\n  - melted active=false\n  - arrow\n");
    content.Write("Buff_Breeze.tree", "- Buff_Breeze\n  BuffBreeze\n");
    Content::Open(content.path);
    std::vector<Config::ActorBaseInfo> rows{Row("Foe", CampType::Attacker), Row("Brute", CampType::Attacker),
                                            Row("TestPlayer", CampType::Defender), Row("Clock", CampType::Defender),
                                            Row("Ally", CampType::Defender)};
    for (const char* name : {"Camp_1", "Camp_2", "Bow_1", "Bow_2", "Fence_1", "Gate"})
      rows.push_back(Row(name, CampType::Defender));
    bird.AttackedTargetType = TargetType::Air;
    rows.push_back(bird);
    GiveRows(rows);
    std::vector<Config::ActorAggroData> aggro;
    for (const auto& row : rows) aggro.push_back({row.ActorName, {{Aggro::DistanceNear, 1}}});
    tables.Set(Tables::TbActorAggroData, aggro);
    tables.Set(Tables::TbGameConfig, std::vector<Config::GameConfig>{{.RebornTime = 5}});
  }

  static Node& Block(Layer layer, Vec3 at, Vec3 size) {
    Node& block = *World::Create("block");
    block.layer = static_cast<int>(layer);
    block.SetWorldPosition(at);
    auto* collider = block.Add<BoxCollider>();
    collider->size = size;
    collider->Changed();
    return block;
  }
  // Enters a stage with ground and a camp.
  void Begin() {
    Enter();
    Block(Layer::ground, {0, -0.5f, 0}, {60, 1, 60}).Add<WalkableGround>()->size = {60, 1, 60};
    Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition({-6, 0, 0});
    Build("Camp", "Camp_1");
  }
  TestPlayer& Hero() { return dynamic_cast<TestPlayer&>(*control->playerHero); }
  BattleEntityAttackerBase& Comes(const char* name, Vec3 at) {
    return Show<BattleEntityAttackerBase>(name, at, BattleEntityAttackerInfo::Create(at, {}));
  }
};
}  // namespace

// ---- Sight and targets

TEST_F(ActorsTest, RulesChooseInTheOrderOfTheirPriority) {
  Begin();
  EntityTargetable &near = *Slot("Camp").buildingBase, &hero = Hero();
  Build("Tower_1", "Bow_1");
  EntityTargetable& tower = *Slot("Tower_1").buildingBase;
  EntityTargetable& foe = Comes("Foe", {-12, 0, 0});
  tower.hp = 10;
  const ActorAggroLogic::Targets all{&hero, &tower, &near};
  struct {
    std::vector<Config::AggroBean> rules;
    EntityTargetable* chosen;
    Aggro current;
  } cases[] = {{{{Aggro::DistanceNear, 2}, {Aggro::TargetTower, 1}}, &tower, Aggro::TargetTower},
               {{{Aggro::AimFighter, 1}, {Aggro::DistanceNear, 2}}, &near, Aggro::DistanceNear},
               {{{Aggro::DistanceFar, 1}}, &tower, Aggro::DistanceFar},
               {{{Aggro::HpLow, 1}}, &tower, Aggro::HpLow},
               {{{Aggro::HpHigh, 1}}, &hero, Aggro::HpHigh},  // the first of two that are whole
               {{{Aggro::BeAttacked, 1}, {Aggro::WeaponAttacked, 2}}, nullptr, Aggro::None}};
  for (const auto& c : cases) {
    tables.Set(Tables::TbActorAggroData, std::vector<Config::ActorAggroData>{{"Foe", c.rules}});
    auto logic = ActorAggroLogic::Create("Foe");
    ActorAggroLogic::Targets seen = all;
    EXPECT_EQ(logic->GetAggroTarget(foe, seen), c.chosen) << WriteText(c.rules.front().AggroType);
    EXPECT_EQ(logic->CurrentAggroType, c.current);
  }
  EXPECT_EQ(ActorAggroLogic::GetTargetsByDistanceNear(foe, all, 2), (ActorAggroLogic::Targets{&near, &hero}));
  // Being hit only overrides a rule of lower priority.
  tables.Set(Tables::TbActorAggroData,
             std::vector<Config::ActorAggroData>{
                 {"Foe", {{Aggro::HpLow, 3}, {Aggro::BeAttacked, 2}, {Aggro::TargetHero, 2}}}});
  auto logic = ActorAggroLogic::Create("Foe");
  logic->SetAggro(Aggro::HpLow);
  EXPECT_TRUE(logic->CheckNewAggro(Aggro::BeAttacked));
  logic->SetAggro(Aggro::TargetHero);
  EXPECT_FALSE(logic->CheckNewAggro(Aggro::BeAttacked));
  // Untargetable actors leave the list.
  tower.CanBeTarget = false;
  ActorAggroLogic::Targets seen = all;
  EXPECT_EQ(logic->GetAggroTarget(foe, seen), &hero);
  EXPECT_EQ(seen.size(), 2u);
}

TEST_F(ActorsTest, ActorsSeeTargetsOfTheirWeaponThatNoWallHides) {
  Begin();
  Build("Tower_1", "Bow_1");  // aims at the ground alone
  EntityTargetable& tower = *Slot("Tower_1").buildingBase;
  EntityTargetable &foe = Comes("Foe", {4, 0, 0}), &hidden = Comes("Brute", {0, 0, 4});
  Comes("Bird", {3, 0, 0});
  Node& wall = Block(Layer::wall, {0, 1, 2}, {3, 3, 0.5f});
  tower.SetSightRadius(6);
  for (EntityTargetable* enemy : {&foe, &hidden})
    dynamic_cast<WalkingActor&>(*enemy).StopMove(EntityTargetable::StopMoveTag::Nav);
  control->BattleStatusType = BattleStatusType::InBattle;
  Play(0.4);
  EXPECT_EQ(tower.allTargetInRange, ActorAggroLogic::Targets{&foe});
  wall.SetActive(false);
  Play(0.4);
  EXPECT_EQ(tower.allTargetInRange, (ActorAggroLogic::Targets{&foe, &hidden}));
}

// ---- Enemies

TEST_F(ActorsTest, AnEnemyAttacksATowerOnItsWayAndGoesOnToTheCamp) {
  Begin();
  Hero().GetNode().SetWorldPosition({0, 0, 20});  // out of sight
  Build("Tower_1", "Bow_1");
  EntityTargetable& tower = *Slot("Tower_1").buildingBase;
  control->BattleStatusType = BattleStatusType::InBattle;
  BattleEntityAttackerBase& foe = Comes("Foe", {10, 0, 0});
  foe.SetAttackRadius(1);
  foe.SetSightRadius(4);
  Play(1);
  EXPECT_EQ(foe.currentTarget, control->baseCamp.Get());
  Play(7);
  EXPECT_EQ(foe.currentTarget, &tower);
  EXPECT_TRUE(foe.Agent().isStopped);
  EXPECT_LE(Distance(foe.FootPos(), tower.FootPos()), 1 + 0.5f + 0.5f);
  EXPECT_GT(Dot(foe.GetNode().Forward(), (tower.FootPos() - foe.FootPos()).Normalized()), 0.99f);
  Hit(tower, {.Damage = 1000});
  Play(9);
  EXPECT_EQ(foe.currentTarget, control->baseCamp.Get());
  EXPECT_LE(Distance(foe.FootPos(), control->baseCamp->FootPos()), 1 + 0.5f + 0.5f);
}

TEST_F(ActorsTest, AnEnemyOfSleepwalkHasNoTargetWhileTheHeroIsDead) {
  Begin();
  control->CurStageType = StageType::Endless;
  control->BattleStatusType = BattleStatusType::InBattle;
  BattleEntityAttackerBase& foe = Comes("Foe", {-8, 0, 0});
  foe.SetSightRadius(6);
  Hit(Hero(), {.Damage = 1000});
  for (int frame = 0; frame < 100; frame++) {
    Play(FrameSeconds);
    ASSERT_FALSE(foe.currentTarget) << "in frame " << frame;
  }
}

TEST_F(ActorsTest, AnEnemyDoesNotMoveForANewTargetWithinReach) {
  Begin();
  tables.Set(Tables::TbActorAggroData,
             std::vector<Config::ActorAggroData>{{"Foe", {{Aggro::BeAttacked, 1}, {Aggro::DistanceNear, 2}}}});
  Build("Tower_1", "Bow_1");
  control->BattleStatusType = BattleStatusType::InBattle;
  BattleEntityAttackerBase& foe = Comes("Foe", {4, 0, 0});
  foe.SetAttackRadius(1.5f);
  foe.SetSightRadius(6);
  Play(6);
  ASSERT_TRUE(foe.Agent().isStopped);
  const Vec3 place = foe.FootPos();
  Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition(place + Vec3{0, 0, 1.5f});
  Play(0.4);
  Hit(foe, {.Damage = 1, .Attacker = &Hero()});
  Play(0.6);
  EXPECT_EQ(foe.currentTarget, &Hero());
  EXPECT_LT(Distance(foe.FootPos(), place), 0.01f);
}

TEST_F(ActorsTest, AnEnemyWhosePlaceIsBuiltOverChoosesAnother) {
  Begin();
  control->BattleStatusType = BattleStatusType::InBattle;
  BattleEntityAttackerBase& foe = Comes("Foe", {10, 0, 0});
  Play(1);
  const Vec3 place = foe.Agent().Destination();
  Node& fence = *World::Create("fence");
  fence.SetWorldPosition(place);
  fence.Add<GroundObstacle>()->size = {1, 1, 1};
  Play(2);
  EXPECT_GT(Distance(foe.Agent().Destination(), place), 0.5f);
}

// Even one that sees only the hero behind it, or nothing, and never chooses a fence by itself.
TEST_F(ActorsTest, AnEnemyBreaksTheFenceThatClosesItsWay) {
  Begin();
  Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition({-3, 0, 4});
  Build("Fence", "Gate");  // at (0, 0, -6)
  control->BattleStatusType = BattleStatusType::InBattle;
  EntityTargetable& gate = *Slot("Fence").buildingBase;
  BattleEntityAttackerBase* foe = nullptr;
  for (Aggro rule : {Aggro::TargetHero, Aggro::TargetBase}) {
    tables.Set(Tables::TbActorAggroData, std::vector<Config::ActorAggroData>{{"Foe", {{rule, 1}}}});
    foe = &Comes("Foe", {4, 0, 4});
    foe->SetAttackRadius(1);
    foe->SetSightRadius(8);
    Play(12);
    EXPECT_EQ(foe->currentTarget, &gate) << WriteText(rule);
    EXPECT_LE(Distance(foe->FootPos(), gate.FootPos()), 1 + 0.5f + 0.5f) << WriteText(rule);
  }
  Hit(gate, {.Damage = 1000});
  Play(12);
  EXPECT_LE(Distance(foe->FootPos(), control->baseCamp->FootPos()), 1 + 0.5f + 0.5f);
}

TEST_F(ActorsTest, AHeldEnemyWalksOnWhenTheControlEnds) {
  Begin();
  control->BattleStatusType = BattleStatusType::InBattle;
  BattleEntityAttackerBase& foe = Comes("Foe", {10, 0, 0});
  for (ControlType hold : {ControlType::Freeze, ControlType::Stun, ControlType::Electrify, ControlType::Knockback}) {
    foe.stateInfo->AddControlType(hold);
    Play(0.5);
    const Vec3 held = foe.FootPos();
    Play(0.5);
    EXPECT_LT(Distance(foe.FootPos(), held), 0.01f) << WriteText(hold);
    foe.stateInfo->RemoveControlType(hold);
    Play(1);
    EXPECT_GT(Distance(foe.FootPos(), held), 1) << WriteText(hold);
  }
}

TEST_F(ActorsTest, ADeadEnemyIsRemovedEvenWhenItsLootFails) {
  Begin();
  const auto given = CreateLoot.Get();
  CreateLoot.Set([](const std::string&, float, Vec3, bool) { throw std::runtime_error("no loot today"); });
  StartWave();
  for (int i = 0; i < 2; i++, Play(1.2)) {
    const auto enemies = control->EnemyDicts();
    for (const auto& [id, enemy] : enemies) Hit(*enemy, {.Damage = 1000, .Impact = i ? 0.f : 50.f});
  }
  EXPECT_EQ(Run().CurrentWave, 2);
  CreateLoot.Set(given);
}

// ---- Buildings

TEST_F(ActorsTest, TowersButNotTrapsAreStrongerWhileTheHeroIsDead) {
  Begin();
  Build("Tower_1", "Bow_1");
  Build("Fence", "Fence_1");
  const Config::AffixBean alone{.AttributeType = AttributeType::atk, .Algorithm = AlgorithmType::times, .AttrValue = 1};
  Run().UnmannedAffixBeanList = {&alone};
  auto atk = [](const char* slot) { return Slot(slot).buildingBase->GetAttributeInt(AttributeType::atk); };
  for (int fall = 0; fall < 2; fall++) {
    OnHeroDeadEvent.Send();
    EXPECT_EQ(atk("Tower_1"), 20);
    EXPECT_EQ(atk("Fence"), 10);
    OnHeroRebornEvent.Send();
    EXPECT_EQ(atk("Tower_1"), 10);
  }
}

TEST_F(ActorsTest, AStageTrapRechargesAndIsReadyInWavesOnly) {
  Begin();
  Run().StageTrapCoolDownReduce = 0.2f;  // four seconds of five
  Build("Fence", "Clock");
  auto& trap = dynamic_cast<BattleEntityBuildingStageTrap&>(*Slot("Fence").buildingBase);
  Play(5);
  EXPECT_FALSE(trap.IsTrapTriggerActive);
  EXPECT_FLOAT_EQ(trap.LeftTriggerTime(), 4);
  control->BattleStatusType = BattleStatusType::InBattle;
  Play(3.9);
  EXPECT_FALSE(trap.IsTrapTriggerActive);
  Play(0.2);
  EXPECT_TRUE(trap.IsTrapTriggerActive);
  control->BattleStatusType = BattleStatusType::Prepare;
  Play(0.1);
  EXPECT_FALSE(trap.IsTrapTriggerActive);
}

TEST_F(ActorsTest, ABeltCarriesTheHeroAndEnemiesButNoAllies) {
  Begin();
  content.Write("Belt.tree",
                "- Belt\n  BoxCollider size=(40,2,4) isTrigger=true hears=[targetable]\n"
                "  SlowTrapWeapon velocity=1 cooldown=0.5\n");
  Content::Open(content.path);
  EntityTargetable& foe = Comes("Foe", {4, 0, 0});
  EntityTargetable& ally = Show("Ally", {-3, 0, 0}, BattleEntityAttackerInfo::Create({-3, 0, 0}, {}));
  Content::Spawn("Belt");
  Play(1.5);
  EXPECT_NEAR(Hero().FootPos().z, 1, 0.1);
  EXPECT_GT(foe.FootPos().z, 0.5);
  EXPECT_NEAR(ally.FootPos().z, 0, 0.01);
}

// ---- The hero

TEST_F(ActorsTest, TheHeroRevivesAfterFiveSecondsOrAWaveOrAWinButNotAfterALoss) {
  Begin();
  TestPlayer& hero = Hero();
  auto fall = [&] {
    control->BattleStatusType = BattleStatusType::InBattle;
    hero.BuffLogic->AddBuff("Breeze", &hero);
    Play(0.1);
    EXPECT_TRUE(hero.BuffLogic->HaveBuff("Breeze"));
    Hit(hero, {.Damage = 1000});
    EXPECT_FALSE(hero.BuffLogic->HaveBuff("Breeze"));
    ASSERT_TRUE(hero.IsDead && hero.Visible());
    EXPECT_FALSE(hero.normalPlayerGo->IsActive());
    EXPECT_TRUE(hero.deadPlayerGo->IsActive());
  };
  auto isUp = [&] { return !hero.IsDead && hero.hp == hero.maxHp && hero.normalPlayerGo->IsActive(); };
  fall();
  Play(4.9);
  EXPECT_TRUE(hero.IsDead);
  Play(0.2);
  EXPECT_TRUE(isUp());
  fall();
  ::BattleWaveEnd.Send();
  EXPECT_TRUE(isUp());
  fall();
  Run().IsBattleFinish = Run().IsGameWin = true;
  ::BattleFinish.Send();
  EXPECT_TRUE(isUp());
  fall();
  Run().IsGameWin = false;
  ::BattleFinish.Send();
  Play(6);
  EXPECT_TRUE(hero.IsDead);
  EXPECT_EQ(Run().HeroDeadCount, 4);
}

TEST_F(ActorsTest, TheArrowHidesNearItsGoal) {
  Begin();
  for (const auto& [distance, isShown] : {std::pair{4.f, true}, {1.f, false}, {4.f, true}}) {
    OnPlayerArrowTipChange.Send(Hero().FootPos() + Vec3{distance, 1, 0}, true);
    EXPECT_EQ(Hero().arrowTipGo->IsActive(), isShown) << distance << ", at once";
    if (isShown) EXPECT_GT(Hero().arrowTipGo->Forward().x, 0.9f);
    Play(0.1);
    EXPECT_EQ(Hero().arrowTipGo->IsActive(), isShown) << distance;
  }
}

TEST_F(ActorsTest, ASecondForcedMoveReplacesTheFirst) {
  Begin();
  TestPlayer& hero = Hero();
  const Vec3 start = hero.FootPos();
  hero.ForceMove(start + Vec3{12, 0, 0}, {.hasEmoji = false});
  Play(0.5);
  EXPECT_GT(hero.FootPos().y, 3);
  hero.ForceMove(start + Vec3{0, 0, 6}, {.hasEmoji = false});
  Play(2);
  EXPECT_LT(Distance(hero.FootPos(), start + Vec3{0, 0, 6}), 0.1f);
}
