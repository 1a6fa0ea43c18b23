#include "game/battle/entity/EntityAffixHolderInfo.h"

#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/config/Affix.h"
#include "game/config/Card.h"

Pooled<EntityAffixHolderInfo> EntityAffixHolderInfo::Create() {
  auto holder = RecyclePool::Take<EntityAffixHolderInfo>();
  holder->skillController = CreateSkillController(*holder);
  return holder;
}

// ---- The actor

EntityActorStateInfo& EntityAffixHolderInfo::AddStateInfo(Pooled<EntityActorStateInfo> info) {
  stateInfo = std::move(info);
  stateInfo->holderInfo = this;
  if (skillController) skillController->targetable = stateInfo->entityTargetable;
  return *stateInfo;
}

EntityActorStateInfo& EntityAffixHolderInfo::ReplaceStateInfo(EntityTargetable& actor) {
  stateInfo->entityTargetable = &actor;
  if (skillController) skillController->targetable = &actor;
  return *stateInfo;
}

void EntityAffixHolderInfo::RemoveStateInfo() {
  stateInfo = nullptr;
  if (skillController) skillController->targetable = nullptr;
}

// ---- Cards

void EntityAffixHolderInfo::AddCard(int cardId, CardType cardType) {
  allCardList.push_back(cardId);
  ApplyCard(cardId, cardType);
}

static Pooled<AddAffixInfo> OfCard(const std::string& affixName, int cardId) {
  return AddAffixInfo::Create(affixName, AffixFrom::Card, std::to_string(cardId));
}

Task<> EntityAffixHolderInfo::ApplyBuildingCard(int cardId) {
  buildingCardId.push_back(cardId);
  const auto& card = Tables::TbCardDataDetailBuilding.Get(cardId);
  AddElements(card.ElementList);
  // A promoted tower is hidden before the next one is shown; an affix has no target meanwhile.
  auto isHere = [this] { return stateInfo && stateInfo->entityTargetable; };
  if (!isHere()) co_await Until(isHere);
  if (card.FixedAffix && !card.FixedAffix->empty()) stateInfo->AddAffix(OfCard(*card.FixedAffix, cardId));
}

Task<> EntityAffixHolderInfo::ApplyCard(int cardId, CardType cardType) {
  co_await Until([this] { return stateInfo != nullptr; });
  switch (cardType) {
    case CardType::Building:
      ApplyBuildingCard(cardId);
      break;
    case CardType::BuildingProperty:
    case CardType::Property:
      propertyCardId.push_back(cardId);
      AddAttributesByCard(cardId, cardType);
      break;
    case CardType::Skill:
      if (skillController) skillController->AddSkill(cardId);
      break;
    case CardType::GlobalSkill:
      if (skillController) skillController->AddGlobalSkill(cardId);
      break;
    case CardType::WeaponAction:
      AddAttributesByCard(cardId, cardType);
      break;
    case CardType::Relic:
      if (skillController) skillController->AddRelic(cardId);
      break;
    case CardType::None:
    case CardType::Consume:
    case CardType::Buff:
    case CardType::All:
      break;
    case CardType::Contract:  // the contract controller takes these
    default:
      throw std::out_of_range("cardType");
  }
}

void EntityAffixHolderInfo::RemoveCard(int cardId, CardType cardType) {
  if (!skillController) return;
  if (cardType == CardType::GlobalSkill) skillController->RemoveGlobalSkill(cardId);
  if (cardType == CardType::Skill) skillController->RemoveSkill(cardId);
}

void EntityAffixHolderInfo::AddAttributesByCard(int cardId, CardType cardType) {
  if (cardType == CardType::WeaponAction)
    for (const std::string& affix : Tables::TbCardDataDetailWeaponAction.Get(cardId).FixedAffix)
      stateInfo->AddWeaponAction(affix);
  if (cardType == CardType::BuildingProperty)
    for (const std::string& affix : Tables::TbCardDataDetailBuildingProperty.Get(cardId).FixedAffix)
      stateInfo->AddAffix(OfCard(affix, cardId));
}

void EntityAffixHolderInfo::RemoveAttributes(int cardId, CardType cardType) {
  if (cardType != CardType::BuildingProperty) return;
  for (const std::string& affix : Tables::TbCardDataDetailBuildingProperty.Get(cardId).FixedAffix)
    RemoveByAffix(OfCard(affix, cardId));
}

void EntityAffixHolderInfo::AddByAffix(Pooled<AddAffixInfo> affix) {
  if (skillController) skillController->AddAffixOnly(std::move(affix));
}

void EntityAffixHolderInfo::RemoveByAffix(Pooled<AddAffixInfo> affix) {
  if (skillController) skillController->RemoveAffixOnly(std::move(affix));
}

// ---- Elements

void EntityAffixHolderInfo::AddElements(const std::vector<ElementType>& elements) {
  for (ElementType element : elements) elementDict[element]++;
  if (IContractController* contracts = IContractController::Current.Get()) contracts->AddElements(elements);
}

void EntityAffixHolderInfo::RemoveElements(const std::vector<ElementType>& elements) {
  for (ElementType element : elements)
    if (int* count = elementDict.Find(element); count && --*count < 1) elementDict.Erase(element);
  if (IContractController* contracts = IContractController::Current.Get()) contracts->RemoveElements(elements);
}

void EntityAffixHolderInfo::Clear() {
  skillController = nullptr;
  std::vector<ElementType> elements;
  for (const auto& [element, count] : elementDict) elements.insert(elements.end(), count, element);
  if (!elements.empty()) RemoveElements(elements);
  elementDict.clear();
  allCardList.clear();
  buildingCardId.clear();
  propertyCardId.clear();
  stateInfo = nullptr;
}
