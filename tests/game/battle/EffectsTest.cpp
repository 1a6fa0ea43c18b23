// Loot, numbers, marks and effects on a battlefield.
#include <gmock/gmock.h>

#include "base/Preferences.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Camera.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "tests/game/battle/BattleFixture.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/WorldText.h"

namespace {
using testing::ElementsAre;

struct LootTest : BattleFixture {
  EntityTargetable* hero = nullptr;
  Pooled<ILootController> loot = CreateLootController();
  LootTest() {
    content.Write("Coin.tree", "- Coin\n  EntityLootCoin\n");
    content.Write("Ball.tree", "- Ball\n  EntityLootExp\n");
    content.Write("Loot_ResBase.tree",
                  "- Loot_ResBase\n  EntityLootRes tireList=tires resNumberText=number\n"
                  "  - tires\n    - one\n    - two\n    - three\n  - number\n    WorldText\n");
    content.Write("Loot_Equip_Ring.tree", "- Loot_Equip_Ring\n  EntityLootEquip\n");
    Content::Open(content.path);
    tables.Set(Tables::TbItemBaseTypeInfo,
               std::vector<Config::ItemBaseTypeInfo>{{.Id = 5, .ItemShowName = "Screw"},
                                                     {.Id = 6, .EquipType = EquipType::Ring}});
    tables.Set(Tables::TbItemBaseInfo,
               std::vector<Config::ItemBaseInfo>{{.Id = 50, .ItemBaseType = 5, .Tire = Tire::Uncommon},
                                                 {.Id = 60, .ItemBaseType = 6}});
    tables.Set(Tables::TbResMap, std::vector<Config::ResMap>{{.ResType = ResType::Screw, .Id = 50}});
    hero = &Show("Hero", {15, 0, 0});
    battle.hero = hero;
  }
  ~LootTest() override { BattleRunData::ClearData(); }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
  static Node* Lying(const char* name) { return World::Find(name); }
};
}  // namespace

TEST_F(LootTest, WaitsForTheEndOfTheWaveUnlessItIsTouched) {
  CreateLoot("Coin", 2.9f, {}, false);
  RunSeconds(1.6);
  ASSERT_TRUE(Lying("Coin"));
  EXPECT_LT(Lying("Coin")->WorldPosition().Length(), 4.1f);
  EXPECT_NEAR(Lying("Coin")->WorldPosition().y, 0.5f, 0.01f);  // the ground
  RunSeconds(2);
  EXPECT_EQ(Run().Gold, 0);
  loot->OnUpdate(0);
  RunSeconds(0.6);
  EXPECT_EQ(Run().Gold, 2);
  EXPECT_FALSE(Lying("Coin"));

  CreateLoot("Coin", 3, {}, false);
  RunSeconds(0.5);
  hero->GetNode().SetWorldPosition(Lying("Coin")->WorldPosition());  // it is still in the air
  RunSeconds(0.3);
  EXPECT_EQ(Run().Gold, 2);
  RunSeconds(0.3);
  hero->GetNode().SetWorldPosition(Lying("Coin")->WorldPosition());
  RunSeconds(0.1);
  EXPECT_EQ(Run().Gold, 5);
}

TEST_F(LootTest, FliesToTheHeroAlsoWhileTheGameIsPaused) {
  CreateLoot("Coin", 1, {}, true);
  RunSeconds(1.6);
  Time.paused = true;
  hero->GetNode().SetWorldPosition({-15, 0, 0});
  RunSeconds(0.6);
  EXPECT_EQ(Run().Gold, 1);
}

TEST_F(LootTest, ADeadHeroGainsNoExperience) {
  CreateLoot("Ball", 7, {}, true);
  RunSeconds(2.2);
  EXPECT_EQ(Run().HeroExp, 7);
  CreateLoot("Ball", 7, {}, true);
  hero->IsDead = true;
  RunSeconds(2.2);
  EXPECT_EQ(Run().HeroExp, 7);
  EXPECT_FALSE(Lying("Ball"));
}

TEST_F(LootTest, ItemsShowTheirTierAndNothingIsLostAtTheEnd) {
  CreateLootRes(ResType::Screw, 3, {});
  CreateLootEquip(60, {});
  CreateLootEquip(61, {});  // there is no such item
  RunSeconds(0.2);
  EXPECT_FALSE(Lying("Loot_ResBase/tires/one")->IsActive());
  EXPECT_TRUE(Lying("Loot_ResBase/tires/two")->IsActive());
  EXPECT_EQ(Lying("Loot_ResBase/number")->Get<WorldText>()->text, "Screw x3");
  loot->FindAll();
  EXPECT_EQ(Run().LootResDict.Get(50), 3);
  EXPECT_THAT(Run().LootItemIdList, ElementsAre(60));
  RunSeconds(3);
  loot->OnUpdate(0);
  RunSeconds(0.6);  // it reaches the hero, but is already counted
  EXPECT_FALSE(Lying("Loot_ResBase"));
  EXPECT_EQ(Run().LootResDict.Get(50), 3);
  EXPECT_THAT(Run().LootItemIdList, ElementsAre(60));
}

namespace {
struct FloatingTest : BattleFixture {
  EntityTargetable &tower = Show("Tower"), &enemy = Show("Enemy");
  IFloatingCanvas* canvas = nullptr;
  FloatingTest() {
    content.Write("Canvas.tree", "- Canvas\n  EntityFloatingCanvas\n");
    content.Write("FloatingTextTmp.tree", "- FloatingTextTmp\n  WorldText\n");
    content.Write("text-styles.txt", "Crit <b>\nplayer <color=red>\nFire <color=red>\n");
    Content::Open(content.path);
    canvas = dynamic_cast<IFloatingCanvas*>(&Show<EntityLogic>("Canvas"));
  }
  ~FloatingTest() override { Settings.Delete("Setting.DamageFloat"); }
  std::string Say(EntityTargetable& target, DamageType type, bool isCritical) {
    auto hit = DamageInfo::Create(nullptr, &target);
    hit->Damage = 12;
    hit->damageType = type;
    hit->IsCritical = isCritical;
    canvas->ShowFloatingTmp({}, *hit);
    return static_cast<WorldText*>(World::Running<WorldText>().back())->text;
  }
  static size_t Seen() { return World::Running<WorldText>().size(); }
};
}  // namespace

TEST_F(FloatingTest, EachKindOfHitHasItsStyle) {
  EXPECT_EQ(Say(enemy, DamageType::None, false), "12");
  EXPECT_EQ(Say(enemy, DamageType::None, true), R"(<style="Crit">12</style>)");
  EXPECT_EQ(Say(enemy, DamageType::Fire, true), R"(<style="Crit"><style="Fire">12</style></style>)");
  EXPECT_EQ(Say(tower, DamageType::Fire, true), R"(<style="player">12</style>)");
}

TEST_F(FloatingTest, LabelsServeAgainAndCanBeSwitchedOff) {
  for (int i = 0; i < 5; i++) Say(Show("Enemy"), DamageType::None, i % 2);
  EXPECT_EQ(Seen(), 5u);
  RunSeconds(1.1);
  EXPECT_EQ(Seen(), 0u);
  for (int i = 0; i < 5; i++) Say(Show("Enemy"), DamageType::None, false);
  EXPECT_EQ(World::Find("Canvas")->Children().size(), 5u);
  RunSeconds(1.1);
  Settings.Set("Setting.DamageFloat", false);
  canvas->ShowFloatingTmp({}, *DamageInfo::Create(nullptr, &enemy));
  canvas->ShowFloatingText({}, *DamageInfo::Create(nullptr, &enemy));
  RunFrames(1);
  EXPECT_EQ(Seen(), 0u);
}

TEST_F(FloatingTest, ACriticalNumberShakesAtFirst) {
  Say(enemy, DamageType::None, true);
  const auto& number = *static_cast<WorldText*>(World::Running<WorldText>().back());
  Vec3 least, most;
  float turned = 0;
  for (int frame = 0; frame < 15; frame++) {
    RunFrames(1);
    least = {std::min(least.x, number.offset.x), std::min(least.y, number.offset.y), 0};
    most = {std::max(most.x, number.offset.x), std::max(most.y, number.offset.y), 0};
    turned = std::max(turned, std::abs(number.turn));
  }
  EXPECT_GT(most.x - least.x, 0.1f);
  EXPECT_GT(most.y - least.y, 0.1f);
  EXPECT_GT(turned, 10);
  EXPECT_LE(turned, 25);
  EXPECT_EQ(number.turn, 0);
}

TEST_F(FloatingTest, EachHitHasItsOwnNumber) {
  for (int i = 0; i < 3; i++) EXPECT_EQ(Say(enemy, DamageType::None, false), "12");
  EXPECT_EQ(Seen(), 3u);
}

TEST_F(FloatingTest, ManyDamageNumbersDoNotCoverTheHero) {
  Camera& eye = *World::Create("eye")->Add<Camera>();
  eye.GetNode().SetWorldPosition({0, 1, -30});
  EntityTargetable& hero = Show("Hero", {-1, 0, 0});
  battle.hero = &hero;
  for (int i = 0; i < 12; i++) {
    auto hit = DamageInfo::Create(nullptr, &Show("Enemy"));
    hit->Damage = 100 + i;
    canvas->ShowFloatingTmp(enemy.TargetPos(), *hit);
  }
  const Vec3 body = eye.ToScreen(hero.TargetPos());
  for (const Component* number : World::Running<WorldText>()) {
    const Vec3 at = eye.ToScreen(number->GetNode().WorldPosition());
    EXPECT_GT(std::hypot(at.x - body.x, at.y - body.y), 60);
  }
}

TEST_F(BattleFixture, MarksOfTheNextWaveStayOnTheScreen) {
  content.Write("IndicatorCanvas.tree", "- IndicatorCanvas\n  Canvas\n  EntityIndicatorCanvas\n");
  content.Write("EntityIndicator.tree",
                "- EntityIndicator\n  EntityIndicator textNumber=number offset=(100,0)\n  RectTransform size=(80,80)\n"
                "  - number\n    Label\n");
  Content::Open(content.path);
  Canvas::Reset();
  Node* eye = World::Create("eye");
  eye->Add<Camera>();
  eye->SetWorldPosition({0, 0, -20});
  EntityLogic& canvas = Show<EntityLogic>("IndicatorCanvas");
  auto& marks = dynamic_cast<IIndicatorCanvas&>(canvas);
  Node &ahead = *World::Create("ahead"), &aside = *World::Create("aside");
  aside.SetWorldPosition({50, 0, 0});
  marks.ShowIndicator(ahead, "Enemy", 3);
  marks.ShowIndicator(ahead, "Other", 12);
  marks.ShowIndicator(aside, "Enemy", 1);
  RunFrames(1);
  std::vector<Vec2> places;
  for (const auto& mark : canvas.GetNode().Children())
    places.push_back(mark->Get<RectTransform>()->ScreenRect().Center());
  EXPECT_THAT(places, ElementsAre(Vec2{960, 540}, Vec2{1060, 540}, Vec2{1880, 540}));
  EXPECT_EQ(World::Find("IndicatorCanvas/EntityIndicator/number")->Get<Label>()->Text(), "3");

  Node& button = Canvas::LayerNode(CanvasLayer::UI);  // as large as the screen's right half
  button.Add<Box>();
  RectTransform::Of(button).SetMargin({960, 0, 0, 0});
  RunFrames(1);
  EXPECT_LE(canvas.GetNode().Children().back()->Get<RectTransform>()->ScreenRect().Right(), 960);
  button.Add<CanvasGroup>()->blocksTouches = false;  // lets touches pass
  RunFrames(1);
  EXPECT_EQ(canvas.GetNode().Children().back()->Get<RectTransform>()->ScreenRect().Center(), (Vec2{1880, 540}));
  button.Get<Box>()->SetEnabled(false);

  Time.paused = true;
  RunFrames(1);
  EXPECT_FALSE(canvas.Visible());
  Time.paused = false;
  RunFrames(1);
  EXPECT_TRUE(canvas.Visible());
  marks.HideIndicator();
  EXPECT_TRUE(canvas.GetNode().Children().empty());
}

TEST_F(BattleFixture, OnlyTheFigureOfAnEnemyTurnsItsFaceToTheCamera) {
  content.Write("Sleepwalker.tree", "- Sleepwalker\n  TestAttacker\n  - figure\n    ShowsFace\n");
  Content::Open(content.path);
  World::Create("eye")->Add<Camera>()->GetNode().SetWorldPosition({0, 20, -20});
  Animator::hasRenderer = true;
  struct Case {
    float direction, face;  // degrees; 180 looks at the camera
  };
  for (auto [direction, face] : {Case{180, 180}, {140, 166}, {90, 148}, {270, 212}, {0, 0}}) {
    Node* enemy = Content::Spawn("Sleepwalker");
    enemy->SetWorldRotation(Quat::AngleAxis(direction, {0, 1, 0}));
    RunSeconds(1);
    EXPECT_NEAR(AngleBetween(enemy->WorldRotation(), Quat::AngleAxis(direction, {0, 1, 0})), 0, 0.1f);
    EXPECT_NEAR(AngleBetween(enemy->Find("figure")->WorldRotation(), Quat::AngleAxis(face, {0, 1, 0})), 0, 0.1f)
        << direction;
    enemy->Destroy();
  }
  Animator::hasRenderer = false;
}

TEST_F(BattleFixture, TheStandingHeroShowsHisFaceFromBehind) {
  content.Write("Dollop.tree", "- Dollop\n  TestAttacker\n  CharacterControllerMovement\n  - figure\n    ShowsFace\n");
  Content::Open(content.path);
  World::Create("eye")->Add<Camera>()->GetNode().SetWorldPosition({0, 20, -20});
  Animator::hasRenderer = true;
  Node* hero = Content::Spawn("Dollop");
  RunSeconds(1);
  EXPECT_NEAR(AngleBetween(hero->Find("figure")->WorldRotation(), Quat::AngleAxis(180, {0, 1, 0})), 0, 0.1f);
  Animator::hasRenderer = false;
}

TEST_F(BattleFixture, EffectsFollowTheirTargetOrDoNotAppear) {
  content.Write("Glow.tree", "- Glow\n  ParticleSystem rate=10 life=1\n");
  Content::Open(content.path);
  EntityTargetable &enemy = Show("Enemy"), &leaving = Show("Tower");
  const int glow = EntityParticleLoop::CreateParticleAndAttach("Glow", {}, 1, enemy, 0.5f);
  enemy.GetNode().SetWorldPosition({7, 0, 0});
  EntityParticleLoop::CreateParticleAndAttach("Glow", {}, 1, leaving);
  GameEntities().HideEntity(&leaving);
  RunFrames(1);
  ASSERT_EQ(World::Running<ParticleSystem>().size(), 1u);
  EXPECT_EQ(World::Running<ParticleSystem>()[0]->GetNode().WorldPosition(), (Vec3{7, 0, 0}));
  RunSeconds(1.6);  // its time, and that of its last particle
  EXPECT_TRUE(World::Running<ParticleSystem>().empty());
  EntityParticleLoop::HideParticle(glow);
}

TEST_F(BattleFixture, ALoopingEffectEndsWhenItIsShownOnce) {
  content.Write("Glow.tree", "- Glow\n  ParticleSystem burst=1 life=.5 duration=.5 loop=true\n");
  Content::Open(content.path);
  EntityParticleOnce::CreateParticle("Glow", {});
  RunFrames(1);
  EXPECT_EQ(World::Running<ParticleSystem>().size(), 1u);
  RunSeconds(1.5);
  EXPECT_TRUE(World::Running<ParticleSystem>().empty());
}

TEST_F(BattleFixture, ParticlesMoveToTheirTarget) {
  content.Write("Pull.tree",
                "- Pull\n  ParticleSystem burst=1 life=1 emitter=Sphere radius=4\n  ParticleMoveTo playerTarget=end\n"
                "  - end at=(0,0,10)\n");
  Content::Open(content.path);
  auto* system = Content::Spawn("Pull")->Get<ParticleSystem>();
  RunFrames(1);
  const Vec3 begin = system->particles[0].position;
  RunSeconds(0.5);
  EXPECT_LT(Distance(system->particles[0].position, Lerp(begin, {0, 0, 10}, system->particles[0].age)), 0.2f);
  RunSeconds(0.46);
  EXPECT_LT(Distance(system->particles[0].position, {0, 0, 10}), 0.6f);
}

TEST_F(BattleFixture, AWideEffectHasMoreParticlesAlsoWhenReused) {
  content.Write("Pool.tree",
                "- Pool\n  ParticleSystem rate=10 size=(1,2)\n  ParticleRadiusChange changeParticleSize=false\n"
                "  - glow\n    ParticleSystem size=(1,2)\n    ParticleRadiusChange\n"
                "  - model\n    ParticleRadiusChange ChangeByScale=true\n");
  Content::Open(content.path);
  for (int i = 0; i < 2; i++) {  // the second time it comes from the pool
    const int pool = EntityParticleLoop::CreateParticle("Pool", {}, {}, 4, 0);
    RunFrames(1);
    const Node& node = *World::Find("Pool");
    const auto &pa = *node.Get<ParticleSystem>(), &glow = *node.Find("glow")->Get<ParticleSystem>();
    EXPECT_EQ((std::array{pa.rate, pa.radius, pa.size.max}), (std::array{40.f, 2.f, 2.f}));
    EXPECT_EQ((std::array{glow.size.min, glow.size.max}), (std::array{4.f, 8.f}));
    EXPECT_EQ(node.Find("model")->Scale(), (Vec3{4, 4, 4}));
    EXPECT_EQ(node.Scale(), (Vec3{1, 1, 1}));
    EntityParticleLoop::HideParticle(pool);
    RunFrames(1);
  }
}

TEST_F(BattleFixture, ALoopingEffectCanBeStoppedAndPlayedAgain) {
  content.Write("Glow.tree", "- Glow\n  ParticleSystem rate=10 life=1\n");
  Content::Open(content.path);
  Ref<EntityParticleLoop> glow;
  EntityParticleLoop::CreateParticle("Glow", {}, {}, 1, 0,
                                     [&](EntityLogic& shown) { glow = dynamic_cast<EntityParticleLoop*>(&shown); });
  RunSeconds(0.5);
  ASSERT_TRUE(glow);
  glow->StopParticle();
  RunSeconds(0.5);
  glow->PlayParticle();
  RunSeconds(2);
  ASSERT_TRUE(glow);
  glow->StopParticle();
  RunSeconds(1.5);
  EXPECT_FALSE(glow);
}

TEST_F(BattleFixture, AReusedInterfaceEffectReturnsToTheWorldLayer) {
  content.Write("Burst.tree",
                "- Burst\n  ParticleSystem burst=1 life=.1\n  - more\n    ParticleSystem burst=1 life=.1\n");
  Content::Open(content.path);
  EntityParticleOnce::CreateUIParticle("Burst", {300, 200});
  RunFrames(1);
  const Node& burst = *World::Find("Burst");
  EXPECT_EQ(burst.WorldPosition(), (Vec3{300, -200, 0}));
  EXPECT_EQ(burst.Find("more")->layer, static_cast<int>(Layer::ui));
  RunSeconds(0.5);
  EntityParticleOnce::CreateParticle("Burst", {1, 0, 2});
  RunFrames(1);
  EXPECT_EQ(burst.WorldPosition(), (Vec3{1, 0, 2}));
  EXPECT_EQ(burst.Find("more")->layer, static_cast<int>(Layer::Default));
}
