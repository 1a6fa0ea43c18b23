#include "engine/visual/VirtualCamera.h"
#include "game/config/Activity.h"
#include "game/config/Endless.h"
#include "game/config/Equip.h"
#include "game/config/SecretRealm.h"
#include "game/player/BagData.h"
#include "tests/game/battle/StageFixture.h"

namespace {
struct StageScriptsTest : StageFixture {};
}  // namespace

TEST_F(StageScriptsTest, TheRingShrinksAndBurnsTheHeroOutside) {
  content.Write("DeadRing.tree",
                "- DeadRing\n  DeadRing\n  SphereCollider radius=2 isTrigger=true hears=[targetable]\n");
  Content::Open(content.path);
  tables.Set(Tables::TbEndlessStageInfo,
             std::vector<Config::EndlessStageInfo>{{.Floor = 3,
                                                    .DeadRingStartTime = 1,
                                                    .DeaRingScaleTime = 10,
                                                    .DeadRingMaxRadius = 10,  // given the wrong way round
                                                    .DeadRingMinRadius = 40}});
  Enter();
  Stages().CurrentStageInfo = {3, 1, StageType::Endless};
  const Node& ring = Show<EntityLogic>("DeadRing").GetNode();
  EntityTargetable& hero = *control->playerHero;
  hero.GetNode().SetWorldPosition({0, 0, 30});
  StartWave();
  Play(1);
  EXPECT_NEAR(ring.Scale().x, 20, 0.3);
  Play(0.2);
  EXPECT_EQ(hero.hp, hero.maxHp);
  Play(4.9);
  EXPECT_NEAR(ring.Scale().x, 12.5, 0.5);
  const int before = hero.hp;
  EXPECT_LT(before, hero.maxHp);
  Play(1);
  EXPECT_NEAR(before - hero.hp, 10, 1);  // one of 50 ten times a second
}

TEST_F(StageScriptsTest, TheBattleCameraIsActiveDuringWaves) {
  Enter();
  Node* node = World::Create("eye");
  auto* camera = node->Add<VirtualCamera>();
  node->Add(*ClassOf<Component>::Find("BattleCamera"));
  Play(0.1);
  EXPECT_EQ(camera->priority, 0);
  StartWave();
  EXPECT_EQ(camera->priority, 20);
  BattleWaveEnd.Send();
  EXPECT_EQ(camera->priority, 0);
}

TEST_F(StageScriptsTest, TheSecretRealmIsAsStrongInEveryWave) {
  waves[1].WaveHpTimes = 0.5f;
  stage.HpTimes = 0.2f;
  tables.Set(Tables::TbSecretStageInfo, std::vector<Config::SecretStageInfo>{{.Chapter = 2}});
  tables.Set(Tables::TbSecretStageDifficulty,
             std::vector<Config::SecretStageDifficulty>{
                 {.Chapter = 2, .Id = 4, .WaveInfo = "Waves", .WaveDetail = "Waves", .HpTimes = 3}});
  tables.Set(Tables::TbSecretStageStar,
             std::vector<Config::SecretStageStar>{{.Chapter = 2, .Id = 1, .ResDropTimes = {2.5f, 2.5f}}});
  Enter();
  Run().CurrentWave = 2;
  EXPECT_FLOAT_EQ(Run().CalcHpRatio(), 0.7f);
  control->OnLeave(false);

  control = BattleControl::Create();
  control->OnEnterSecret({2, 0, StageType::Bonus}, 4, 1);
  EXPECT_EQ(Run().drops.expResDropCount, 2);
  Run().CurrentWave = 2;
  EXPECT_FLOAT_EQ(Run().CalcHpRatio(), 3);
}

TEST_F(StageScriptsTest, AnEveningGamePaysForTheWin) {
  tables.Set(Tables::TbItemBaseTypeInfo, std::vector<Config::ItemBaseTypeInfo>{{.Id = 1, .ItemType = ItemType::Res},
                                                                               {.Id = 2, .ItemType = ItemType::Equip}});
  tables.Set(Tables::TbItemBaseInfo,
             std::vector<Config::ItemBaseInfo>{{.Id = 10, .ItemBaseType = 1},
                                               {.Id = 20, .ItemBaseType = 2, .EquipName = "Spoons"}});
  tables.Set(Tables::TbEquipBaseInfo, std::vector<Config::EquipBaseInfo>{{.EquipName = "Spoons"}});
  tables.Set(Tables::TbActivityBaseInfo, std::vector<Config::ActivityBaseInfo>{
                                             {.ActivityType = StageType::Activity_JumpJoy,
                                              .RewardList = {{.ItemId = 10, .Count = 50}, {.ItemId = 20, .Count = 3}},
                                              .HeroWeapon = "Spoons"}});
  tables.Set(
      Tables::TbActivityStageDetail,
      std::vector<Config::ActivityStageDetail>{
          {.ActivityType = StageType::Activity_JumpJoy, .SubId = 1, .WaveInfo = "Waves", .WaveDetail = "Waves"}});
  Enter({1, 1, StageType::Activity_JumpJoy});
  EXPECT_EQ(control->BattleModeLogic->GetDefaultHeroWeapon(), "Spoons");
  control->BattleWin();
  const BattleControl::Loot& loot = control->TakeLoot();
  EXPECT_EQ(loot.resources.Get(10), 50);
  EXPECT_EQ(loot.equipment.size(), 3u);
  EXPECT_EQ(Bag().equipDataList.size(), 3u);
}
