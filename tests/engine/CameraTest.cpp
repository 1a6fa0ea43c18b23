#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "engine/visual/VirtualCamera.h"

namespace {
struct CameraTest : testing::Test {
  CameraTest() : node(World::Create("camera")), camera(node->Add<Camera>()) {}
  ~CameraTest() override { World::Reset(); }
  static void Frame(double seconds) {
    Time.Advance(seconds);
    World::Start();
    World::LateUpdate();
  }
  VirtualCamera* AddView(Vec3 at, int priority) {
    Node* view = World::Create("view");
    view->SetPosition(at);
    auto* v = view->Add<VirtualCamera>();
    v->priority = priority;
    v->distance = 10;
    return v;
  }
  Vec3 LookedAt() const {  // on the ground
    const Vec3 eye = node->WorldPosition(), way = node->Forward();
    return eye - way * (eye.y / way.y);
  }

  Node* node;
  Camera* camera;
};
}  // namespace

TEST_F(CameraTest, PointsOfTheWorldHaveTheirPlaceOnTheScreen) {
  node->SetPosition({3, 20, -15});
  node->SetRotation(Quat::FromEuler({50, 10, 0}));
  for (float halfHeight : {0.f, 12.f}) {
    camera->halfHeight = halfHeight;
    constexpr float Depth = 20;
    const float half = halfHeight > 0 ? halfHeight : Depth * std::tan(camera->fieldOfView * DegreesToRadians / 2);
    for (Vec2 place : {Vec2{0, 0}, {.5f, -.25f}, {-.8f, .6f}}) {  // from the middle, as shares of half the height
      const Vec3 seen = camera->ToScreen(node->ToWorld({half * place.x, half * place.y, Depth}));
      const Vec2 expected = Camera::Screen / 2 + Vec2{place.x, -place.y} * (Camera::Screen.y / 2);
      EXPECT_LT(Distance(seen, {expected.x, expected.y, Depth}), .01f);
    }
  }
  camera->halfHeight = 0;
  EXPECT_LT(camera->ToScreen({3, 40, -30}).z, 0);  // behind
  Vec3 left = camera->ToScreen({0, 0, 0}), right = camera->ToScreen({5, 0, 0}), farther = camera->ToScreen({0, 0, 5});
  EXPECT_LT(left.x, right.x);
  EXPECT_GT(left.y, farther.y);  // y runs down the screen
}

TEST_F(CameraTest, TheHighestPriorityIsShownAndOthersBlend) {
  node->Add<CameraDirector>()->blendTime = 1;
  AddView({0, 0, 0}, 0);
  VirtualCamera* gate = AddView({20, 0, 0}, -1);
  Frame(.02);
  EXPECT_LT(Distance(LookedAt(), {0, 0, 0}), .01f);  // at once: there was nothing to blend from
  gate->priority = 999;
  Frame(.5);
  EXPECT_NEAR(LookedAt().x, 10, .5f);
  Frame(.6);
  EXPECT_NEAR(LookedAt().x, 20, .01f);
  gate->GetNode().SetActive(false);
  Frame(1.1);
  EXPECT_NEAR(LookedAt().x, 0, .01f);
}

TEST_F(CameraTest, TheViewFollowsItsTargetSmoothly) {
  node->Add<CameraDirector>();
  Node* hero = World::Create("hero");
  VirtualCamera* view = AddView({}, 0);
  view->follow = hero;
  Frame(.02);
  hero->SetPosition({2, 0, 0});
  Frame(.02);
  float first = LookedAt().x;
  EXPECT_GT(first, 0);
  EXPECT_LT(first, 1);
  for (int i = 0; i < 100; i++) Frame(.02);
  EXPECT_NEAR(LookedAt().x, 2, .01f);
}

TEST_F(CameraTest, TheViewStopsWhereOnlySceneryFollowsButNeverLosesItsTarget) {
  node->Add<CameraDirector>();
  VirtualCamera* view = AddView({}, 0);
  view->distance = 30;
  view->front = -6;
  const float third = Camera::Screen.y * .7f;
  for (const float z : {8.f, 0.f, -3.f, -6.f, -20.f}) {
    view->GetNode().SetPosition({0, 0, z});
    view->Cut();
    Frame(.02);
    const float target = camera->ToScreen({0, 0, z}).y, front = camera->ToScreen({0, 0, view->front}).y;
    EXPECT_GT(target, Camera::Screen.y / 2 - 1) << z;
    EXPECT_LT(target, third + 1) << z;
    if (z <= -6)
      EXPECT_NEAR(target, third, 1) << z;
    else if (z <= -3)
      EXPECT_NEAR(front, third, 1) << z;
    else
      EXPECT_NEAR(LookedAt().z, z, .01f);
  }
}

TEST_F(CameraTest, AShakeMovesTheCameraAndEnds) {
  auto* director = node->Add<CameraDirector>();
  AddView({}, 0);
  Frame(.02);
  Vec3 still = node->Position();
  CameraDirector::Shake(.5f);
  Frame(.02);
  EXPECT_GT(Distance(node->Position(), still), .01f);
  for (int i = 0; i < 100; i++) Frame(.02);
  EXPECT_EQ(node->Position(), still);
  director->shake = 0;
  CameraDirector::Shake(.5f);
  Frame(.02);
  EXPECT_EQ(node->Position(), still);
}
