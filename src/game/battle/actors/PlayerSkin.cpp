#include "game/battle/actors/PlayerSkin.h"

#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/GameEvents.h"
#include "game/player/SkinData.h"

REGISTER(Component, PlayerSkin);
REGISTER(Component, SkinModelEntity);

static const bool isSkinSet = SetTemporarySkin.Set([](EntityTargetable& hero, int id) {
  if (auto* skin = hero.GetNode().Get<PlayerSkin>()) id ? skin->SetTemporarySkin(id) : skin->RestoreOriginalSkin();
});

void PlayerSkin::Created() { ::OnSkinChange.Add<&PlayerSkin::RestoreOriginalSkin>(this); }

void PlayerSkin::RestoreOriginalSkin() {
  const int id = Skins().GetEquipSkinId(ItemType::Skin);
  SetTemporarySkin(id ? id : SkinData::defaultSkinId);
}

void PlayerSkin::SetTemporarySkin(int id) {
  for (const Ref<Node>& node : models)
    if (auto* model = node ? node->Get<SkinModelEntity>() : nullptr) model->ShowSkin(id);
  auto* animator = GetNode().Get<PlayerAnimator>();
  if (animator && !models.empty() && models.front()) animator->ActorAnimator = models.front()->Get<Animator>();
}

void SkinModelEntity::ShowSkin(int id) {
  const std::string figure = "Slimer_" + std::to_string(id);
  if (!meshRenderer || meshRenderer->figure == figure) return;
  meshRenderer->figure = figure;
  if (animator) animator->Rebind();
}
