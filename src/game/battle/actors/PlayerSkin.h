#pragma once
// How the hero looks: the figure of the skin that the player wears, such as "Slimer_1300003". It stands on the hero of
// the island and of battles alike, and on his portrait.
//
//   - modelTrans : SkinModel scale=1.3
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Model.h"
#include "framework/EntityLogic.h"

// The figure of one skin, and what moves it.
class SkinModelEntity : public EntityLogic {
 public:
  Ref<Animator> animator;
  Ref<Model> meshRenderer;
  RECORD(SkinModelEntity, animator, meshRenderer)

  void ShowSkin(int id);
};

class PlayerSkin : public Component {
 public:
  std::vector<Ref<Node>> models;  // all that show him, with a SkinModelEntity each; the first one walks
  RECORD(PlayerSkin, models)

  // One that he need not own, until the original comes back.
  void SetTemporarySkin(int id);
  void RestoreOriginalSkin();

  void Created() override;
  void Enabled() override { RestoreOriginalSkin(); }
};
