#pragma once
// The cards of an actor or of a build slot, and what comes of them: skills, affixes, weapon actions, and the elements
// that decide which contracts are active. Cards given to a slot without a building wait for one.
#include "base/OrderedMap.h"
#include "base/Task.h"
#include "game/battle/entity/EntityActorStateInfo.h"
#include "game/battle/entity/Neighbours.h"

enum class CardType;

class EntityAffixHolderInfo : public Recyclable {
 public:
  static Pooled<EntityAffixHolderInfo> Create();

  // The state of the current actor, owned by this holder.
  Pooled<EntityActorStateInfo> stateInfo;
  EntityActorStateInfo& AddStateInfo(Pooled<EntityActorStateInfo> info);
  EntityActorStateInfo& ReplaceStateInfo(EntityTargetable& actor);  // another actor takes over the state
  void RemoveStateInfo();

  std::vector<int> allCardList;     // in the order added; removed cards stay listed
  std::vector<int> buildingCardId;  // of these the buildings
  std::vector<int> propertyCardId;  // and the properties
  void AddCard(int cardId, CardType cardType);
  void RemoveCard(int cardId, CardType cardType);  // skills and global skills only
  void AddAttributesByCard(int cardId, CardType cardType);
  void RemoveAttributes(int cardId, CardType cardType);  // those of building properties
  void AddByAffix(Pooled<AddAffixInfo> affix);
  void RemoveByAffix(Pooled<AddAffixInfo> affix);

  OrderedMap<ElementType, int> elementDict;  // number of each; never 0
  void AddElements(const std::vector<ElementType>& elements);
  void RemoveElements(const std::vector<ElementType>& elements);

  Pooled<ISkillController> skillController;

  void Clear() override;

 private:
  Task<> ApplyCard(int cardId, CardType cardType);
  Task<> ApplyBuildingCard(int cardId);
};
