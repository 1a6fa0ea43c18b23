// Buildings, talents and equipment in a real battle.
#include <gtest/gtest.h>

#include <set>

#include "game/battle/actors/TestPlayer.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/stage/EndlessBattleLogic.h"
#include "game/battle/stage/GuideHelper.h"
#include "game/common/FirstStage.h"
#include "game/config/Actor.h"
#include "game/config/AttributeType.h"
#include "game/config/Endless.h"
#include "game/config/Stage.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/ServerConfig.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "tests/game/battle/RealBattle.h"
#include "ui/WorldText.h"

namespace {
struct FieldTest : testing::Test, RealContent {
  static EntityTargetable* Find(const std::string& name) {
    for (auto* actor : World::FindAll<EntityTargetable>())
      if (actor->ActorName == name && actor->Available()) return actor;
    return nullptr;
  }
};
}  // namespace

// Traps are no targets, and blows and shots at the hero beside them pass them.
TEST_F(FieldTest, TrapsOutliveTheCrowdAroundThem) {
  for (const char* name : {"StageTrap_Clock", "DamageTrap_Bricks"}) {
    RealBattle battle("Stage_1_3");
    if (!Find(name)) battle.Build(PlaceHolderType::DamageTrap, name);
    ASSERT_TRUE(Find(name));
    const Vec3 place = Find(name)->FootPos();
    for (int i = 0; i < 8; i++) {
      battle.Hero().GetNode().SetWorldPosition(place - Vec3{1.5f, 0, 0});
      battle.Hero().HpAddRatio(1);
      for (const char* foe : {"Enemy_Yawnpipe", "Enemy_Pillowfoot"})
        battle.control->SpawnEnemy(foe, place + Vec3{2.5f, 0, 0});
      battle.Play(0.5);
    }
    EXPECT_TRUE(Find(name)) << name;
  }
}

// Its fences close every way in some. The Boot Express cares for nothing but the lamp.
TEST_F(FieldTest, EnemiesReachTheLampOfAStageWithEverySlotBuilt) {
  constexpr char Runner[] = "Enemy_BootExpress";
  constexpr int Immortal = 100'000'000;
  for (const Config::StageData& stage : Tables::TbStageData.DataList()) {
    if (stage.StageType != StageType::Normal) continue;
    SCOPED_TRACE(stage.StageSceneName);
    RealBattle battle(stage.StageSceneName.c_str());
    battle.Again([] {}, {stage.Chapter, stage.Id, StageType::Normal});
    BattleRunData::Instance().SetCampLevel(BattleRunData::Instance().MaxCampLevel);  // opens all slots
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
      const Config::BuildingBaseInfo* row = slot->GetBuildingBaseInfo();
      if (row && !row->BuildBean.empty() && !slot->buildingBase)
        slot->CreateBuildingByName(row->CanChooseCard ? "Tower_Bow_1" : row->BuildBean.front().BuildingName, 0, 1);
      if (slot->placeHolderType == PlaceHolderType::BornPoint)
        battle.control->SpawnEnemy(Runner, slot->GetNode().WorldPosition());
    }
    battle.Play(0.5);
    const EntityTargetable& lamp = *battle.control->baseCamp;
    for (double left = 60; left > 0 && lamp.hp == lamp.maxHp; left -= 0.5) {
      for (const auto& [id, enemy] : OrderedMap(battle.control->EnemyDicts()))
        enemy->ActorName == Runner ? void(enemy->hp = enemy->maxHp = Immortal) : enemy->DirectDead();
      battle.Play(0.5);
    }
    EXPECT_LT(lamp.hp, lamp.maxHp);
  }
}

TEST_F(FieldTest, ATowerThatFellBesideTheHeroComesBackWithoutTheBonus) {
  RealBattle battle;
  EntityTargetable& tower = battle.Build(PlaceHolderType::Tower, "Tower_Bow_1");
  BattleEntityPlaceHolder& slot = *tower.entityPlaceHolder;
  const float pause = tower.GetAttribute(AttributeType::coolDown);
  battle.Hero().GetNode().SetWorldPosition(tower.FootPos() + Vec3{1, 0, 0});
  battle.Cards().AddByAffix(AddAffixInfo::Create("Global_Neighbours", AffixFrom::Card, "1"));
  battle.Play(1);
  EXPECT_LT(tower.GetAttribute(AttributeType::coolDown), pause);
  RealBattle::Fell(tower);
  battle.Hero().GetNode().SetWorldPosition(slot.GetNode().WorldPosition() + Vec3{20, 0, 0});
  slot.BuildingRebuild();
  battle.Play(1);
  ASSERT_TRUE(slot.buildingBase);
  EXPECT_EQ(slot.buildingBase->GetAttribute(AttributeType::coolDown), pause);
}

// The hero stands on the slot as the wave ends. Offered too early, it would be described as empty.
TEST_F(FieldTest, ATowerThatFellIsOfferedOnceItStandsAgain) {
  RealBattle battle;
  EntityTargetable& tower = battle.Build(PlaceHolderType::Tower, "Tower_Bow_1");
  BattleEntityPlaceHolder& slot = *tower.entityPlaceHolder;
  battle.Hero().GetNode().SetWorldPosition(slot.GetNode().WorldPosition());
  battle.Play(0.1);
  RealBattle::Fell(tower);
  battle.Play(0.1);
  ASSERT_FALSE(slot.buildingBase);
  battle.control->EndWave();
  for (int frame = 0; frame < 50; frame++) {
    ASSERT_TRUE(slot.buildingBase || !slot.IsBuilderTrigger) << "in frame " << frame;
    battle.Play(0.02);
  }
  EXPECT_TRUE(slot.IsBuilderTrigger);
}

// ---- Talents, equipment and floors

TEST_F(FieldTest, BoughtTalentsFight) {
  constexpr int Attack = 112;  // beside the middle of the first grid
  RealBattle battle;
  const float before = battle.Hero().GetAttribute(AttributeType::atk);
  battle.Again([] { Talents().BuyTalent(Attack); });
  EXPECT_GT(battle.Hero().GetAttribute(AttributeType::atk), before);
}

TEST_F(FieldTest, TwoPiecesOfEveningShiftStrengthenTowers) {
  constexpr int Necklace = 22100140, Ring = 23100140;
  RealBattle battle;
  const float before = battle.Build(PlaceHolderType::Tower, "Tower_Bow_1").GetAttribute(AttributeType::atk);
  battle.Again([] {
    for (const int kind : {Necklace, Ring}) {
      const int piece = Bag().CreateEquipByItemId(kind, ItemSource::Default);
      Bag().GetEquipData(piece)->randomAffixes.clear();
      Bag().EquipItem(piece);
    }
  });
  EXPECT_GT(battle.Build(PlaceHolderType::Tower, "Tower_Bow_1").GetAttribute(AttributeType::atk), before);
}

TEST_F(FieldTest, TheWeaponOfAHelperReplacesTheHerosOwn) {
  constexpr int RodBow = 21500450;
  RealBattle battle;
  auto& hero = dynamic_cast<TestPlayer&>(battle.Hero());
  const BattleEntityWeaponBase* own = hero.AttachedWeapon.Get();
  std::set<const BattleEntityWeaponBase*> attacking;
  auto listener = OnWeaponStartAttack.Add([&](auto* const& weapon) {
    if (weapon->actor == &hero) attacking.insert(weapon);
  });
  battle.Fight(2);
  ASSERT_EQ(attacking, std::set{own});
  hero.ApplyGuideLoadout(RodBow, 0, 0, 0);
  battle.Play(0.5);
  attacking.clear();
  battle.Fight(2);
  EXPECT_FALSE(attacking.empty());
  EXPECT_FALSE(attacking.contains(own));
}

TEST_F(FieldTest, TheFirstHelperBringsTwoTowers) {
  RealBattle battle("Stage_1_1");
  battle.Again([] {}, GuideStage);
  GuideHelper::ApplyGuideConfig(1);
  battle.Play(0.5);
  EXPECT_EQ(battle.control->TowerDicts().size(), 2);
}

TEST_F(FieldTest, ADreamAppliesItsRuleAndEndsAtItsTimeLimit) {
  constexpr int Hurry = 5;  // the first floor with a rule: all strike more often
  RealBattle battle("Stage_Endless");
  const float before = battle.Hero().GetAttribute(AttributeType::coolDown);
  battle.Again([] {}, {Hurry, 1, StageType::Endless});
  EXPECT_LT(battle.Hero().GetAttribute(AttributeType::coolDown), before);
  battle.control->totalTime = static_cast<float>(Tables::TbEndlessStageInfo.Get(0, Hurry)->TotalTime);
  battle.Play(0.1);
  EXPECT_TRUE(battle.control->IsBattleFinish());
}

TEST_F(FieldTest, AGroupOfADreamLandsAroundOnePlaceNearTheHero) {
  RealBattle battle("Stage_Endless");
  battle.Again([] {}, {1, 1, StageType::Endless});
  battle.control->BattleStatusType = BattleStatusType::Prepare;  // no others come
  dynamic_cast<EndlessBattleLogic&>(*battle.control->BattleModeLogic).SpawnEnemy({"Enemy_Pillowfoot", 5});
  battle.Play(0.1);
  ASSERT_EQ(battle.control->EnemyDicts().size(), 5u);
  const Vec3 first = battle.control->EnemyDicts().begin()->second->FootPos();
  for (const auto& [id, enemy] : battle.control->EnemyDicts()) EXPECT_LT(Distance(enemy->FootPos(), first), 3.5f);
}

TEST_F(FieldTest, AnEnemyWithoutExperienceStillCounts) {
  RealBattle battle;
  auto& row = const_cast<Config::EnemyExpWeight&>(Tables::TbEnemyExpWeight.Get("Enemy_Pillowfoot"));
  const int weight = std::exchange(row.ExpWeight, 0), before = ::Run().enemiesTotalKilled;
  RealBattle::Fell(battle.Send("Enemy_Pillowfoot", battle.Hero().FootPos() + Vec3{9, 0, 0}));
  EXPECT_EQ(::Run().enemiesTotalKilled, before + 1);
  row.ExpWeight = weight;
}

TEST_F(FieldTest, AnElementThatTakesHoldShowsItsSign) {
  RealBattle battle;
  ContractController::Instance->AddContract(7003);  // Electric, whose hits have a look of their own
  battle.Cards().AddElements({ElementType::Thunder, ElementType::Thunder, ElementType::Wind});
  EntityTargetable& foe = battle.Send("Enemy_Pillowfoot", battle.Hero().FootPos() + Vec3{9, 0, 0});
  for (const char* element : {"Thunder", "Water", "Wind", "Ice"}) foe.BuffLogic->AddBuff(element, &battle.Hero());
  battle.Play(0.1);
  const auto isSign = [](const WorldText* label) { return label->text.find("<sprite") != std::string::npos; };
  EXPECT_EQ(std::ranges::count_if(World::FindAll<WorldText>(), isSign), 4);
}

TEST_F(FieldTest, ADeadHeroSpeedsUpNoTower) {
  RealBattle battle;
  EntityTargetable& tower = battle.Build(PlaceHolderType::Tower, "Tower_Bow_1");
  const float pause = tower.GetAttribute(AttributeType::coolDown);
  battle.Hero().GetNode().SetWorldPosition(tower.FootPos() + Vec3{1, 0, 0});
  battle.Cards().AddByAffix(AddAffixInfo::Create("Global_Neighbours", AffixFrom::Card, "1"));
  battle.Play(1);
  EXPECT_LT(tower.GetAttribute(AttributeType::coolDown), pause);
  RealBattle::Fell(battle.Hero());
  battle.Play(1);
  ASSERT_TRUE(battle.Hero().IsDead);
  EXPECT_EQ(tower.GetAttribute(AttributeType::coolDown), pause);
}

// The task and the season also count the step on which the player fell, the stage only those that were won.
TEST_F(FieldTest, StepsOfTheStairsAreCountedAfterAWinAndALoss) {
  for (const bool isWin : {true, false}) {
    RealBattle battle("Stage_Tower");
    battle.Again([] {}, TowerStage);
    const int step = ::Run().CurrentWave = ::Run().TotalWave;
    isWin ? battle.control->EndWave() : (void)battle.control->BattleLose();
    ASSERT_EQ(::Run().IsGameWin, isWin);
    EXPECT_EQ(Progress().GetData(TaskConditionType::TowerStageClear), step);
    EXPECT_EQ(Activities().GetMaxStageNo(GameMode::TOWER), step);
    EXPECT_EQ(Stages().maxTowerEndlessFinishWaveV2, isWin ? step : step - 1);
  }
}
