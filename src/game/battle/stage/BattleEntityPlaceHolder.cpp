#include "game/battle/stage/BattleEntityPlaceHolder.h"

#include <algorithm>

#include "engine/World.h"
#include "engine/audio/Audio.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/Windows.h"
#include "game/battle/entity/BattleEntityBuildingInfo.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleGoals.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"

REGISTER(Component, BattleEntityPlaceHolder);

namespace {
void Show(const Ref<Node>& node, bool isShown) {
  if (node) node->SetActive(isShown);
}

// Moves the hero out of what was built where it stands. It walks over fences and traps: they have no plinth.
void ClearHeroFrom(const EntityTargetable& building) {
  const Node* plinth = building.GetNode().Find("plinth");
  EntityTargetable* hero = BattleControl::Instance->Hero();
  if (!plinth || !plinth->IsActive() || !hero || hero->IsDead) return;
  const Vec3 way = (hero->FootPos() - building.FootPos()).OnGround();
  const float left = building.ActorRadius + hero->ActorRadius - way.Length();
  const Vec3 aside = way == Vec3{} ? Vec3{0, 0, -1} : way.Normalized();  // from its middle towards the camera
  auto* player = dynamic_cast<IHero*>(hero);
  if (player && left > 0) player->ForceMove(hero->FootPos() + aside * left, {.isJump = false, .hasEmoji = false});
}
}  // namespace

BattleEntityPlaceHolder* BattleEntityPlaceHolder::OfHero() {
  for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
    if (slot->placeHolderType == PlaceHolderType::PlayerBornPoint) return slot;
  return nullptr;
}

const Config::BuildingBaseInfo* BattleEntityPlaceHolder::GetBuildingBaseInfo() const {
  return Tables::TbBuildingBaseInfo.GetOrDefault(placeHolderType);
}

// ---- Being shown and hidden

void BattleEntityPlaceHolder::OnShow(Recyclable* userData) {
  holder = dynamic_cast<BattleEntityPlaceHolderShowInfo&>(*userData).holder;
  if (!holder || !BattleControl::Instance)
    throw std::runtime_error("a build slot needs its BuildHolder and a running battle");
  const Node& place = holder->GetNode();
  placeHolderType = holder->placeHolderType;
  holderName = place.name;
  BuildingName = holder->buildingName;
  GetNode().SetWorldPosition(place.WorldPosition());
  GetNode().SetWorldRotation(place.WorldRotation());
  if (holder->parentHolder && BattleControl::Instance->EntityRoot)
    EntityModule::AttachEntity(*this, *BattleControl::Instance->EntityRoot, holder->parentHolder.Get());
  if (placeHolderType == PlaceHolderType::BaseCamp) BattleControl::Instance->CampBasePos = GetNode().WorldPosition();
  for (const Ref<Node>& view : {placeHolderViewGo, enoughMoneyGo, sightViewGo}) Show(view, false);

  ::BattleWaveStart.Add<&BattleEntityPlaceHolder::StartWave>(this);
  ::BattleWaveEnd.Add<&BattleEntityPlaceHolder::EndWave>(this);
  BaseCampLevelUpEvent.Add<&BattleEntityPlaceHolder::CheckShowLevel>(this);
  ShowEntityFail.Add<&BattleEntityPlaceHolder::OnShowFail>(this);
  CheckShowLevel();
}

void BattleEntityPlaceHolder::OnHide(bool) {
  opening.Cancel();
  ReleaseBuilding();
  affixHolder = nullptr;
  static_cast<BuildSlotState&>(*this) = {};
  static_cast<BuildSlotOffer&>(*this) = {};
}

void BattleEntityPlaceHolder::CheckShowLevel() {
  if (affixHolder) return RefreshCanBuild();
  if (Run().CurrentCampLevel >= holder->showLevel) InitPlaceHolder();
}

void BattleEntityPlaceHolder::InitPlaceHolder() {
  affixHolder = EntityAffixHolderInfo::Create();
  switch (placeHolderType) {
    case PlaceHolderType::BornPoint:
      return;
    case PlaceHolderType::PlayerBornPoint:
      ShowHero();
      return PlayerLevelUpEvent.Add<&BattleEntityPlaceHolder::OnPlayerLevelUp>(this);
    case PlaceHolderType::StageTrap:
    case PlaceHolderType::Pipeline:
      if (BuildingName.empty()) BuildingName = BattleControl::Instance->BattleModeLogic->GetStageTrapName();
      if (!BuildingName.empty()) ShowBuilding(BuildingName, [](EntityTargetable&) {});
      return;
    default:
      if (holder->CanBuild) OpenForBuilding();
  }
}

void BattleEntityPlaceHolder::OpenForBuilding() {
  auto* trigger = GetNode().GetInChildren<BuildingTrigger>();
  if (!trigger) return Log::Error("Could not find BuildingTrigger.");
  trigger->OnEnter.Add<&BattleEntityPlaceHolder::OnHeroEnter>(this);
  trigger->OnExit.Add<&BattleEntityPlaceHolder::OnHeroExit>(this);
  if (const Config::BuildingBaseInfo* row = GetBuildingBaseInfo(); row && holderCollider) {
    holderCollider->radius = row->TriggerRadius;
    holderCollider->Changed();
  }
  Show(placeHolderViewGo, true);
  const std::string kind(EnumName(placeHolderType));
  ShowHere<EntityLogic>("Preview_" + kind, *placeHolderViewGo, [this](EntityLogic& model) {
    model.GetNode().SetScale({});
    previewEntity = &model;
  });
  ShowHere<EntityLogic>("Hintray_" + kind, *enoughMoneyGo, [this](EntityLogic& model) {
    model.SetVisible(isEmpty());
    hintEntity = &model;
  });
  PlaceHolderRefresh.Add<&BattleEntityPlaceHolder::RefreshCanBuild>(this);
  CoinChangeEvent.Add<&BattleEntityPlaceHolder::RefreshCanBuild>(this);
  isOpen = true;
  RefreshCanBuild();
  CheckPreGenBuilding();
}

template <class T>
int BattleEntityPlaceHolder::ShowHere(const std::string& assetName, Node& at, std::function<void(T&)> onShown,
                                      Pooled<Recyclable> info) {
  return GameEntities().ShowEntity<T>(
      assetName, GameConstant::EntityGroup::Default,
      [slot = Ref(this), at = Ref(&at), onShown = std::move(onShown)](EntityLogic& entity) {
        if (!slot) return GameEntities().HideEntity(&entity);
        EntityModule::AttachEntity(entity, *slot, at.Get());
        entity.GetNode().SetLocal({}, {});
        onShown(static_cast<T&>(entity));
      },
      std::move(info));
}

// ---- Hero

// The hero is no child of the slot: it walks. Both cameras of the stage follow it.
void BattleEntityPlaceHolder::ShowHero() {
  auto onShown = [](EntityLogic& hero) {
    if (BattleControl::Instance) BattleControl::Instance->playerHero = static_cast<EntityTargetable*>(&hero);
    for (const char* name : {"PlayerCamera", "BattleCamera"}) {
      const Node* node = World::Find(name);
      auto* camera = node ? node->Get<VirtualCamera>() : nullptr;
      if (!camera) continue;
      camera->follow = &hero.GetNode();
      if (const LevelDesign* design = BattleControl::Instance ? BattleControl::Instance->levelDesign.Get() : nullptr)
        camera->front = design->Front();
      camera->Cut();
    }
  };
  GameEntities().ShowEntity<EntityTargetable>("TestPlayer", GameConstant::EntityGroup::Default, onShown,
                                              BattleEntityBuildingInfo::Create(this));
}

Task<> BattleEntityPlaceHolder::OnPlayerLevelUp() {
  if (Run().IsBattleFinish) co_return;
  co_await Delay(1);
  // The window asks for a card of each level, also of those reported meanwhile.
  if (Run().hands.UpgradeLevel <= 0 || Run().IsBattleFinish) co_return;
  Run().hands.TheLevelUpChooseCount = 0;
  Windows::Show("UISkillCardChoose", this, CardType::Relic);
}

// ---- Pre-built buildings

void BattleEntityPlaceHolder::CheckPreGenBuilding() {
  const BattleControl& battle = *BattleControl::Instance;
  const std::vector<Config::PreBuildingBean>* plans = battle.BattleModeLogic->PreBuilding();
  if (!plans && battle.StagePreGeneration) plans = &battle.StagePreGeneration->PreData;
  const Config::BuildingBaseInfo* row = GetBuildingBaseInfo();
  if (!plans || !row || row->BuildBean.empty()) return;
  for (const Config::PreBuildingBean& plan : *plans) {
    if (plan.PlaceHolderName != holderName) continue;
    TotalCoinUse += row->BuildBean.front().Price;
    if (placeHolderType == PlaceHolderType::Tower) {
      if (plan.Cards.empty()) continue;
      const int card = plan.Cards.front();
      CreateBuildingByName(Tables::TbCardDataDetailBuilding.Get(card).BuildingName);
      affixHolder->AddCard(card, CardType::Building);
    } else {
      const int level = std::max(1, plan.TargetLevel);
      CreateBuildingByName(row->BuildBean.at(static_cast<size_t>(level - 1)).BuildingName, 0.1f, level);
      if (row->ConnectCardId) affixHolder->AddCard(*row->ConnectCardId, CardType::Building);
    }
  }
}

// ---- Building

Task<> BattleEntityPlaceHolder::CreateBuildingByName(std::string buildingName, float delayTime, int levelGain) {
  static const OrderedMap<PlaceHolderType, TaskConditionType> challenges{
      {PlaceHolderType::Obstacle, TaskConditionType::NoBuildFence},
      {PlaceHolderType::DamageTrap, TaskConditionType::NoBuildSpike},
      {PlaceHolderType::Barrier, TaskConditionType::NoBuildBarrier}};
  state = SlotState::Coming;
  if (delayTime > 0) co_await Delay(delayTime);
  if (const TaskConditionType* broken = challenges.Find(placeHolderType)) Progress().RecordNoActionTaken(*broken);
  BuildingName = buildingName;
  ShowBuilding(buildingName, [this, levelGain](EntityTargetable& building) { AddBuilding(building, levelGain); });
}

void BattleEntityPlaceHolder::ChangeBuildingByName(const std::string& buildingName, float delayTime) {
  if (placeHolderType == PlaceHolderType::Tower) Progress().RecordNoActionTaken(TaskConditionType::NoUpgradeTower);
  if (placeHolderType == PlaceHolderType::MineSite) Progress().RecordNoActionTaken(TaskConditionType::NoUpgradeMiner);
  RemoveBuilding();
  ShowEffectOnce("fx_once_promotion", GetNode().WorldPosition(), nullptr);
  CreateBuildingByName(buildingName, delayTime);
}

// The slot may have its own template for the building.
void BattleEntityPlaceHolder::ShowBuilding(const std::string& buildingName,
                                           std::function<void(EntityTargetable&)> onShown) {
  const std::string& custom = holder->customTemplateName;
  GameEntities().HideEntity(coming);
  coming = ShowHere<EntityTargetable>(
      custom.empty() ? buildingName : custom, GetNode(),
      [this, onShown = std::move(onShown)](EntityTargetable& building) {
        coming = 0;
        if (buildingBase) RemoveBuilding();
        state = SlotState::Built;
        onShown(building);
      },
      BattleEntityBuildingInfo::Create(this, custom.empty() ? "" : buildingName));
}

void BattleEntityPlaceHolder::OnShowFail(int id) {
  if (id != coming) return;
  coming = 0;
  state = SlotState::Empty;
}

void BattleEntityPlaceHolder::AddBuilding(EntityTargetable& building, int levelGain) {
  ShowPreview(false);
  ActorLevel += levelGain;
  if (placeHolderType == PlaceHolderType::BaseCamp) {
    if (levelGain == 1)
      Run().AddCampLevel();
    else  // it stands from the beginning, and brings no choice of contracts
      Run().SetCampLevel(ActorLevel);
  }
  Audio::PlayInterface(placeHolderType == PlaceHolderType::MineSite ? "sfx_ore_generate" : "sfx_tower_generate");
  Place(building);
  FitToBuilding();
  if (!IsBuilderTrigger) return;
  if (placeHolderType != PlaceHolderType::BaseCamp) {
    TriggerOn();
    ShowSightView(0.2f);
  } else if (Run().CurrentCampLevel < 2 || !Unlocks().IsUseUnlock(BattleRunData::FeatureName_ContractSystem)) {
    TriggerOn(0.2f);  // else a contract is being chosen
  }
}

void BattleEntityPlaceHolder::Place(EntityTargetable& building) {
  buildingBase = &building;
  building.CanBeTarget = holder->CanBeTarget;
  ShowEffectOnce("fx_once_built", GetNode().WorldPosition(), nullptr);
  BattleControl::Instance->AddBuildingToDict(building.Id(), building);
  BattleBuildingBuild.Send(this);
  RefreshCanBuild();
}

// Fits the slot to the building once its size is known: the trigger to the dashed ring around it, which for a radius of
// 1 m ends at 1.45 m, and the hero to the room that is left.
Task<> BattleEntityPlaceHolder::FitToBuilding() {
  co_await Delay(0.05);
  if (!buildingBase || !holderCollider) co_return;
  const float scale = std::max(1.f, buildingBase->ActorRadius);
  holderCollider->radius = std::max(holderCollider->radius, 1.45f * scale);
  holderCollider->Changed();
  if (enoughMoneyGo) enoughMoneyGo->SetScale({scale, scale, scale});
  ClearHeroFrom(*buildingBase);
}

void BattleEntityPlaceHolder::ReleaseBuilding() {
  if (!buildingBase) return;
  HideSightView();
  if (BattleControl::Instance) BattleControl::Instance->RemoveBuildingFromDict(buildingBase->Id());
  buildingBase = nullptr;
}

void BattleEntityPlaceHolder::RemoveBuilding() {
  EntityTargetable* building = buildingBase.Get();
  ReleaseBuilding();
  GameEntities().HideEntity(building);
  state = SlotState::Empty;
  ShowPreview(true);
}

// Of what could stand on an empty slot.
void BattleEntityPlaceHolder::ShowPreview(bool isShown) {
  Show(placeHolderViewGo, isShown);
  if (hintEntity) hintEntity->SetVisible(isShown);
  if (enoughMoneyGo) enoughMoneyGo->SetScale({1, 1, 1});
}

void BattleEntityPlaceHolder::BuildingRemove() {
  opening.Cancel();
  RemoveBuilding();
  GameEntities().HideEntity(coming);
  GameEntities().HideEntity(deadBuilding.Get());
  static_cast<BuildSlotState&>(*this) = {.IsBuilderTrigger = IsBuilderTrigger};
  affixHolder = EntityAffixHolderInfo::Create();
  SetCanBuild(false);
  RefreshCanBuild();
}

// ---- Health, destruction and rebuilding

bool BattleEntityPlaceHolder::IsHpFull() const { return !buildingBase || buildingBase->hp == buildingBase->maxHp; }

void BattleEntityPlaceHolder::BuildingRepair() {
  if (buildingBase) buildingBase->HpAddRatio(1);
}

void BattleEntityPlaceHolder::BuildingBreak(bool isTotal) {
  if (!buildingBase) return;
  const std::string& wreck = buildingBase->actorBaseInfo->DeadEntity;
  if (!wreck.empty())
    ShowHere<EntityLogic>(wreck, GetNode(), [this](EntityLogic& shown) {
      if (!isBuildingBreak()) return GameEntities().HideEntity(&shown);  // already rebuilt
      deadBuilding = &shown;
    });
  breakBuildingName = buildingBase->ActorName;
  state = isTotal ? SlotState::Lost : SlotState::Broken;
  ReleaseBuilding();
}

Task<> BattleEntityPlaceHolder::BuildingRebuild() {
  if (Run().IsBattleFinish || !isBuildingBreak()) co_return;
  state = SlotState::Coming;
  co_await Delay(0.05);
  if (state != SlotState::Coming) co_return;  // removed meanwhile
  GameEntities().HideEntity(deadBuilding.Get());
  if (TowerKindOf(breakBuildingName) == TowerKind::Cannon)
    Progress().AddTempData(TaskConditionType::CannonBuildTimes, 1);
  ShowBuilding(breakBuildingName, [this](EntityTargetable& building) {
    Place(building);
    OfferToHero();
  });
}

// ---- Waves

void BattleEntityPlaceHolder::StartWave() {
  if (!isOpen) return;
  IsBuilderTrigger = false;
  TriggerOff();
  Show(placeHolderViewGo, false);
  SetCanBuild(false);
}

void BattleEntityPlaceHolder::EndWave() {
  if (!affixHolder) return;
  if (isOpen) Show(placeHolderViewGo, isEmpty());
  RefreshCanBuild();
  if (state == SlotState::Broken)
    BuildingRebuild();
  else
    OfferToHero();
}

// A hero who came during the wave was ignored. One who is dead revives now and enters the trigger again.
void BattleEntityPlaceHolder::OfferToHero() {
  const auto* trigger = GetNode().GetInChildren<BuildingTrigger>();
  if (isOpen && trigger && trigger->isHeroHere) OnHeroEnter();
}
