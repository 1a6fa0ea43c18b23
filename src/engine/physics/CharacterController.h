#pragma once
// An upright capsule that walks: it slides along what is solid, climbs low edges and stands on flat ground. It moves
// only when told to, and its collider in the physics world goes with it.
#include "engine/physics/PhysicsWorld.h"

class CharacterController {
 public:
  struct Settings {
    float radius = 0.5f, height = 2;
    int layer = 0;
    uint32_t solidLayers = ~0u;  // what stops it; triggers never do
    Referable* owner = nullptr;
  };

  CharacterController(PhysicsWorld& world, const Settings& settings, Vec3 position);
  ~CharacterController() { world.Remove(collider); }
  CharacterController(const CharacterController&) = delete;

  // Both take the duration of the movement in seconds.
  void Move(Vec3 displacement, float seconds);
  // Walks at this velocity, keeps to the ground over edges of up to StepHeight and falls beyond them; y is ignored.
  void SimpleMove(Vec3 velocity, float seconds);

  Vec3 Position() const { return world[collider].position; }  // the middle of the capsule
  void Place(Vec3 position);                                  // teleports it, ignoring obstacles

  bool IsOnGround() const { return isOnGround; }
  Vec3 Velocity() const { return velocity; }  // of the last movement, after collisions

  static constexpr float StepHeight = 0.3f;

 private:
  bool IsObstacle(ColliderId id) const { return id != collider && !world[id].isTrigger; }
  void Step(Vec3& position, Vec3 by);
  bool PushOut(Vec3& position);
  float RoomBelow(Vec3 position, float depth) const;
  void Finish(Vec3 from, Vec3 to, float seconds);

  PhysicsWorld& world;
  Settings settings;
  ColliderId collider;
  bool isOnGround = false;
  float fallSpeed = 0;
  Vec3 velocity;
};
