#include "game/console/TowersAgainst.h"

#include "game/config/Actor.h"
#include "game/config/BattleEnums.h"

namespace {
float DefenseOf(const Config::ActorBaseInfo& enemy, ElementType element) {
  switch (element) {
    case ElementType::Thunder:
      return enemy.DefenseThunder;
    case ElementType::Fire:
      return enemy.DefenseFire;
    case ElementType::Water:
      return enemy.DefenseWater;
    case ElementType::Wind:
      return enemy.DefenseWind;
    case ElementType::Knife:
      return enemy.DefenseKnife;
    default:
      return 0;
  }
}

const Config::RangeActionData* ShotOf(const Config::ActorBaseInfo& tower) {
  const auto* weapon = Tables::TbWeaponBaseInfo.GetOrDefault(tower.DefaultWeapon.value_or(""));
  const auto* action =
      weapon ? Tables::TbRangeActionInfo.GetOrDefault(weapon->ActionDataKey.value_or(weapon->WeaponName)) : nullptr;
  return action && !action->RangeActionData.empty() ? &action->RangeActionData.front() : nullptr;
}
}  // namespace

std::vector<const Config::CardDataBase*> TowersAgainst(const std::string& enemyName) {
  std::vector<const Config::CardDataBase*> best;
  const auto* enemy = Tables::TbActorBaseInfo.GetOrDefault(enemyName);
  float most = 1;
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
    if (!enemy || !card.IsEnable || card.CardType != CardType::Building || !card.PreCondition.empty()) continue;
    const auto* building = Tables::TbCardDataDetailBuilding.GetOrDefault(card.Id);
    const auto* tower = building ? Tables::TbActorBaseInfo.GetOrDefault(building->BuildingName) : nullptr;
    const auto* shot = tower ? ShotOf(*tower) : nullptr;
    if (!shot || (tower->TargetType & enemy->AttackedTargetType) != enemy->AttackedTargetType) continue;
    float harm = 1;
    for (const auto& element : shot->ElementList) harm *= 1 - DefenseOf(*enemy, element.ElementType);
    if (harm < most || (harm == 1 && !shot->ElementList.empty())) continue;
    if (harm > most) best.clear();
    most = harm;
    best.push_back(&card);
  }
  return best;
}
