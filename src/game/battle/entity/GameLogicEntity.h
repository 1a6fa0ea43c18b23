#pragma once
// An entity with attributes of its own that global skills can reach: actors, weapons, bullets, skills. A global skill
// gives an affix to all entities that match a query, once each; one that is shown later gets it 0.1 s after its show.
//
// Overrides of OnInit, OnShow and OnHide must call the base class.
#include "base/OrderedMap.h"
#include "base/Task.h"
#include "framework/EntityLogic.h"
#include "game/battle/entity/EntityAttributeHolder.h"
#include "game/battle/entity/EntityLogicTag.h"

class GameLogicEntity : public EntityLogic {
 public:
  Pooled<::EntityAttributeHolder> EntityAttributeHolder;  // while shown. Actors use that of their stateInfo
  EntityLogicTag logicTag;

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;

  // Sets the tags of the entity: `logicTag.AddMainTag(MainEntityTypeTag::Weapon)`.
  virtual void InitLogicTag() {}
  virtual void AddGlobalAffix(int /*instanceId*/, const std::string& /*relateAffixResName*/,
                              const std::vector<float>& /*customValue*/) {}
  virtual void RemoveGlobalAffix(int /*instanceId*/, const std::string& /*relateAffixResName*/) {}

  // `instanceID` is that of the sending skill, which has one affix here at a time.
  void OnAddAffixByEntityQuery(const EntityQuery& entityQuery, const std::string& relateAffixResName, int instanceID,
                               const std::vector<float>& customValueList);
  void OnRemoveAffixByEntityQuery(const EntityQuery& entityQuery, const std::string& relateAffixResName,
                                  int instanceID);

 private:
  Task<> AddActiveGlobalAffixes();
  OrderedMap<int, std::string> globalAffixDict;  // by sender
};
