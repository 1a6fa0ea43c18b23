#pragma once
// The hero on the island: the same as in battles, with all equipment and talents, so that screens can show its numbers.
// New equipment is seen at once. It walks at the speed of its row whatever it wears, and rides a boat where there is
// water.
#include <set>

#include "game/battle/actors/TestPlayer.h"

class InMainMapPlayer : public TestPlayer {
 public:
  Ref<Node> boatGo;
  Ref<Node> deck;  // the visible parts of hero and boat; its Animator lowers them to the water and back
  RECORD_OF(InMainMapPlayer, TestPlayer, boatGo, deck)

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void AddWeapon() override;
  void SetMoveSpeed() override;
  void SetPosition(Vec3 position);

  void ShowBoat();  // nothing without the feature "mapBoatSystem"
  void HideBoat();

 private:
  Task<> LoadTalentAffix() override;  // of talents that raise attributes
  void ClearTalent();
  void OnTalentRefresh();
  void TakeOff(EquipType type);

  std::set<EquipType> changedEquipment;  // since the last update
  struct TalentAffix {
    std::string name, source;
  };
  std::vector<TalentAffix> talentAffixes;  // currently applied
  int talentRefreshes = 0;                 // a late load of an earlier refresh is dropped
  bool isShowBoat = false;
};
