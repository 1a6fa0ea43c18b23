#include "game/battle/effects/EntityIndicator.h"

#include "engine/Content.h"
#include "game/battle/entity/TowersAgainst.h"
#include "game/common/Res.h"

EntityIndicator* EntityIndicator::Create(Node& parent, const std::string& actorName, int count) {
  Node* node = Content::Spawn("EntityIndicator", &parent);
  auto* mark = node ? node->Get<EntityIndicator>() : nullptr;
  if (!mark) return nullptr;
  if (mark->textNumber) mark->textNumber->SetText(std::to_string(count));
  if (mark->actorImage) Util::Res::LoadSprite(*mark->actorImage, "Indicator_" + actorName);
  const auto towers = TowersAgainst(actorName);
  if (towers.empty())
    mark->HideTower();
  else if (mark->towerImage)
    Util::Res::LoadSprite(*mark->towerImage, towers.front()->CardIcon);
  return mark;
}

void EntityIndicator::HideTower() {
  if (towerImage) towerImage->GetNode().Parent()->SetActive(false);
}
REGISTER(Component, EntityIndicator);
