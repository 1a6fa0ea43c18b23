#include "game/battle/contracts/ContractController.h"

#include <algorithm>

#include "framework/FrameLoop.h"
#include "game/battle/contracts/Contracts.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameData.h"
#include "game/player/GameProgressData.h"

static const bool isSet = CreateContractController.Set(&ContractController::Create);

Pooled<IContractController> ContractController::Create() {
  auto controller = RecyclePool::Take<ContractController>();
  ContractController* contracts = controller.get();
  IContractController::Current = contracts;
  Instance = contracts;
  // Cards add many elements at once: one check at the end of the frame is enough.
  contracts->frameEnd = FrameHook::Add(FrameHook::LateUpdate, [contracts] {
    if (std::exchange(contracts->isContractActiveDirty, false)) contracts->UpdateContractActive();
  });
  return controller;
}

void ContractController::Clear() {
  frameEnd = {};
  isContractActiveDirty = false;
  for (const Taken& contract : std::exchange(contracts, {})) GameEntities().HideEntity(contract.entity.Get());
  TempActiveContractList.clear();
  allElements.clear();
}

// ---- Taking one

void ContractController::AddContract(int cardId) {
  const Config::CardDataDetail_Contract& card = Tables::TbCardDataDetailContract.Get(cardId);
  if (Taken* same = Find(card.ContractType))
    same->card = &card;
  else
    contracts.push_back({&card});
  UpdateContractActive();
  auto arrive = [this, life = Ref<ContractController>(this), &card](EntityLogic& shown) {
    if (!life) return GameEntities().HideEntity(&shown);
    auto& contract = static_cast<ContractBase&>(shown);
    if (Taken* taken = Find(card.ContractType))
      GameEntities().HideEntity(std::exchange(taken->entity, &contract).Get());
    if (card.DefaultWeapon) contract.CreateWeapon(*card.DefaultWeapon);
  };
  GameEntities().ShowEntity<ContractBase>(EnumName(card.ContractType), GameConstant::EntityGroup::Default,
                                          std::move(arrive));
  Run().choosedContractCardList.push_back(cardId);
}

ContractController::Taken* ContractController::Find(ContractType type) {
  auto found = std::ranges::find_if(contracts, [&](const Taken& taken) { return taken.card->ContractType == type; });
  return found == contracts.end() ? nullptr : &*found;
}

// ---- Elements

void ContractController::AddElements(const std::vector<ElementType>& elements) {
  for (ElementType element : elements) allElements[element]++;
  if (!elements.empty()) OnElementChange.Send();
  MarkContractActiveDirty();
}

void ContractController::RemoveElements(const std::vector<ElementType>& elements) {
  for (ElementType element : elements)
    if (--allElements[element] < 1) allElements.Erase(element);
  if (!elements.empty()) OnElementChange.Send();
  MarkContractActiveDirty();
}

// ---- What is in force

bool ContractController::IsMet(const Taken& contract) const {
  return std::ranges::all_of(contract.card->ElementCondition, [this](const Config::ElementConditionBean& condition) {
    return GetElementCount(condition.ElementType) >= std::max(condition.Count, 1);
  });
}

// Indexed: listeners may add a contract.
void ContractController::UpdateContractActive() {
  for (size_t i = 0; i < contracts.size(); i++) {
    const Config::CardDataDetail_Contract& card = *contracts[i].card;
    const bool isMet = IsMet(contracts[i]);
    if (std::exchange(contracts[i].isActive, isMet) == isMet || !isMet) continue;
    TempActiveContractList.push_back(card.Id);
    if (std::exchange(contracts[i].wasActive, true)) continue;
    if (GameData::IsValid()) Progress().AddTempData(TaskConditionType::ContractActivate, 1);
    OnContractTypeActiveEvent.Send(card.ContractType);
    OnContractActiveEvent.Send();
  }
}

bool ContractController::IsContractActive(ContractType type) {
  const Taken* contract = Find(type);
  return contract && contract->isActive;
}
bool ContractController::HasEverBeenActivated(ContractType type) {
  const Taken* contract = Find(type);
  return contract && contract->wasActive;
}
IContract* ContractController::GetContract(ContractType type) {
  const Taken* contract = Find(type);
  return contract ? contract->entity.Get() : nullptr;
}
int ContractController::GetActiveContractCount() const {
  return static_cast<int>(std::ranges::count_if(contracts, &Taken::isActive));
}

static int CountIn(const Config::CardDataDetail_Contract& card, ElementType element) {
  auto found = std::ranges::find(card.ElementCondition, element, &Config::ElementConditionBean::ElementType);
  return found == card.ElementCondition.end() ? 0 : found->Count;
}
int ContractController::GetActiveContractCountByElement(ElementType element) const {
  return static_cast<int>(std::ranges::count_if(
      contracts, [&](const Taken& contract) { return contract.isActive && CountIn(*contract.card, element) > 0; }));
}
int ContractController::GetElementCountByContract(ContractType type, ElementType element) {
  const Taken* contract = Find(type);
  return contract ? CountIn(*contract->card, element) : 0;
}
