#include "game/battle/stage/GuideHelper.h"

#include <algorithm>

#include "engine/World.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/config/Card.h"

void GuideHelper::Initialize() { HasTriggered = IsActive = false; }

void GuideHelper::ApplyGuideConfig(int id) {
  EntityTargetable* hero = BattleControl::Instance ? BattleControl::Instance->Hero() : nullptr;
  auto* player = dynamic_cast<IHero*>(hero);
  if (!player) return;
  const Config::StageGuideConfig* helper = Tables::TbStageGuideConfig.GetOrDefault(id);
  if (!helper) return Log::Error("StageGuideConfig not found: {}", id);
  SelectedNpcId = id;
  IsActive = true;
  if (helper->SkinNo) SetTemporarySkin(*hero, helper->SkinNo);
  player->ApplyGuideLoadout(helper->WeaponId, helper->RingId, helper->NecklaceId, helper->PetId);
  BuildGuideTowers();
}

static BattleEntityPlaceHolder* NearestSlot(Vec3 place) {
  const auto slots = World::FindAll<BattleEntityPlaceHolder>();
  auto nearest = std::ranges::min_element(
      slots, {}, [&](auto* slot) { return (slot->GetNode().WorldPosition() - place).SquaredLength(); });
  return nearest == slots.end() ? nullptr : *nearest;
}

// "" when nothing is to be built.
static std::string BuildingOf(const Config::PreBuildingBean& plan, const BattleEntityPlaceHolder& slot) {
  if (!plan.Cards.empty()) {
    const auto* card = Tables::TbCardDataDetailBuilding.GetOrDefault(plan.Cards.front());
    return card ? card->BuildingName : "";
  }
  const Config::BuildingBaseInfo* row = slot.GetBuildingBaseInfo();
  const auto level = static_cast<size_t>(std::max(0, plan.TargetLevel));
  return row && level >= 1 && level <= row->BuildBean.size() ? row->BuildBean[level - 1].BuildingName : "";
}

void GuideHelper::BuildGuideTowers() {
  const BattleControl& battle = *BattleControl::Instance;
  if (!battle.StagePreGeneration) return;
  for (const Config::PreBuildingBean& plan : battle.StagePreGeneration->PreData) {
    const BuildHolder* place =
        plan.PlaceHolderName.ends_with("_Guide") ? battle.levelDesign->GetHolder(plan.PlaceHolderName) : nullptr;
    BattleEntityPlaceHolder* slot = place ? NearestSlot(place->GetNode().WorldPosition()) : nullptr;
    const std::string building = slot ? BuildingOf(plan, *slot) : "";
    if (!building.empty()) slot->CreateBuildingByName(building);
  }
}

static Task<> ShowWinLater(BattleControl& battle) {
  co_await Delay(2.5);
  GuideHelper::IsActive = false;
  battle.ShowWin();
}

void GuideHelper::OnGuideFinishConfirmed() {
  BattleControl* battle = BattleControl::Instance.Get();
  if (!battle) return;
  EntityTargetable* hero = battle->Hero();
  if (auto* player = dynamic_cast<IHero*>(hero)) {
    player->ClearGuideLoadout();
    SetTemporarySkin(*hero, 0);
  }
  ShowWinLater(*battle);
}
