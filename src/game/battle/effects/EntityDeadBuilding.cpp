// The ruin of a building: its slot shows it until the building is rebuilt.
#include "engine/Node.h"
#include "engine/World.h"
#include "engine/audio/Audio.h"
#include "engine/visual/VirtualCamera.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BattleLight.h"

namespace {
class EntityDeadBuilding : public EntityLogic {
  void OnAttachTo(EntityLogic& parent, Node&, Referable*) override {
    Audio::PlayAt("sfx_enemyStone_hit01", parent.GetNode().WorldPosition());
    const auto* slot = dynamic_cast<BattleEntityPlaceHolder*>(&parent);
    if (!slot || slot->placeHolderType != PlaceHolderType::BaseCamp) return;
    // The battle is lost: the cameras move to the ruin of the camp.
    for (const char* name : {"BattleCamera", "PlayerCamera"}) {
      const Node* camera = World::Find(name);
      if (auto* view = camera ? camera->Get<VirtualCamera>() : nullptr) view->follow = &GetNode();
    }
    BattleLight::GoOut(GetNode().WorldPosition());
  }
};
REGISTER(Component, EntityDeadBuilding);
}  // namespace
