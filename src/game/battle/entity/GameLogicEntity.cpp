#include "game/battle/entity/GameLogicEntity.h"

#include "game/battle/entity/Neighbours.h"
#include "game/common/GameEvents.h"

void GameLogicEntity::OnInit(Recyclable*) { InitLogicTag(); }

// The listeners end when it is hidden. These forms of Add do not look for an earlier listener, which would cost every
// bullet a walk through all others.
void GameLogicEntity::OnShow(Recyclable*) {
  logicTag.ClearState();
  EntityAttributeHolder = ::EntityAttributeHolder::Create();
  AddAffixByEntityQuery.Add(
      this, [this](const EntityQuery& query, const std::string& name, int sender, const std::vector<float>& values) {
        OnAddAffixByEntityQuery(query, name, sender, values);
      });
  RemoveAffixByEntityQuery.Add(this, [this](const EntityQuery& query, const std::string& name, int sender) {
    OnRemoveAffixByEntityQuery(query, name, sender);
  });
  AddActiveGlobalAffixes();
}

void GameLogicEntity::OnHide(bool) {
  for (const auto& [sender, name] : globalAffixDict) RemoveGlobalAffix(sender, name);
  globalAffixDict.clear();
  EntityAttributeHolder = nullptr;
}

Task<> GameLogicEntity::AddActiveGlobalAffixes() {
  co_await Delay(0.1);
  if (IBattleControl* battle = IBattleControl::Current.Get()) battle->GiveGlobalAffixes(*this);
}

void GameLogicEntity::OnAddAffixByEntityQuery(const EntityQuery& entityQuery, const std::string& relateAffixResName,
                                              int instanceID, const std::vector<float>& customValueList) {
  if (!entityQuery.Matches(logicTag) || !Visible()) return;
  if (const std::string* held = globalAffixDict.Find(instanceID)) {
    if (*held == relateAffixResName) return;
    RemoveGlobalAffix(instanceID, *held);
  }
  globalAffixDict[instanceID] = relateAffixResName;
  AddGlobalAffix(instanceID, relateAffixResName, customValueList);
}

void GameLogicEntity::OnRemoveAffixByEntityQuery(const EntityQuery& entityQuery, const std::string&, int instanceID) {
  if (!entityQuery.Matches(logicTag) || !Visible()) return;
  const std::string* held = globalAffixDict.Find(instanceID);
  if (!held) return;
  RemoveGlobalAffix(instanceID, *held);
  globalAffixDict.Erase(instanceID);
}
