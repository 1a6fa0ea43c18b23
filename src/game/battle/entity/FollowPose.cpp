#include "game/battle/entity/FollowPose.h"

#include "engine/animation/Animator.h"
#include "game/battle/entity/EntityTargetable.h"

REGISTER(Component, FollowPose);

void FollowPose::LateUpdate() {
  if (!Animator::hasRenderer) return;
  const auto* wearer = GetNode().GetInParents<EntityTargetable>();
  Model* body = wearer && wearer->modelTrans ? wearer->modelTrans->GetInChildren<Model>() : nullptr;
  Model* own = GetNode().Get<Model>();
  if (!body || !own) return;
  Pose& pose = *own->Group("");
  pose = *body->Group("");
  GetNode().SetRotation(wearer->modelTrans->Rotation());
  pose.move.y += wearer->modelTrans->Position().y / GetNode().WorldScale().y;  // thrown into the air
}
