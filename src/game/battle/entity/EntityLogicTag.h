#pragma once
// What an entity is, and which entities a global affix means.
#include "game/config/Enums.h"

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
  // Whether all of these are set.
  bool HasMainTag(MainEntityTypeTag tag) const { return (MainTag & tag) == tag; }
  bool HasSubTag(SubEntityTypeTag tag) const { return (SubTag & tag) == tag; }
  bool HasElement(ElementEntityTypeTag tag) const { return (ElementTag & tag) == tag; }
  bool HasState(EntityStateTags tag) const { return (StateTags & tag) == tag; }
  void ClearState() { StateTags = {}; }

 private:
  template <class E>
  static void Remove(E& from, E tag) {
    from = static_cast<E>(static_cast<int>(from) & ~static_cast<int>(tag));
  }
};

// A new one means everybody: EntityQuery().WithMainType(MainEntityTypeTag::Actor).ExcludeSubType(EntityStateTags::Stun)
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
    return tag.HasMainTag(required.MainTag) && !Has(tag.MainTag, excluded.MainTag) &&  //
           tag.HasSubTag(required.SubTag) && !Has(tag.SubTag, excluded.SubTag) &&      //
           tag.HasState(required.StateTags) && !Has(tag.StateTags, excluded.StateTags) &&
           tag.HasElement(required.ElementTag) && !Has(tag.ElementTag, excluded.ElementTag);
  }
};
