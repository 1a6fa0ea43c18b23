#include <gtest/gtest.h>

#include "engine/physics/CharacterController.h"

// A floor with its top at 0, a wall across x = 5 that is turned a little, and a character in the middle.
class Walk : public testing::Test {
 protected:
  static constexpr float Dt = 0.02f;
  PhysicsWorld world;
  ColliderId floor = world.Add({.shape = ColliderShape::Box({40, 1, 40}), .position = {0, -0.5f, 0}});
  ColliderId wall = world.Add({.shape = ColliderShape::Box({1, 4, 30}, 10), .position = {5, 2, 0}});
  CharacterController hero{world, {}, {0, 1, 0}};
  void Go(Vec3 velocity, float seconds) {
    for (float t = 0; t < seconds; t += Dt) hero.SimpleMove(velocity, Dt);
  }
};

TEST_F(Walk, SlidesAlongAWall) {
  Go({4, 0, 4}, 3);
  SurfacePoint surface = NearestSurface(world[wall].shape, hero.Position() - world[wall].position);
  EXPECT_NEAR(surface.distance, 0.5f, 0.02f);
  EXPECT_GT(hero.Position().z, 6);
  EXPECT_TRUE(hero.IsOnGround());
  EXPECT_NEAR(Dot(hero.Velocity(), surface.normal), 0, 0.05f);
}

TEST_F(Walk, FallsFromAnEdgeButNotFromAStep) {
  ColliderId platform = world.Add({.shape = ColliderShape::Box({4, 2, 4}), .position = {-10, 1, 0}});
  hero.Place({-10, 3, 0});
  EXPECT_TRUE(hero.IsOnGround());
  Go({0, 0, 4}, 0.8f);
  EXPECT_FALSE(hero.IsOnGround());
  Go({}, 1);
  EXPECT_NEAR(hero.Position().y, 1, 0.01f);
  world.Move(platform, {-10, 0, 0}, ColliderShape::Box({4, 0.2f, 4}));  // a step of 0.1
  bool stayedOnGround = true;
  for (int i = 0; i < 200; i++) {
    hero.SimpleMove({0, 0, -4}, Dt);
    stayedOnGround &= hero.IsOnGround();
  }
  EXPECT_TRUE(stayedOnGround);
  EXPECT_LT(hero.Position().z, -8);
}

TEST_F(Walk, NoSpeedCarriesThroughAWallAndOnlyPlacingDoes) {
  hero.Move({30, 0, 0}, Dt);
  EXPECT_LT(hero.Position().x, 5);
  hero.Place({8, 1, 0});
  EXPECT_EQ(hero.Position(), (Vec3{8, 1, 0}));
}
