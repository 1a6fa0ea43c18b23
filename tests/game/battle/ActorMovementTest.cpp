#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/SlowMotion.h"
#include "game/common/JoystickControl.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
struct MovementTest : BattleFixture {
  CharacterControllerMovement* hero = nullptr;
  JoystickControl* stick = nullptr;

  MovementTest() {
    content.Write("JoystickCanvas.tree", "- JoystickCanvas\n  JoystickControl\n");
    Content::Open(content.path);
    Node* floor = World::Create("floor");
    floor->layer = static_cast<int>(Layer::ground);
    floor->SetPosition({0, -0.5f, 0});
    floor->Add<BoxCollider>()->size = {20, 1, 20};
    floor->Get<BoxCollider>()->Changed();
    hero = World::Create("hero")->Add<CharacterControllerMovement>();
    hero->IsMoving();  // loads the joystick
    RunFrames(2);
    stick = JoystickControl::Instance();
  }
  Vec3 At() const { return hero->GetNode().WorldPosition(); }
  float Facing() const { return hero->GetNode().WorldRotation().Euler().y; }
};
}  // namespace

TEST_F(MovementTest, WalksAndTurnsWithTheStick) {
  ASSERT_TRUE(stick);
  hero->SetSpeed(4);
  stick->mDirection = {0.5f, 0};
  RunSeconds(0.1);
  EXPECT_NEAR(Facing(), 36, 0.1f);  // 7.2 degrees a step
  RunSeconds(0.9);
  EXPECT_NEAR(Distance(At(), {2, 0, 0}), 0, 0.05f);
  EXPECT_NEAR(Facing(), 90, 0.1f);
  stick->mDirection = {};
  RunSeconds(0.1);
  EXPECT_NEAR(Facing(), 90, 0.1f);
  stick->mDirection = {0, 1};  // away from the camera: a rotation of 0
  RunSeconds(0.5);
  EXPECT_NEAR(std::remainder(Facing(), 360.f), 0, 0.1f);

  const Vec3 before = At();
  hero->DisableMove();
  stick->mDirection = {1, 0};
  RunSeconds(0.5);
  EXPECT_EQ(At(), before);
  hero->EnableMove();
  hero->SetPosition({-5, 0, 3});
  stick->mDirection = {};
  RunSeconds(0.1);
  EXPECT_NEAR(Distance(At(), {-5, 0, 3}), 0, 0.05f);
}

TEST_F(MovementTest, FacesItsTargetAndStopsBeforeAnEdge) {
  hero->SetTarget(&Show("Enemy", {-5, 0, 0}));
  hero->CheckGround = true;
  stick->mDirection = {1, 0};
  RunSeconds(4);
  EXPECT_NEAR(Facing(), 270, 0.5f);
  EXPECT_GT(At().x, 7);
  EXPECT_LT(At().x, 10);
  hero->CheckGround = false;
  RunSeconds(1.5);
  EXPECT_LT(At().y, -1);
}

TEST_F(MovementTest, IsStuckWhenItPushesAgainstAWallAndCanBeLifted) {
  Node* wall = World::Create("wall");
  wall->layer = static_cast<int>(Layer::ground);
  wall->SetPosition({3, 1, 0});
  wall->Add<BoxCollider>()->size = {1, 4, 20};
  wall->Get<BoxCollider>()->Changed();
  hero->SetSpeed(4);
  stick->mDirection = {1, 0};
  RunSeconds(0.3);
  EXPECT_FALSE(hero->IsPlayerStuck());
  RunSeconds(1);
  EXPECT_TRUE(hero->IsPlayerStuck());

  const float ground = At().y;
  hero->CheckAndFixStuckInGround();
  EXPECT_GT(At().y, ground + 0.2f);
  hero->ForceResetPosition({0, ground, 0});
  RunSeconds(0.1);
  hero->CheckAndFixStuckInGround();  // it walks again
  EXPECT_NEAR(At().y, ground, 0.05f);
}

TEST(SlowMotionTest, SeveralMultiplyAndTheOldSpeedComesBack) {
  Time.speed = 2;
  {
    auto first = std::make_unique<SlowMotion>(0.8f);
    EXPECT_FLOAT_EQ(Time.speed, 1.6f);
    SlowMotion second(0.5f);
    EXPECT_FLOAT_EQ(Time.speed, 0.8f);
    first = nullptr;
    EXPECT_FLOAT_EQ(Time.speed, 1);
  }
  EXPECT_EQ(Time.speed, 2);
}
