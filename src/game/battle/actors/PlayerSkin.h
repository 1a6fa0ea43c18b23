#pragma once
// How the hero looks: the figure of the skin that the player wears, such as "Slimer_1300003". Used for the hero of the
// island and of battles, and for its portrait.
//
//   - modelTrans : SkinModel scale=1.3
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Model.h"
#include "framework/EntityLogic.h"

// The figure of one skin, and its animator.
class SkinModelEntity : public EntityLogic {
 public:
  Ref<Animator> animator;
  Ref<Model> meshRenderer;
  RECORD(SkinModelEntity, animator, meshRenderer)

  void ShowSkin(int id);
};

class PlayerSkin : public Component {
 public:
  std::vector<Ref<Node>> models;  // the hero's models, with a SkinModelEntity each; PlayerAnimator drives the first
  RECORD(PlayerSkin, models)

  // One that the player need not own, until RestoreOriginalSkin.
  void SetTemporarySkin(int id);
  void RestoreOriginalSkin();

  void Created() override;
  void Enabled() override { RestoreOriginalSkin(); }
};
