// The stages as a player walks them, without rules and without a picture.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <map>
#include <set>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/Camera.h"
#include "engine/visual/Ground.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/FrameLoop.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/config/Activity.h"
#include "game/config/Actor.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Wave.h"
#include "tests/Folders.h"

namespace {
struct StageScenesTest : testing::Test {
  StageScenesTest() {
    Content::Open(ContentFolder);
    ConfigSystem::Open(TableFolder);
  }
  ~StageScenesTest() override { FrameLoop::Reset(); }

  static void Load(const std::string& scene) {
    ASSERT_TRUE(Content::LoadScene(scene));
    FrameLoop::Run(0.02), FrameLoop::End();
  }
  static const Node* Place(const std::string& name) { return World::Find("LevelDesign/" + name); }
  // The landing places and slots that the tables name for the stage.
  static std::set<std::string> NamedPlaces(const Config::StageData& stage) {
    std::set<std::string> names;
    for (const auto& wave : stage.WaveDetail_Ref->Wave)
      for (const auto& group : wave.WaveData) names.insert(group.BornPoint);
    if (const auto* built = Tables::TbStagePreGeneration.GetOrDefault(stage.WaveInfo))
      for (const auto& building : built->PreData) names.insert(building.PlaceHolderName);
    return names;
  }
  static std::set<std::string> AllScenes() {
    std::set<std::string> scenes;
    for (const Config::StageData& stage : Tables::TbStageData.DataList()) scenes.insert(stage.StageSceneName);
    for (const Config::ActivityStageDetail& game : Tables::TbActivityStageDetail.DataList())
      scenes.insert(game.StageSceneName);
    return scenes;
  }
};
}  // namespace

TEST_F(StageScenesTest, TheDrowseFindTheirWayFromEveryPlaceThatTheirWavesName) {
  std::string loaded;
  for (const Config::StageData& stage : Tables::TbStageData.DataList()) {
    if (std::exchange(loaded, stage.StageSceneName) != stage.StageSceneName) Load(stage.StageSceneName);
    SCOPED_TRACE(stage.StageSceneName + ", " + stage.WaveInfo);
    const Node* camp = Place("BaseCamp");
    ASSERT_TRUE(camp && Place("PlayerBornPoint"));
    for (const char* eye : {"PlayerCamera", "BattleCamera"})  // code finds them by name
      ASSERT_TRUE(World::Find(eye) && World::Find(eye)->Get<VirtualCamera>()) << eye;
    const Node* animated = World::Find("StageWaveAniControl");
    for (const auto& wave : stage.WaveInfo_Ref->Wave) {
      if (wave.WaveAnimation.empty()) continue;
      ASSERT_TRUE(animated);
      EXPECT_GE(AnimationSet::Get(animated->Get<Animator>()->clips)->Find(wave.WaveAnimation), 0);
    }
    for (const std::string& name : NamedPlaces(stage)) {
      const Node* place = Place(name);
      ASSERT_TRUE(place) << name;
      NavigationGround& ground = SceneNavigation::Ground();
      EXPECT_TRUE(ground.IsWalkable(place->WorldPosition())) << name;
      EXPECT_EQ(ground.RegionOf(place->WorldPosition()), ground.RegionOf(camp->WorldPosition())) << name;
      const auto [x, y, z] = place->WorldPosition();
      const float reach = World::Find("minimap/MinimapCamera")->Get<Camera>()->halfHeight;
      EXPECT_TRUE(std::abs(x) < reach && std::abs(z) < reach * 188 / 298) << name << " lies beyond the map's edge";
    }
  }
}

// Each star must be attainable in its stage: gates count them.
TEST_F(StageScenesTest, AStageOffersTheBuildingsOfItsGoals) {
  const auto level = [](PlaceHolderType building, size_t step) {  // that the lamp must have
    const Config::BuildingBaseInfo& row = Tables::TbBuildingBaseInfo.Get(building);
    return row.CanUpgrade ? row.BuildBean.at(step).NeedLevel : row.BuildDraw.at(step).NeedLevel;
  };
  std::string loaded;
  for (const Config::StageData& stage : Tables::TbStageData.DataList()) {
    if (std::exchange(loaded, stage.StageSceneName) != stage.StageSceneName) Load(stage.StageSceneName);
    const auto places = [](PlaceHolderType type) {
      return std::ranges::count(World::FindAll<BuildHolder>(), type, &BuildHolder::placeHolderType);
    };
    for (const Config::StageTask* goal : stage.StageTask_Ref) {
      SCOPED_TRACE(stage.StageSceneName + ", " + goal->TaskName);
      if (goal->ConditionType == TaskConditionType::RequireAllMineLv3) {  // "both diggers"
        EXPECT_EQ(places(PlaceHolderType::MineSite), 2);
        EXPECT_GE(stage.MaxCampLevel, level(PlaceHolderType::MineSite, 2));
      }
      if (goal->ConditionType == TaskConditionType::RequireOneTowerLv3)
        EXPECT_GE(stage.MaxCampLevel, level(PlaceHolderType::Tower, 2));
      if (goal->ConditionType == TaskConditionType::RequireActiveContract_2) EXPECT_GE(stage.MaxCampLevel, 3);
      if (goal->ConditionType == TaskConditionType::NoStageTrap)
        EXPECT_TRUE(places(PlaceHolderType::StageTrap) && !stage.StageTrapName.empty());
    }
  }
}

// Players build along the road: it must lie where the Drowse walk, who take the shortest way over free ground. Rugs
// push against them.
TEST_F(StageScenesTest, TheDrowseWalkWhereTheRoadIsDrawn) {
  const auto isOnRoad = [](Vec3 point, float beside = .3f) {
    return std::ranges::any_of(World::Running<Road>(), [&](const Component* road) {
      return static_cast<const Road*>(road)->Covers(point, beside);
    });
  };
  for (const std::string& scene : AllScenes()) {
    SCOPED_TRACE(scene);
    Load(scene);
    if (World::Running<Road>().empty()) continue;
    const NavigationGround& ground = SceneNavigation::Ground();
    FlowField way;
    const int goal = ground.CellOf(Place("BaseCamp")->WorldPosition());
    way.Begin(ground, goal);
    for (const BuildHolder* holder : World::FindAll<BuildHolder>()) {
      const Node& place = holder->GetNode();
      int cell = ground.CellOf(place.WorldPosition()), work = ground.CellCount();
      ASSERT_TRUE(way.Reach(cell, work)) << place.name;
      if (holder->placeHolderType == PlaceHolderType::SlowTrap)
        EXPECT_LT(Dot(place.Forward(), ground.Center(way.NextCorner(cell)) - place.WorldPosition()), 0) << place.name;
      if (holder->placeHolderType == PlaceHolderType::StageTrap)  // an alarm clock must reach them
        EXPECT_TRUE(isOnRoad(place.WorldPosition(), 3.5f)) << place.name;
      if (holder->placeHolderType != PlaceHolderType::BornPoint) continue;
      int points = 0;
      std::string beside;
      while (cell != goal) {
        const Vec3 from = ground.Center(cell), to = ground.Center(cell = way.NextCorner(cell));
        for (float at = 0; at < 1; at += 1 / Distance(from, to), points++)
          if (const Vec3 point = Lerp(from, to, at); !isOnRoad(point))
            beside += fmt::format("({:.0f},{:.0f})", point.x, point.z);
      }
      EXPECT_LE(std::ranges::count(beside, '('), points / 8) << place.name << ", beside the road at " << beside;
    }
  }
}

// Blows, wind and rugs push enemies everywhere. One that got stuck in a corner would keep the battle from ending.
TEST_F(StageScenesTest, TheDrowseGoOnFromEverySpotOfTheGround) {
  for (const std::string& scene : AllScenes()) {
    SCOPED_TRACE(scene);
    Load(scene);
    Navigation& ways = SceneNavigation::Now();
    NavigationAgent agent(ways);
    std::string stuck;
    for (const char* goal : {"BaseCamp", "Tower_1"})
      for (float x = -16; x <= 16; x += 0.2f)
        for (float z = -12; z <= 12; z += 0.2f) {
          const Vec3 from{x, 0, z}, to = Place(goal)->WorldPosition();
          if (Distance(from, to) < 4 || !ways.ground.IsWalkable(from)) continue;
          agent.Place(from);
          agent.SetEnabled(true);
          agent.SetDestination(to);
          const auto isHere = [&] { return Distance(agent.Position(), from) < 0.5f; };
          for (float t = 0; t < 1 || (t < 20 && isHere()); t += FrameTime::FixedStep) ways.Step(FrameTime::FixedStep);
          if (isHere()) stuck += fmt::format("({:.1f},{:.1f})", x, z);
          agent.SetEnabled(false);
        }
    EXPECT_EQ(stuck, "");
  }
}

// Straight on in any direction, the hero is stopped before the beach. All slots lie on walkable ground.
TEST_F(StageScenesTest, TheHeroReachesEverySlotAndNeverTheWater) {
  const uint32_t solid = MaskOf(static_cast<int>(Layer::ground)) | MaskOf(static_cast<int>(Layer::wall));
  for (const std::string& scene : AllScenes()) {
    SCOPED_TRACE(scene);
    Load(scene);
    const Vec3 start = Place("PlayerBornPoint")->WorldPosition() + Vec3{0, .8f, 0};
    CharacterController hero(Physics::World(), {.radius = .45f, .height = 1.5f, .solidLayers = solid}, start);
    for (int degrees = 0; degrees < 360; degrees += 10) {
      hero.Place(start);
      const Vec3 way = Quat::FromEuler({0, static_cast<float>(degrees), 0}).Forward();
      for (int step = 0; step < 500; step++) hero.SimpleMove(way * 6, FrameTime::FixedStep);
      EXPECT_TRUE(SceneNavigation::Ground().Nearest(hero.Position(), 2.5f)) << "towards " << degrees << " degrees";
      EXPECT_NEAR(hero.Position().y, .75f, .1f) << "towards " << degrees << " degrees";
    }
    for (const auto& place : World::Find("LevelDesign")->Children())
      EXPECT_TRUE(SceneNavigation::Ground().IsWalkable(place->WorldPosition())) << place->name;
    // The alarm clock stands there from the start, and must not block the hero's way to the lamp.
    const Node* clock = Place("StageTrap_1");
    const Vec3 from = Place("PlayerBornPoint")->WorldPosition(), way = Place("BaseCamp")->WorldPosition() - from;
    for (float at = 0; clock && at < 1; at += 0.05f) EXPECT_GT(Distance(from + way * at, clock->WorldPosition()), 1.5f);
  }
}

TEST_F(StageScenesTest, TheHeroSlidesPastBuildings) {
  for (const char* building : {"Building", "BaseCamp_1"}) {
    const auto& parts = Content::Find(building)->Children();
    World::Spawn(**std::ranges::find(parts, "plinth", [](const auto& part) { return part->name; }));
    CharacterController hero(Physics::World(), {.radius = .45f, .height = 1.5f}, {});
    for (int degrees = 0; degrees < 360; degrees += 45) {
      const Quat turn = Quat::FromEuler({0, static_cast<float>(degrees), 0});
      const Vec3 way = turn.Forward();
      hero.Place(turn * Vec3{.1f, .76f, -3});
      for (float t = 0; t < 2.5f; t += FrameTime::FixedStep)
        hero.Move(way * 5 * FrameTime::FixedStep, FrameTime::FixedStep);
      EXPECT_GT(Dot(hero.Position(), way), 3) << building << " towards " << degrees << " degrees";
    }
    FrameLoop::Reset();
  }
}

// Players build where they stand, and what they build pushes them aside or up. From there the hero must find back.
TEST_F(StageScenesTest, NoBuildingShutsTheHeroInOrOut) {
  struct Spot {
    Vec3 at;
    std::vector<size_t> from;  // the spots that lead here
    bool leadsBack = false;
  };
  const uint32_t solid = MaskOf(static_cast<int>(Layer::ground)) | MaskOf(static_cast<int>(Layer::wall));
  const Vec3 middle{0, .76f, 0};  // of the hero
  for (const std::string& scene : AllScenes()) {
    Load(scene);
    CharacterController hero(Physics::World(), {.radius = .45f, .height = 1.5f, .solidLayers = solid}, {});
    const auto walk = [&](Vec3 from, int side, int steps) {  // and on until he lands
      const Vec3 way = Quat::FromEuler({0, 45.f * static_cast<float>(side), 0}).Forward() * 6;
      hero.Place(from);
      for (; steps > 0 || (steps > -50 && !hero.IsOnGround()); steps--) hero.SimpleMove(way, FrameTime::FixedStep);
      return hero.Position();
    };
    std::vector<Spot> spots{{Place("PlayerBornPoint")->WorldPosition() + middle}};
    std::vector<std::pair<const Node*, Node*>> plinths;
    for (BuildHolder* slot : World::FindAll<BuildHolder>()) {
      const auto* row = Tables::TbBuildingBaseInfo.GetOrDefault(slot->placeHolderType);
      if (!row || row->BuildBean.empty()) continue;
      for (const auto& part : Content::Find(row->BuildBean.front().BuildingName)->Children())
        if (part->name == "plinth") plinths.emplace_back(part.get(), &slot->GetNode());
      for (int side = 0; side < 8; side++)
        for (int steps = 0; steps <= 16; steps += 4)
          spots.push_back({walk(slot->GetNode().WorldPosition() + middle, side, steps)});
    }
    for (const auto& [plinth, slot] : plinths) World::Spawn(*plinth, slot);

    const auto cell = [](Vec3 at) {  // a third of a metre
      return std::array{FloorToInt(at.x * 3), FloorToInt(at.y * 3), FloorToInt(at.z * 3)};
    };
    std::map<std::array<int, 3>, size_t> known{{cell(spots[0].at), 0}};
    for (size_t i = 0; i < spots.size(); i++)
      for (int side = 0; side < 8 && spots[i].at.y > 0; side++) {
        const Vec3 at = walk(spots[i].at, side, 4);
        const auto [spot, isNew] = known.try_emplace(cell(at), spots.size());
        if (isNew) spots.push_back({at});
        spots[spot->second].from.push_back(i);
      }
    std::vector<size_t> open{0};
    while (!open.empty()) {
      Spot& spot = spots[open.back()];
      open.pop_back();
      if (!std::exchange(spot.leadsBack, true)) open.insert(open.end(), spot.from.begin(), spot.from.end());
    }
    const auto lost = std::ranges::find(spots, false, &Spot::leadsBack);
    if (lost != spots.end()) ADD_FAILURE() << scene << ": no way back from " << lost->at.x << ", " << lost->at.z;
  }
}
