// The water of the island and what depends on it: the hero's boat, the walls along the shore until there is one, and
// the colour for the selected difficulty.
#include "engine/physics/Colliders.h"
#include "engine/visual/Ground.h"
#include "game/common/GameEvents.h"
#include "game/hub/InMainMapPlayer.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"

namespace {
class MainMapSeaTrigger : public Component {
 public:
  void TriggerEntered(Collider& other) override {
    if (auto* hero = other.GetNode().GetInParents<InMainMapPlayer>()) hero->ShowBoat();
  }
  void TriggerExited(Collider& other) override {
    if (auto* hero = other.GetNode().GetInParents<InMainMapPlayer>()) hero->HideBoat();
  }
};
REGISTER(Component, MainMapSeaTrigger);

class MainMapWallControl : public Component {
 public:
  void Started() override {
    if (Unlocks().GetFeatureState("mapBoatSystem") == FeatureState::Available) GetNode().SetActive(false);
  }
};
REGISTER(Component, MainMapWallControl);

class MainMapOcean : public Component {
 public:
  std::string normalMat, middleMat, hardMat;  // colours of the Sea beside it
  RECORD(MainMapOcean, normalMat, middleMat, hardMat)

  void Created() override {
    OnStageTypeChange.Add<&MainMapOcean::ChangeWaterMat>(this);
    ChangeWaterMat();
  }

 private:
  // The other difficulties leave the water as it is.
  void ChangeWaterMat() {
    StageType now = Stages().CurStageType;
    const std::string* material = now == StageType::Normal   ? &normalMat
                                  : now == StageType::Middle ? &middleMat
                                  : now == StageType::Hard   ? &hardMat
                                                             : nullptr;
    auto* sea = GetNode().Get<Sea>();
    if (!material || !sea || sea->color == *material) return;
    sea->color = *material;
    sea->Changed();
  }
};
REGISTER(Component, MainMapOcean);
}  // namespace
