// The stages as a player walks them, without rules and without a picture.
#include <gtest/gtest.h>

#include <set>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/Ground.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/FrameLoop.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Stage.h"
#include "game/config/Wave.h"
#include "tests/Folders.h"

namespace {
struct StageScenesTest : testing::Test {
  StageScenesTest() {
    Content::Open(ContentFolder);
    ConfigSystem::Open(TableFolder);
  }
  ~StageScenesTest() override { FrameLoop::Reset(); }

  static bool Exists(const std::string& scene) {
    static const std::vector<std::string> names = Content::TreeNames();
    return std::ranges::count(names, scene);
  }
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
  static std::set<std::string> ReadyScenes() {
    std::set<std::string> scenes;
    for (const Config::StageData& stage : Tables::TbStageData.DataList())
      if (Exists(stage.StageSceneName)) scenes.insert(stage.StageSceneName);
    return scenes;
  }
};
}  // namespace

TEST_F(StageScenesTest, TheDrowseFindTheirWayFromEveryPlaceThatTheirWavesName) {
  EXPECT_FALSE(ReadyScenes().empty());
  std::string loaded;
  for (const Config::StageData& stage : Tables::TbStageData.DataList()) {
    if (!Exists(stage.StageSceneName)) continue;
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
      NavigationGround& ground = Ways::Ground();
      EXPECT_TRUE(ground.IsWalkable(place->WorldPosition())) << name;
      EXPECT_EQ(ground.RegionOf(place->WorldPosition()), ground.RegionOf(camp->WorldPosition())) << name;
    }
  }
}

// Who walks straight on in any direction is stopped before the beach, and has come to every slot.
TEST_F(StageScenesTest, TheHeroReachesEverySlotAndNeverTheWater) {
  const uint32_t solid = MaskOf(static_cast<int>(Layer::ground)) | MaskOf(static_cast<int>(Layer::wall));
  for (const std::string& scene : ReadyScenes()) {
    SCOPED_TRACE(scene);
    Load(scene);
    const auto& island = *static_cast<const Island*>(World::Running<Island>().front());
    const Vec3 start = Place("PlayerBornPoint")->WorldPosition() + Vec3{0, .8f, 0};
    CharacterController hero(Physics::World(), {.radius = .45f, .height = 1.5f, .solidLayers = solid}, start);
    for (int degrees = 0; degrees < 360; degrees += 10) {
      hero.Place(start);
      const Vec3 way = Quat::FromEuler({0, static_cast<float>(degrees), 0}).Forward();
      for (int step = 0; step < 500; step++) hero.SimpleMove(way * 6, FrameTime::FixedStep);
      EXPECT_TRUE(island.Covers(hero.Position(), -.5f)) << "towards " << degrees << " degrees";
      EXPECT_NEAR(hero.Position().y, .75f, .1f) << "towards " << degrees << " degrees";
    }
    for (const auto& place : World::Find("LevelDesign")->Children())
      EXPECT_TRUE(Ways::Ground().IsWalkable(place->WorldPosition())) << place->name;
  }
}
