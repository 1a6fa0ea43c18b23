#include "game/common/HurtEffect.h"

#include "base/Time.h"
#include "engine/Node.h"

REGISTER(Component, HurtEffect);

void HurtEffect::Created() {
  if (!skinMesh) skinMesh = GetNode().GetInChildren<Model>();
}

void HurtEffect::Hurt(float newSwell) {
  if (!IsRunning()) return;
  swell = newSwell;
  Show(1);
}

void HurtEffect::Update() {
  if (left > 0) Show(std::max(0.f, left - Time.delta / hurtDurationTime));
}

void HurtEffect::SetSkinMesh(Model* model) {
  StopShow();
  skinMesh = model;
}

void HurtEffect::Show(float newLeft) {
  left = newLeft;
  if (!skinMesh) return;
  skinMesh->flash = hurtColor.At(1 - left);
  skinMesh->swell = swell * std::max(0.f, 3 * left - 2);  // back in shape after a third of the flash
  for (const Ref<Model>& extra : extraMeshList)
    if (extra) extra->flash = skinMesh->flash;
}
