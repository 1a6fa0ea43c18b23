#pragma once
// Tags of an entity, and the query that selects by them.
#include "game/config/BattleEnums.h"

struct EntityLogicTag {
  MainEntityTypeTag MainTag{};
  SubEntityTypeTag SubTag{};
  ElementEntityTypeTag ElementTag{};
  EntityStateTags StateTags{};  // none at the beginning of each show

  void AddMainTag(MainEntityTypeTag tag) { MainTag |= tag; }
  void AddSubTag(SubEntityTypeTag tag) { SubTag |= tag; }
  void AddElement(ElementEntityTypeTag tag) { ElementTag |= tag; }
  void AddState(EntityStateTags tag) { StateTags |= tag; }
  void RemoveMainTag(MainEntityTypeTag tag) { Remove(MainTag, tag); }
  void RemoveSubTag(SubEntityTypeTag tag) { Remove(SubTag, tag); }
  void RemoveElement(ElementEntityTypeTag tag) { Remove(ElementTag, tag); }
  void RemoveState(EntityStateTags tag) { Remove(StateTags, tag); }
  void ClearState() { StateTags = {}; }
  // Whether all of these are set.
  bool HasMainTag(MainEntityTypeTag tag) const { return (MainTag & tag) == tag; }
  bool HasSubTag(SubEntityTypeTag tag) const { return (SubTag & tag) == tag; }
  bool HasElement(ElementEntityTypeTag tag) const { return (ElementTag & tag) == tag; }
  bool HasState(EntityStateTags tag) const { return (StateTags & tag) == tag; }

 private:
  template <class E>
  static void Remove(E& from, E tag) {
    from = static_cast<E>(static_cast<int>(from) & ~static_cast<int>(tag));
  }
};

// Matches entities with all of the required tags and none of the excluded ones, by default any:
//
//   EntityQuery().WithMainType(MainEntityTypeTag::Building).ExcludeSubType(EntityStateTags::Freeze)
struct EntityQuery {
  EntityLogicTag required, excluded;

  EntityQuery& WithMainType(MainEntityTypeTag tag) { return required.AddMainTag(tag), *this; }
  EntityQuery& WithSubType(SubEntityTypeTag tag) { return required.AddSubTag(tag), *this; }
  EntityQuery& WithStateType(EntityStateTags tag) { return required.AddState(tag), *this; }
  EntityQuery& WithElementType(ElementEntityTypeTag tag) { return required.AddElement(tag), *this; }
  EntityQuery& ExcludeMainType(MainEntityTypeTag tag) { return excluded.AddMainTag(tag), *this; }
  EntityQuery& ExcludeSubType(SubEntityTypeTag tag) { return excluded.AddSubTag(tag), *this; }
  EntityQuery& ExcludeSubType(EntityStateTags tag) { return excluded.AddState(tag), *this; }
  EntityQuery& ExcludeElementType(ElementEntityTypeTag tag) { return excluded.AddElement(tag), *this; }
  void Clear() { *this = {}; }

  bool Matches(const EntityLogicTag& tag) const {
    const bool isExcluded = Has(tag.MainTag, excluded.MainTag) || Has(tag.SubTag, excluded.SubTag) ||
                            Has(tag.StateTags, excluded.StateTags) || Has(tag.ElementTag, excluded.ElementTag);
    return !isExcluded && tag.HasMainTag(required.MainTag) && tag.HasSubTag(required.SubTag) &&
           tag.HasState(required.StateTags) && tag.HasElement(required.ElementTag);
  }
};
