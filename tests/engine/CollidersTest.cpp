#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/Colliders.h"
#include "framework/FrameLoop.h"

namespace {
std::string heard;
struct Ear : Component {
  void TriggerEntered(Collider& other) override { heard += "+" + other.GetNode().name; }
  void TriggerExited(Collider& other) override { heard += "-" + other.GetNode().name; }
};

struct CollidersTest : testing::Test {
  CollidersTest() { heard.clear(); }
  ~CollidersTest() override { FrameLoop::Reset(); }
  static Node* Ball(const char* name, Vec3 at, Layer layer) {
    Node* node = World::Create(name);
    node->SetPosition(at);
    node->layer = static_cast<int>(layer);
    node->Add<SphereCollider>();
    return node;
  }
  static void Steps(int count) {
    for (int i = 0; i < count; i++) {
      FrameLoop::Run(Time.FixedStep);
      FrameLoop::End();
    }
  }
};
}  // namespace

TEST_F(CollidersTest, ATriggerIsToldWhenANodeEntersHidesOrIsDestroyed) {
  Node* pickup = Ball("pickup", {}, Layer::Default);
  auto* sensor = pickup->Get<SphereCollider>();
  pickup->Add<Ear>();
  sensor->isTrigger = true;
  sensor->hears = {Layer::targetable};
  sensor->Changed();
  Node* hero = Ball("hero", {5, 0, 0}, Layer::targetable);
  Ball("stone", {0.1f, 0, 0}, Layer::wall);
  Steps(2);
  EXPECT_EQ(heard, "");
  hero->SetPosition({0.5f, 0, 0});
  Steps(2);
  EXPECT_EQ(heard, "+hero");
  hero->SetActive(false);
  Steps(1);
  hero->SetActive(true);
  Steps(1);
  hero->Destroy();
  Steps(1);
  EXPECT_EQ(heard, "+hero-hero+hero-hero");
}

TEST_F(CollidersTest, AWalkerGoesAroundANewObstacle) {
  Node* ground = World::Create("ground");
  ground->SetPosition({0, -0.5f, 0});
  ground->Add<WalkableGround>()->size = {20, 1, 20};
  Node* tower = World::Create("tower");  // comes from elsewhere, as out of a pool
  tower->SetPosition({0, 0, 90});
  tower->Add<GroundObstacle>()->size = {4, 2, 4};
  tower->SetPosition({});
  Node* moth = World::Create("moth");
  moth->SetPosition({-6, 0, 0});
  auto* walker = moth->Add<Walker>();
  walker->Agent().SetDestination({6, 0, 0});
  float aside = 0;
  for (int i = 0; i < 300; i++) {
    Steps(1);
    aside = std::max(aside, std::fabs(moth->WorldPosition().z));
  }
  EXPECT_LT(Distance(moth->WorldPosition(), {6, 0, 0}), 0.3f);
  EXPECT_GT(aside, 2);
}
