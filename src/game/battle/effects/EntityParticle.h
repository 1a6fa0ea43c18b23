#pragma once
// Effects, shown by their asset's name: sparks of a hit, an explosion, an aura, a burst above a window. One that plays
// once ends by itself; a loop ends by its duration, by StopParticle or HideParticle. Both end with the battle or the
// hub.
//
// A size is a diameter: effects are modelled 1 m wide. They look along their direction; a zero one leaves them as
// modelled. They move and hide with the entity that they are attached to.
#include "engine/Node.h"
#include "engine/visual/ParticleSystem.h"
#include "game/battle/entity/EntityLoader.h"

// Above all windows, where a metre is a layout unit.
void PutOnScreen(Node& effect, Vec2 at);

class EntityParticle : public EntityLogic {
 public:
  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;

 protected:
  struct Place {
    std::string_view assetName;
    Vec3 position, direction;
    float size = 1, duration = 0;
    EntityLogic* attachTarget = nullptr;
    bool isUIParticle = false;
    EntityLoader::Shown onShowSuccess = nullptr;
  };
  template <class T>
  static int Create(Place place);
  virtual void SetSize(float size) { GetNode().SetScale({size, size, size}); }
  Ref<ParticleSystem> rootParticle;
};

class EntityParticleOnce : public EntityParticle {
 public:
  static int CreateParticle(std::string_view assetName, Vec3 position, Vec3 direction = {}, float size = 1,
                            EntityLogic* attachTarget = nullptr);
  // At a point of the screen, above all windows.
  static int CreateUIParticle(std::string_view assetName, Vec2 position, Vec3 direction = {}, float size = 1);
  void OnShow(Recyclable* userData) override;
};

class EntityParticleLoop : public EntityParticle {
 public:
  // `duration` in seconds of game time; 0 has no end. `onShowSuccess` gets the effect, to stop and play it later.
  static int CreateParticle(std::string_view assetName, Vec3 position, Vec3 direction, float size, float duration,
                            EntityLoader::Shown onShowSuccess = nullptr);
  static int CreateParticleAndAttach(std::string_view assetName, Vec3 direction, float size, EntityLogic& attachTarget,
                                     float duration = 0);
  static void HideParticle(int serialId);  // at once, also before it appears
  void StopParticle();                     // lets it fade out; then it is hidden
  void PlayParticle();                     // goes on, if it has not faded yet

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 protected:
  void SetSize(float size) override;  // only where the effect carries a ParticleRadiusChange

 private:
  float left = 0;  // seconds; 0: no end
};
