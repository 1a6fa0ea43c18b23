#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/visual/CurvedLine.h"
#include "engine/visual/Paint.h"
#include "engine/visual/ParticleSystem.h"

namespace {
struct ParticleSystemTest : testing::Test {
  Node* node = World::Create("effect");
  ParticleSystem* upper = node->Add<ParticleSystem>();
  ParticleSystem* lower = World::Create("layer", node)->Add<ParticleSystem>();
  int stopped = 0;

  ParticleSystemTest() {
    Animator::hasRenderer = true;  // without a renderer particles do not move
    upper->burst = 3;
    upper->duration = 0.1f;
    upper->life = {0.5f, 0.5f};
    lower->rate = 10;
    lower->loop = true;
    lower->life = {0.2f, 0.2f};
    upper->stopped = [this] { stopped++; };
    World::Start();
  }
  static void Run(double seconds) {
    for (double t = 0; t < seconds - 0.01; t += 0.05) {
      Time.Advance(0.05);
      World::Update();
      World::LateUpdate();
    }
  }
  ~ParticleSystemTest() override {
    Animator::hasRenderer = false;
    World::Reset();
  }
};
}  // namespace

TEST_F(ParticleSystemTest, StoppingLetsTheLastOnesFinish) {
  upper->Play();
  Run(1);
  EXPECT_TRUE(upper->particles.empty());
  EXPECT_EQ(stopped, 0);  // the layer below still emits
  EXPECT_FALSE(lower->particles.empty());
  upper->Stop();
  EXPECT_FALSE(lower->particles.empty());
  Run(0.3);
  EXPECT_EQ(stopped, 1);
  Run(1);
  EXPECT_EQ(stopped, 1);
  upper->Play();
  Run(0.05);
  EXPECT_EQ(upper->particles.size(), 3u);
}

TEST_F(ParticleSystemTest, EffectsGrowWithTheirNode) {
  node->SetScale({2, 2, 2});
  node->SetPosition({10, 0, 0});
  upper->emitter = Emitter::Ring;
  upper->radius = 1;
  upper->speed = {1, 1};
  upper->isEven = true;
  upper->size = {0.5f, 0.5f};
  upper->Play();
  Run(0.1);  // the burst comes in the first step and moves in the second
  ASSERT_EQ(upper->particles.size(), 3u);
  for (Particle& p : upper->particles) {
    EXPECT_NEAR(Distance(p.position, {10, 0, 0}), 2.1f, 1e-4);
    EXPECT_EQ(p.size, 1);
  }
}

TEST_F(ParticleSystemTest, APausedGameStopsTheWorldAndNoWindow) {
  lower->unscaled = true;
  upper->rate = 100;
  upper->limit = 20;
  upper->loop = true;
  upper->Play();
  Run(1);
  EXPECT_EQ(upper->particles.size(), 20u);
  Time.paused = true;
  const float age = upper->particles[0].age, windowAge = lower->particles.at(0).age;
  Run(0.05);
  EXPECT_EQ(upper->particles[0].age, age);
  EXPECT_NE(lower->particles.at(0).age, windowAge);
}

TEST_F(ParticleSystemTest, ACurvedLineHangsOnBothEnds) {
  node->SetPosition({19, 0, 0});
  Node* target = World::Create("target");
  auto& points = node->Add<Line>()->points;
  auto* curve = node->Add<CurvedLine>();
  curve->StartCurvedLine(node, target, 1, 2);
  Run(0.05);
  ASSERT_EQ(points.size(), 51u);
  EXPECT_EQ(node->ToWorld(points.front()), Vec3(19, 1, 0));
  EXPECT_EQ(node->ToWorld(points.back()), Vec3(0, 2, 0));
  target->Destroy();
  Run(0.05);
  EXPECT_EQ(points.size(), 51u);
  curve->EndCurvedLine();
  EXPECT_TRUE(points.empty());
}
