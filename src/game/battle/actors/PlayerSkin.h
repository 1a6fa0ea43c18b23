#pragma once
// How the hero looks: the figure of the skin that the player wears, such as "Slimer_1300003". It stands on the hero of
// the island and of battles alike, and on his portrait.
#include "engine/Node.h"

class PlayerSkin : public Component {
 public:
  std::vector<Ref<Node>> models;  // all that show him; the first one walks
  RECORD(PlayerSkin, models)

  // One that he need not own, until the original comes back.
  void SetTemporarySkin(int id);
  void RestoreOriginalSkin();

  void Created() override;
  void Enabled() override { RestoreOriginalSkin(); }
};
