#pragma once
// Tags of an entity, and the query that selects by them.
#include "game/config/BattleEnums.h"

struct EntityLogicTag {
  MainEntityTypeTag MainTag{};
  SubEntityTypeTag SubTag{};
  ElementEntityTypeTag ElementTag{};

  void AddMainTag(MainEntityTypeTag tag) { MainTag |= tag; }
  void AddSubTag(SubEntityTypeTag tag) { SubTag |= tag; }
  void AddElement(ElementEntityTypeTag tag) { ElementTag |= tag; }
  // Whether all of these are set.
  bool HasMainTag(MainEntityTypeTag tag) const { return (MainTag & tag) == tag; }
  bool HasSubTag(SubEntityTypeTag tag) const { return (SubTag & tag) == tag; }
  bool HasElement(ElementEntityTypeTag tag) const { return (ElementTag & tag) == tag; }
};

// Matches entities with all of these tags, by default any:
//
//   EntityQuery().WithMainType(MainEntityTypeTag::Building).WithElementType(ElementEntityTypeTag::Fire)
struct EntityQuery {
  EntityLogicTag required;

  EntityQuery& WithMainType(MainEntityTypeTag tag) { return required.AddMainTag(tag), *this; }
  EntityQuery& WithSubType(SubEntityTypeTag tag) { return required.AddSubTag(tag), *this; }
  EntityQuery& WithElementType(ElementEntityTypeTag tag) { return required.AddElement(tag), *this; }

  bool Matches(const EntityLogicTag& tag) const {
    return tag.HasMainTag(required.MainTag) && tag.HasSubTag(required.SubTag) && tag.HasElement(required.ElementTag);
  }
};
