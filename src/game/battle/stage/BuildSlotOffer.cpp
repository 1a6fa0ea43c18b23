// What a build slot offers to the hero on it: the next step as soon as it can be paid, the build window, and a ring
// that shows how far the building reaches.
#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"
#include "game/config/AttributeType.h"
#include "game/config/StageType.h"

REGISTER(Component, BuildingTrigger);

namespace {
bool IsInWave() { return BattleControl::Instance->BattleStatusType == BattleStatusType::InBattle; }

Ref<BattleEntityPlaceHolder> offering;  // the slot whose window was opened last
}  // namespace

// ---- Whether the next step can be paid, at its price before discounts

bool BattleEntityPlaceHolder::IsMoneyEnough(int price) const {
  return Run().Gold >= price || (placeHolderType != PlaceHolderType::BaseCamp && Run().IsFreeUpgradeBuilding);
}

template <class Bean>
static int HighestOf(const std::vector<Bean>& levels) {
  for (size_t i = levels.size(); i > 0; i--)
    if (levels[i - 1].NeedLevel <= Run().CurrentCampLevel) return static_cast<int>(i);
  return 0;
}
int BattleEntityPlaceHolder::GetMaxLevel() const {
  if (placeHolderType == PlaceHolderType::BaseCamp) return Run().MaxCampLevel;
  const Config::BuildingBaseInfo* row = GetBuildingBaseInfo();
  if (!row) return 0;
  return row->CanUpgrade ? HighestOf(row->BuildBean) : HighestOf(row->BuildDraw);
}

bool BattleEntityPlaceHolder::CanPayNextStep() const {
  const BuildStep step = BuildActions::NextStep(*this);
  return step.IsAllowed() && !IsInWave() && IsMoneyEnough(step.price);
}

void BattleEntityPlaceHolder::SetCanBuild(bool canBuild) {
  if (CanBuild == canBuild) return;
  CanBuild = canBuild;
  if (enoughMoneyGo) enoughMoneyGo->SetActive(canBuild);
  isArrowDue = true;
  BattleControl::Instance->ChangeCanBuildStatus(*this, canBuild);
}

void BattleEntityPlaceHolder::OnUpdate(float, float) {
  // The arrow follows a frame after the check: at first the hero is still coming, and so is the lamp of some stages.
  if (std::exchange(isCheckDue, false))
    SetCanBuild(CanPayNextStep());
  else if (!IsInBuildingProgress() && std::exchange(isArrowDue, false))
    SendArrowTip();
  // A hero who stands still keeps their place: the next press must not pay for another one.
  const JoystickControl* stick = IsBuilderTrigger ? JoystickControl::Instance() : nullptr;
  if (!stick || !stick->IsDrag() || !offering || offering == this || !IsHeroRather()) return;
  offering->TriggerOff();
  offering = this;
  TriggerOn();
}

// Towards the lamp, while its next step can be paid.
void BattleEntityPlaceHolder::SendArrowTip() const {
  if (placeHolderType == PlaceHolderType::BaseCamp && !BattleControl::Instance->IsTutorial)
    OnPlayerArrowTipChange.Send(GetNode().WorldPosition() + Vec3{0, 1, 0}, CanBuild && !isSightViewShow);
}

// ---- The hero comes and goes

void BuildingTrigger::TriggerEntered(Collider& other) {
  if (!BattleControl::IsHero(other) || BattleControl::Instance->Hero()->IsDead) return;
  isHeroHere = true;
  OnEnter.Call();
}
void BuildingTrigger::TriggerExited(Collider& other) {
  if (!BattleControl::IsHero(other)) return;
  isHeroHere = false;
  OnExit.Call();
}

void BattleEntityPlaceHolder::OnHeroEnter() {
  const bool isForEmptyOnly = placeHolderType == PlaceHolderType::Obstacle ||
                              placeHolderType == PlaceHolderType::DamageTrap ||
                              placeHolderType == PlaceHolderType::SlowTrap;
  if (Run().IsBattleFinish || IsInWave() || BattleControl::Instance->CurStageType == StageType::Endless) return;
  if (isForEmptyOnly && !isEmpty()) return;
  IsBuilderTrigger = true;
  if (!IsInBuildingProgress() && IsHeroRather()) TriggerOn();
}

// Slots lie close together, and the hero may stand on several. Then one that the player can pay for counts, which has a
// mark, and of two such ones that in which the hero stands deeper.
std::pair<bool, float> BattleEntityPlaceHolder::Claim() const {
  const Vec3 hero = BattleControl::Instance->Hero()->FootPos();
  const float way = Distance(hero.OnGround(), GetNode().WorldPosition().OnGround());
  return {CanBuild, (holderCollider ? holderCollider->radius : 0) - way};
}
bool BattleEntityPlaceHolder::IsHeroRather() const {
  return !offering || offering == this || !offering->IsBuilderTrigger || Claim() > offering->Claim();
}

void BattleEntityPlaceHolder::OnHeroExit() {
  IsBuilderTrigger = false;
  const bool isOffering = offering == this;
  TriggerOff();
  if (!isOffering) return;
  for (auto* other : World::FindAll<BattleEntityPlaceHolder>()) other->OfferAgain();
}

void BattleEntityPlaceHolder::OfferAgain() {
  if (IsBuilderTrigger && !Run().IsBattleFinish) TriggerOn(0.2f);
}

void BattleEntityPlaceHolder::TriggerOn(float delay) {
  opening.Cancel();
  OpenWindow(delay);
}

Task<> BattleEntityPlaceHolder::OpenWindow(float delay) {
  co_await CancelWith(&opening);
  co_await Delay(delay);
  if (IsInBuildingProgress()) co_await Until([this] { return !IsInBuildingProgress(); });
  if (Run().IsBattleFinish) co_return;
  if (offering && offering != this) offering->TriggerOff();  // the hero may still stand on that slot, too
  offering = this;
  Windows::Show("UIBuilderTrigger", this);
  ShowSightView(0);
  if (isEmpty()) ScalePreview(1, Ease::OutBack);
  isArrowDue = true;
}

void BattleEntityPlaceHolder::TriggerOff() {
  opening.Cancel();
  if (offering == this) Windows::Close("UIBuilderTrigger");
  HideSightView();
  ScalePreview(0, Ease::InBack);
  isArrowDue = true;
}

void BattleEntityPlaceHolder::ScalePreview(float to, Ease ease) {
  if (!previewEntity) return;
  Node& model = previewEntity->GetNode();
  Tween::KillAllOf(model);
  Tween::To({model, "scale"}, to, 0.3f).SetEase(ease);
}

// ---- How far the building reaches

Task<> BattleEntityPlaceHolder::ShowSightView(float delay) {
  co_await CancelWith(&opening);
  if (placeHolderType == PlaceHolderType::DamageTrap || !sightViewGo) co_return;
  isSightViewShow = true;
  if (delay > 0) co_await Delay(delay);
  if (!buildingBase) co_return;
  sightViewGo->SetActive(false);  // its animation begins anew
  buildingBase->OnPropertyChanged.Remove<&BattleEntityPlaceHolder::FitSightView>(this);
  buildingBase->OnPropertyChanged.Add<&BattleEntityPlaceHolder::FitSightView>(this);
  sightViewGo->SetActive(buildingBase->AttackRadius > 0);
  FitSightView(AttributeType::atkRadius);
}

void BattleEntityPlaceHolder::FitSightView(const AttributeType& changed) {
  const float diameter = 2 * buildingBase->AttackRadius;
  if (changed == AttributeType::atkRadius) sightViewGo->SetScale({diameter, diameter, diameter});
}

void BattleEntityPlaceHolder::HideSightView() {
  if (!std::exchange(isSightViewShow, false)) return;
  if (buildingBase) buildingBase->OnPropertyChanged.Remove<&BattleEntityPlaceHolder::FitSightView>(this);
  if (sightViewGo && sightViewGo->IsActiveInTree()) Animator::PlayOn(sightViewGo.Get(), "Hide");
}
