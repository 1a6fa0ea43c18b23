#include "game/battle/effects/EntityIndicator.h"

#include "base/Format.h"
#include "engine/Content.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/Res.h"
#include "game/config/Card.h"

EntityIndicator* EntityIndicator::Create(Node& parent, const std::string& actorName, int count) {
  Node* node = Content::Spawn("EntityIndicator", &parent);
  auto* mark = node ? node->Get<EntityIndicator>() : nullptr;
  if (!mark) return nullptr;
  if (mark->textNumber) mark->textNumber->SetText(std::to_string(count));
  if (mark->actorImage) Util::Res::LoadSprite(*mark->actorImage, "Indicator_" + actorName);
  return mark;
}

void EntityIndicator::ShowWays(const std::vector<Vec2>& directions) {
  if (!ways) return;
  const auto& arrows = ways->Children();
  while (arrows.size() > directions.size()) arrows.back()->Destroy();
  while (arrows.size() < directions.size() && Content::Spawn("IndicatorWay", ways.Get())) {
  }
  for (size_t i = 0; i < arrows.size(); i++)
    arrows[i]->SetRotation(Quat::FromEuler({0, 0, Atan2(directions[i].y, directions[i].x) / DegreesToRadians}));
}
REGISTER(Component, EntityIndicator);

// Each kind of tower has a picture of its own: that of its card.
std::string PictureOf(const BattleEntityPlaceHolder& slot) {
  const std::vector<int>& cards = slot.affixHolder->buildingCardId;
  if (slot.placeHolderType == PlaceHolderType::Tower && !cards.empty())
    return Tables::TbCardDataBase.Get(cards.back()).CardIcon;
  return FormatText("miniTowerIcon_{0}", slot.placeHolderType);
}
