#pragma once
// The hero on the island: the actor of the battles, with what talents give him, so that screens can show his numbers.
// He walks at the speed of his row whatever he wears, and rides a boat where there is water.
#include "game/battle/entity/EntityTargetable.h"

class IActorMovement;

class InMainMapPlayer : public EntityTargetable {
 public:
  Ref<Node> boatGo;
  Ref<Node> deck;  // holds what is seen of him and of the boat; its Animator goes down to the water and up again
  RECORD_OF(InMainMapPlayer, EntityTargetable, boatGo, deck)

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void SetMoveSpeed() override;
  void SetPosition(Vec3 position);

  void ShowBoat();  // nothing without the feature "mapBoatSystem"
  void HideBoat();

 private:
  IActorMovement* Movement() const;
  Task<> LoadTalentAffix();
  void ClearTalent();
  void OnTalentRefresh();

  struct TalentAffix {
    std::string name, source;
  };
  std::vector<TalentAffix> talentAffixes;  // those he has now
  int talentRefreshes = 0;                 // a late load of an earlier refresh is dropped
  bool isShowBoat = false;
};
