#include "game/battle/stage/LevelDesign.h"

#include "engine/Node.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameConstant.h"

REGISTER(Component, BuildHolder);
REGISTER(Component, LevelDesign);

void BuildHolder::Started() {
  if (parentHolder) GetNode().SetParent(parentHolder.Get());
}

// Now, since Started moves some of them to another parent.
void LevelDesign::Created() {
  for (BuildHolder* holder : GetNode().GetAllInChildren<BuildHolder>()) holders.emplace_back(holder);
}

static bool IsInUse(const Ref<BuildHolder>& holder) { return holder && holder->GetNode().IsActiveInTree(); }

BuildHolder* LevelDesign::GetHolder(std::string_view name) const {
  for (const Ref<BuildHolder>& holder : holders)
    if (IsInUse(holder) && holder->GetNode().name == name) return holder.Get();
  return nullptr;
}

void LevelDesign::CreatePlaceHolder() const {
  for (const Ref<BuildHolder>& holder : holders)
    if (IsInUse(holder))
      GameEntities().ShowEntity<BattleEntityPlaceHolder>("BattleEntityPlaceHolder", GameConstant::EntityGroup::Default,
                                                         nullptr, BattleEntityPlaceHolderShowInfo::Create(*holder));
}

float LevelDesign::Front() const {
  float front = std::numeric_limits<float>::max();
  for (const Ref<BuildHolder>& holder : holders)
    if (IsInUse(holder)) front = std::min(front, holder->GetNode().WorldPosition().z);
  return front;
}
