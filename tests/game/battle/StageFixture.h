#pragma once
// A stage of two waves on a small field. Its enemies stand still until the test kills them.
#include "framework/Windows.h"
#include "game/battle/entity/BattleEntityAttackerInfo.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/player/GameProgressData.h"
#include "game/player/StageData.h"
#include "game/save/GameSaveStore.h"
#include "tests/game/battle/BattleFixture.h"

struct TestFoe : EntityTargetable {
  void OnShow(Recyclable* info) override {
    EntityTargetable::OnShow(info);
    GetNode().SetWorldPosition(dynamic_cast<BattleEntityAttackerInfo&>(*info).bornPos);
    BattleControl::Instance->AddEnemyToDict(Id(), *this);
  }
  void OnHide(bool isShutdown) override {
    if (BattleControl::Instance) BattleControl::Instance->RemoveEnemyFromDict(Id());
    EntityTargetable::OnHide(isShutdown);
  }
};
REGISTER(Component, TestFoe);

struct StageFixture : BattleFixture {
  static constexpr StageInfo Stage{1, 1, StageType::Normal};
  Pooled<BattleControl> control;
  // The waves in the tables. A test may change them before Enter.
  std::vector<Config::WaveBean> waves{{.Waveid = 1, .WaveExp = 50}, {.Waveid = 2, .WaveExp = 30}};
  std::vector<Config::WaveDetail> details{
      {1,
       {{.SpawnTime = 0, .BornPoint = "Landing", .Enemys = {{"Foe", 2}, {"Brute", 1}}},
        {.SpawnTime = 1, .BornPoint = "Landing", .Enemys = {{"Foe", 1}}}}},
      {2, {{.SpawnTime = 0, .BornPoint = "Landing", .Enemys = {{"Foe", 1}}}}}};
  std::vector<Config::PreBuildingBean> preBuilt;
  Config::StageData stage{.Chapter = 1,
                          .Id = 1,
                          .StageType = StageType::Normal,
                          .WaveInfo = "Waves",
                          .WaveDetail = "Waves",
                          .DefaultGold = 20,
                          .MaxCampLevel = 3};

  StageFixture() {
    GameSaveStore::folder = content.path;
    GameSaveStore::SetCurrentObjectId("testUser");
    content.Write("Foe.tree", "- Foe : TestActor\n  TestFoe enemyType=Fighter\n");
    content.Write("Brute.tree", "- Brute : Foe\n");
    content.Write("TestPlayer.tree", "- TestPlayer : Hero\n");
    for (const char* name : {"Camp_1", "Camp_2", "Bow_1", "Bow_2", "Fence_1"})
      content.Write(std::string(name) + ".tree", std::string("- ") + name + " : Tower\n");
    for (const char* name :
         {"BattleEntityRoot", "TextFloatingCanvas", "IndicatorCanvas", "Preview_BaseCamp", "Preview_Tower",
          "Preview_Obstacle", "Hintray_BaseCamp", "Hintray_Tower", "Hintray_Obstacle", "Ruin"})
      content.Write(std::string(name) + ".tree", std::string("- ") + name + "\n");
    content.Write("BattleEntityPlaceHolder.tree", R"(- BattleEntityPlaceHolder
  BattleEntityPlaceHolder placeHolderViewGo=empty enoughMoneyGo=money sightViewGo=sight holderCollider=trigger
  - empty
  - money
  - sight
  - trigger
    CapsuleCollider radius=1 height=3 isTrigger=true hears=[targetable]
    BuildingTrigger
)");
    content.Write("UIBattleLevelStart.tree", R"(- UIBattleLevelStart
  - m_goRoot
    - m_btnStartWave
      Box
      Button
      - root
        - m_goCanbuild
)");
    content.Write("Field.tree", R"(- LevelDesign
  LevelDesign
  - Camp at=(-10,0,0)
    BuildHolder placeHolderType=BaseCamp
  - Tower_1
    BuildHolder placeHolderType=Tower
  - Tower_2 at=(0,0,6)
    BuildHolder placeHolderType=Tower showLevel=2
  - Fence at=(0,0,-6)
    BuildHolder placeHolderType=Obstacle
  - Start at=(-6,0,0)
    BuildHolder placeHolderType=PlayerBornPoint
  - Landing at=(10,0,0)
    BuildHolder placeHolderType=BornPoint
)");
    Content::Open(content.path);
    std::vector<Config::ActorBaseInfo> actors{Row("Foe", CampType::Attacker), Row("Brute", CampType::Attacker),
                                              Row("TestPlayer", CampType::Defender)};
    for (const char* name : {"Camp_1", "Camp_2", "Bow_1", "Bow_2", "Fence_1"}) {
      actors.push_back(Row(name, CampType::Defender));
      actors.back().DeadEntity = "Ruin";
    }
    GiveRows(actors);
    tables.Set(Tables::TbEnemyExpWeight, std::vector<Config::EnemyExpWeight>{{.ActorName = "Foe", .ExpWeight = 1},
                                                                             {.ActorName = "Brute", .ExpWeight = 2}});
    tables.Set(Tables::TbHeroBattleExp, std::vector<Config::HeroBattleExp>{{2, 10}, {3, 20}});
    tables.Set(Tables::TbBuildingBaseInfo,
               std::vector<Config::BuildingBaseInfo>{
                   {.BuildingType = PlaceHolderType::BaseCamp,
                    .TriggerRadius = 2,
                    .CanUpgrade = true,
                    .BuildBean = {{"Camp_1", 0, 1}, {"Camp_2", 8, 1}}},
                   {.BuildingType = PlaceHolderType::Tower,
                    .TriggerRadius = 1,
                    .CanChooseCard = true,
                    .BuildBean = {{"Bow_1", 4, 1}},
                    .BuildDraw = {{1, 2, 7, 1}, {1, 3, 12, 1}, {0, 0, 0, 9}}},
                   {.BuildingType = PlaceHolderType::Obstacle, .TriggerRadius = 1, .BuildBean = {{"Fence_1", 2, 1}}}});
  }
  ~StageFixture() override {
    if (control) control->OnLeave(false);
    control = nullptr;
    FrameLoop::Reset();
    GameSaveStore::folder.clear();
  }

  // Enters, and lets everything arrive.
  void Enter(const StageInfo& info = Stage, const char* scene = "Field") {
    tables.Set(Tables::TbStageData, std::vector{stage});
    tables.Set(Tables::TbWaveInfo, std::vector<Config::WaveInfo>{{"Waves", waves}});
    tables.Set(Tables::TbWaveDetailData, std::vector<Config::WaveDetailData>{{"Waves", details}});
    tables.Set(Tables::TbStagePreGeneration, std::vector<Config::StagePreGeneration>{{"Waves", preBuilt}});
    Progress().BeginTempCollect();
    Content::LoadScene(scene);
    control = BattleControl::Create();
    control->OnEnter(info);
    Play(0.2);
  }
  void Play(double seconds) {
    for (int i = 0; i < std::lround(seconds / FrameSeconds); i++) {
      control->OnUpdate(static_cast<float>(FrameSeconds));
      RunFrames(1);
    }
  }
  void StartWave() {
    BattleWaveStart.Send();
    Play(0.1);
  }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
  static bool IsOpen(const char* window) { return Windows::IsOpen(Windows::Named(window)); }
  static BattleEntityPlaceHolder& Slot(const std::string& name) {
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (slot->holderName == name) return *slot;
    throw std::runtime_error("no slot " + name);
  }
  void Build(const std::string& slot, const std::string& building, int levelGain = 1) {
    Slot(slot).CreateBuildingByName(building, 0.1f, levelGain);
    Play(0.3);
  }
};
