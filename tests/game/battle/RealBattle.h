#pragma once
// A battle with the real content, tables and windows. Fight brings a crowd around the hero. The hero gains no levels,
// whose windows would stop the game: the test gives cards and affixes. Needs RealContent.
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
#include "game/player/GameProgressData.h"
#include "game/save/GameSaveStore.h"
#include "tests/Folders.h"
#include "tests/TestFolder.h"

struct RealContent {
  RealContent() {
    Content::Open(ContentFolder);
    ConfigSystem::Open(TableFolder);
  }
};

class RealBattle {
 public:
  explicit RealBattle(const char* scene = "GalleryBattle") {
    GameSaveStore::folder = folder.path;
    GameSaveStore::SetCurrentObjectId("test");
    SeedRun(1);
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
        control->SpawnEnemy("Enemy_Pillowfoot", Hero().FootPos() + Scatter.OnSphere().OnGround().Normalized() * 4);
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
