#pragma once
// Contracts of elements. The player takes them as cards; one is active while the player's side as a whole has the
// elements that its card asks for. Its effects are in its entity (Contracts.h), or in the buffs and skills that check
// for it.
#include "base/CallbackList.h"
#include "game/battle/entity/Neighbours.h"
#include "game/config/BattleEnums.h"
#include "game/config/Card.h"

class ContractBase;

class ContractController : public IContractController {
 public:
  static inline Ref<ContractController> Instance;  // of the running battle, or of the hub, which only counts elements
  static Pooled<IContractController> Create();

  void AddContract(int cardId);  // replaces an earlier card of the same type
  bool HaveContract(ContractType type) { return Find(type) != nullptr; }
  int GetContractCount() const { return static_cast<int>(contracts.size()); }
  void AddElements(const std::vector<ElementType>& elements) override;
  void RemoveElements(const std::vector<ElementType>& elements) override;
  int GetElementCount(ElementType element) const { return allElements.Get(element); }
  const OrderedMap<ElementType, int>& AllElements() const { return allElements; }  // in the order in which they came

  void UpdateContractActive();
  void MarkContractActiveDirty() { isContractActiveDirty = true; }  // calls it at the end of the frame
  bool IsContractActive(ContractType type) override;
  bool HasEverBeenActivated(ContractType type);  // in this battle
  IContract* GetContract(ContractType type) override;
  int GetActiveContractCount() const;
  int GetActiveContractCountByElement(ElementType element) const;         // whose cards ask for it
  int GetElementCountByContract(ContractType type, ElementType element);  // how many of it that card asks for
  std::vector<int> TempActiveContractList;  // cards that have come into force and whose banner is still to be shown

  void Clear() override;

 private:
  struct Taken {
    const Config::CardDataDetail_Contract* card;
    bool isActive = false, wasActive = false;
    Ref<ContractBase> entity;
  };
  Taken* Find(ContractType type);
  bool IsMet(const Taken& contract) const;

  std::vector<Taken> contracts;  // in the order in which they were taken
  OrderedMap<ElementType, int> allElements;
  bool isContractActiveDirty = false;  // elements came or went in this frame
  Subscription frameEnd;
};
