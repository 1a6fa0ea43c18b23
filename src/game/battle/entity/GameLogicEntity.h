#pragma once
// An entity with attributes of its own that global skills can reach: actors, weapons, bullets, skills. A global skill
// aims an affix at everybody who fits a query, and every fitting entity takes it once; one that is shown later catches
// up a moment after it has arrived.
//
// Whoever overrides a hook calls the one of his base class first.
#include "base/OrderedMap.h"
#include "base/Task.h"
#include "framework/EntityLogic.h"
#include "game/battle/entity/EntityAttributeHolder.h"
#include "game/battle/entity/EntityLogicTag.h"

class GameLogicEntity : public EntityLogic {
 public:
  Pooled<::EntityAttributeHolder> EntityAttributeHolder;  // while shown. An actor fights with those of its stateInfo
  EntityLogicTag logicTag;

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;

  // Says what the entity is, once for each object: `logicTag.AddMainTag(MainEntityTypeTag::Weapon)`.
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
