#pragma once
// A battle with the real content, tables and windows. Fight brings a crowd around the hero. The hero gains no levels,
// whose windows would stop the game: the test gives cards and affixes. Needs RealContent.
#include <fmt/format.h>

#include "base/Random.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "game/battle/equipment/BattleEntityEquipBase.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/config/ConfigSystem.h"
#include "game/config/StageType.h"
#include "game/config/Wave.h"
#include "game/player/GameProgressData.h"
#include "game/save/GameSaveStore.h"
#include "tests/Folders.h"
#include "tests/TestFolder.h"

// The waves of these battles, so that tuning a stage changes no test.
struct Arrival {
  int wave;
  float second;
  int place;
  const char* enemy;
  int number;
};
constexpr Arrival Arrivals[] = {
    {1, 0, 1, "Enemy_Pillowfoot", 6},   {1, 5, 2, "Enemy_Slipperdash", 7},   {1, 10, 1, "Enemy_Pillowfoot", 7},
    {2, 0, 1, "Enemy_Lampmoth", 5},     {2, 4, 2, "Enemy_Pillowfoot", 8},    {2, 9, 2, "Enemy_Lampmoth", 5},
    {2, 14, 1, "Enemy_Lampmoth", 5},    {3, 0, 1, "Enemy_Slipperdash", 12},  {3, 4, 2, "Enemy_Pillowfoot", 8},
    {3, 8, 2, "Enemy_BootExpress", 1},  {3, 9, 1, "Enemy_Slipperdash", 8},   {3, 15, 2, "Enemy_Slipperdash", 10},
    {4, 0, 1, "Enemy_Slipperdash", 10}, {4, 4, 2, "Enemy_Bedpost", 1},       {4, 8, 1, "Enemy_BootExpress", 1},
    {4, 9, 1, "Enemy_Bedpost", 1},      {4, 12, 2, "Enemy_Slipperdash", 10}, {4, 16, 1, "Enemy_Pillowfoot", 6},
    {5, 0, 1, "Enemy_Yawnpipe", 5},     {5, 4, 2, "Enemy_Pillowfoot", 10},   {5, 8, 1, "Enemy_BootExpress", 1},
    {5, 9, 2, "Enemy_BootExpress", 1},  {5, 12, 2, "Enemy_Yawnpipe", 5},     {5, 16, 1, "Enemy_Yawnpipe", 4},
    {6, 0, 1, "Enemy_Pillowfoot", 9},   {6, 4, 3, "Boss_Bolster", 1},        {6, 8, 1, "Enemy_Slipperdash", 10},
    {6, 12, 2, "Enemy_BootExpress", 1}, {6, 13, 1, "Enemy_BootExpress", 1},  {6, 15, 2, "Enemy_Pillowfoot", 8},
    {6, 22, 2, "Enemy_Slipperdash", 9}};

struct RealContent {
  RealContent() {
    Content::Open(ContentFolder);
    ConfigSystem::Open(TableFolder);
    auto& waves = const_cast<Config::WaveDetailData&>(Tables::TbWaveDetailData.Get("Wave_1_3_Normal")).Wave;
    for (Config::WaveDetail& wave : waves) wave.WaveData.clear();
    for (const auto& [wave, second, place, enemy, number] : Arrivals)
      waves[wave - 1].WaveData.push_back({second, fmt::format("Landing_{}", place), 1.5, {{enemy, number}}});
  }
};

class RealBattle {
 public:
  explicit RealBattle(const char* scene = "GalleryBattle") {
    GameSaveStore::folder = folder.path;
    GameSaveStore::SetCurrentObjectId("test");
    Util::InitRandom(1);
    Progress().BeginTempCollect();
    Content::LoadScene(scene);
    Enter({1, 3, StageType::Normal});
  }
  virtual ~RealBattle() {
    control->OnLeave(false);
    control = nullptr;
    FrameLoop::Reset();
    GameSaveStore::folder.clear();
  }

  // Leaves the battle, calls `atHome`, and enters the next one.
  void Again(const std::function<void()>& atHome, const StageInfo& stage = {1, 3, StageType::Normal}) {
    control->OnLeave(false);
    atHome();
    Enter(stage);
  }

  EntityTargetable& Hero() { return *control->playerHero; }
  EntityAffixHolderInfo& Cards() { return *Hero().stateInfo->holderInfo; }
  void Play(double seconds) {
    constexpr double Frame = 0.02;
    for (double t = 0; t < seconds; t += Frame) {
      control->OnUpdate(Frame);
      FrameLoop::Run(Frame);
      FrameLoop::End();
    }
  }
  // Pillows from all sides; fallen ones are replaced, and the hero is healed.
  void Fight(double seconds, size_t crowd = 12) {
    for (double t = 0; t < seconds; t += 0.5) {
      if (control->BattleStatusType != BattleStatusType::InBattle) BattleWaveStart.Send();
      for (auto here = control->EnemyDicts().size(); here < crowd; here++)
        control->SpawnEnemy("Enemy_Pillowfoot",
                            Hero().FootPos() + Util::EngineRandom.OnSphere().OnGround().Normalized() * 4);
      Hero().HpAddRatio(1);
      Play(0.5);
    }
  }
  EntityTargetable& Send(const std::string& enemy, Vec3 place) {
    control->SpawnEnemy(enemy, place);
    Play(0.5);
    for (const auto& [id, one] : control->EnemyDicts())
      if (one && one->ActorName == enemy) return *one;
    throw std::runtime_error(enemy + " has not come");
  }
  static void Fell(EntityTargetable& actor) {
    auto hit = DamageInfo::Create(nullptr, &actor);
    hit->Damage = 2 * actor.maxHp;
    actor.TakeDamage(std::move(hit));
  }
  EntityTargetable& Build(PlaceHolderType kind, const std::string& building) {
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
      if (slot->placeHolderType != kind || slot->buildingBase) continue;
      slot->CreateBuildingByName(building, 0, 1);
      Play(0.5);
      return *slot->buildingBase;
    }
    throw std::runtime_error("no free slot for " + building);
  }

  void Enter(const StageInfo& stage) {
    control = BattleControl::Create();
    control->OnEnter(stage);
    Play(0.5);
    BattleRunData::Instance().NeedExp = BattleRunData::NoMoreLevels;  // no window stops the game
    BattleWaveStart.Send();
  }

  TestFolder folder;
  Pooled<BattleControl> control;
  std::string errors;  // all that are logged
  Log::Listener log{[this](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Error) errors += std::string(text) + "\n";
  }};
};
