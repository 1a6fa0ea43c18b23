#pragma once
// The hero on the island: the one of the battles, with all that he wears and knows, so that screens can show his
// numbers. What he puts on is seen at once. He walks at the speed of his row whatever he wears, and rides a boat where
// there is water.
#include <set>

#include "game/battle/actors/TestPlayer.h"

class InMainMapPlayer : public TestPlayer {
 public:
  Ref<Node> boatGo;
  Ref<Node> deck;  // holds what is seen of him and of the boat; its Animator goes down to the water and up again
  RECORD_OF(InMainMapPlayer, TestPlayer, boatGo, deck)

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void AddWeapon() override;
  void SetMoveSpeed() override;
  void SetPosition(Vec3 position);

  void ShowBoat();  // nothing without the feature "mapBoatSystem"
  void HideBoat();

 private:
  Task<> LoadAffixes() override;  // of talents that raise attributes
  void ClearTalent();
  void OnTalentRefresh();
  void TakeOff(EquipType type);

  std::set<EquipType> changedEquipment;  // since the last update
  struct TalentAffix {
    std::string name, source;
  };
  std::vector<TalentAffix> talentAffixes;  // those he has now
  int talentRefreshes = 0;                 // a late load of an earlier refresh is dropped
  bool isShowBoat = false;
};
