#pragma once
// A figure of the hero with its base attributes and the equipped weapon.
#include "game/battle/entity/EntityAttributeHolder.h"

class MainMapPlayer : public EntityLogic {
 public:
  Pooled<EntityAttributeHolder> attributeHolder;

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;

  void SetPosition(Vec3 position) { GetNode().SetWorldPosition(position); }
  void InitProperty();
  Task<> AddWeapon();  // ends when it has arrived
  Task<> RemoveWeapon();
  Task<> ChangeWeapon();

 private:
  int weapon = 0;  // serial id of its show
};
