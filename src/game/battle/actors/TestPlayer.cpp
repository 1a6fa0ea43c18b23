#include "game/battle/actors/TestPlayer.h"

#include "base/Contains.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "engine/visual/Camera.h"
#include "engine/visual/SaturationController.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/equipment/WornEquipment.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"

REGISTER(Component, TestPlayer);

namespace {
constexpr float AboveHead = 3;  // metres: revive bar and emoji
SaturationController* Colors() {
  const auto all = World::FindAll<SaturationController>();
  return all.empty() ? nullptr : all.front();
}
void LevelUpEffect(TestPlayer& hero) {
  EntityParticleOnce::CreateParticle("fx_once_levelup", hero.FootPos(), {}, 1, &hero);
  const auto* figure = hero.GetNode().Get<PlayerAnimator>();
  if (figure && figure->ActorAnimator) figure->ActorAnimator->Play("Joy");
}
}  // namespace

void TestPlayer::InitLogicTag() {
  BattleEntityDefenderBase::InitLogicTag();
  logicTag.AddMainTag(MainEntityTypeTag::Character);
  logicTag.AddSubTag(SubEntityTypeTag::Hero);
}
IActorMovement* TestPlayer::Movement() const { return GetNode().Get<CharacterControllerMovement>(); }

// ---- Coming and going

void TestPlayer::OnShow(Recyclable* userData) {
  BattleEntityDefenderBase::OnShow(userData);
  if (IActorMovement* movement = Movement()) {
    movement->SetPosition(FootPos());
    movement->EnableMove();
  }
  SetMoveSpeed();
  ShowModel(true);
  if (BattleControl::Instance) BattleControl::Instance->playerHero = this;
  PlayerLevelUpEvent.Add(this, [this] { LevelUpEffect(*this); });
  OnPlayerArrowTipChange.Add(this, [this](Vec3 place, bool isShown) {
    arrowTipLookPos = place;
    isArrowTipShow = isShown;
    TurnArrow();
  });
  ::BattleFinish.Add(this, [this] {
    if (Run().IsGameWin) RebornNow();
  });
  if (BattleControl::Instance)
    EntityReviveBar::CreateReviveBar(*this, AboveHead, [this](EntityReviveBar& bar) { reviveBar = &bar; });
  suitAffixes.clear();
  LoadTalentAffix();
  LoadStageAffix();
  ShowWayToCamp();
}

void TestPlayer::OnHide(bool isShutdown) {
  EndForceMove();
  RemoveWeapon();
  RemoveEquips();
  reborn.Cancel();
  EntityReviveBar::HideReviveBar(reviveBar.Get());
  earsAt = nullptr;
  isArrowTipShow = false;
  BattleEntityDefenderBase::OnHide(isShutdown);
}

void TestPlayer::OnUpdate(float elapsed, float realElapsed) {
  BattleEntityDefenderBase::OnUpdate(elapsed, realElapsed);
  const Node& ears = earsAt ? *earsAt : GetNode();
  Audio::SetListener(ears.WorldPosition(), ears.WorldRotation());
  if (Time.paused) return;
  TurnArrow();
  if (!stateInfo || !Movement()) return;
  const bool isMoving = Movement()->IsMoving();
  stateInfo->SetIsMove(isMoving);
  if (auto* animator = GetNode().Get<PlayerAnimator>()) isMoving ? animator->Move() : animator->Idle();
}

void TestPlayer::TurnArrow() {
  if (!arrowTipGo) return;
  constexpr float ThereAt = 1.7f;  // nearer than that it would point past the place, or up into the sky
  arrowTipGo->SetActive(isArrowTipShow && (arrowTipLookPos - FootPos()).OnGround().Length() > ThereAt);
  if (isArrowTipShow) arrowTipGo->LookAt(arrowTipLookPos);
}

// Points the arrow at the camp's slot: it is built first.
Task<> TestPlayer::ShowWayToCamp() {
  if (arrowTipGo) arrowTipGo->SetActive(false);
  co_await NextFrame();
  const BattleControl* battle = BattleControl::Instance.Get();
  if (!battle || battle->CurStageType == StageType::Endless || IsActivity(battle->CurStageType)) co_return;
  co_await Until([] { return !BattleControl::Instance || BattleControl::Instance->CampBasePos != Vec3{}; });
  if (BattleControl::Instance)
    OnPlayerArrowTipChange.Send(BattleControl::Instance->CampBasePos + Vec3{0, 0.6f, 0}, true);
}

// ---- Walking and aiming

void TestPlayer::SetMoveSpeed() {
  if (IActorMovement* movement = Movement()) movement->SetSpeed(GetAttribute(AttributeType::moveSpeed));
}
void TestPlayer::MoveBy(Vec3 way) {
  if (IActorMovement* movement = Movement()) movement->ForceMove(way / Time.FixedStep);
}
void TestPlayer::TargetChanged() {
  if (IActorMovement* movement = Movement()) movement->SetTarget(currentTarget.Get());
  if (lastTarget && lastTarget->Available()) lastTarget->AimUnlock();
  if (currentTarget && currentTarget->Available()) currentTarget->AimLock();
}

// ---- Equipment and affixes

void TestPlayer::AddWeapon() { LoadEquipment(); }

Task<> TestPlayer::LoadEquipment() {
  co_await NextFrame();
  const BattleControl* battle = BattleControl::Instance.Get();
  if (battle && IsActivity(battle->CurStageType)) {
    BattleEntityWeaponBase::CreateWeapon(battle->BattleModeLogic->GetDefaultHeroWeapon(), *this);
    co_return;
  }
  for (EquipType type : {EquipType::Weapon, EquipType::Ring, EquipType::Necklace, EquipType::Pet})
    Wear(type, Bag().EquippedItems.Get(type));
  Guarded("Apply suit affixes failed", [this] { LoadSuits(); });
}

void TestPlayer::Wear(EquipType type, int itemId) {
  if (!itemId) return;
  if (type == EquipType::Weapon) BattleEntityWeaponBase::CreateWeaponById(itemId, *this);
  if (type == EquipType::Ring) BattleEntityRingBase::CreateRing(itemId, *this);
  if (type == EquipType::Necklace) BattleEntityNecklaceBase::CreateNecklace(itemId, *this);
  if (type == EquipType::Pet) BattleEntityPetBase::CreatePet(itemId, *this, petPointTrans.Get());
}

void TestPlayer::LoadSuits() {
  SuitSystem::Equipment worn;
  for (const ItemData* item : Bag().GetAllEquippedItems())
    if (const auto* equipment = dynamic_cast<const BaseEquipData*>(item)) worn.push_back(equipment);
  const std::vector<std::string> before = std::exchange(suitAffixes, SuitSystem::GetAllActivatedSuitAffixNames(worn));
  for (const std::string& name : before)
    if (!Contains(suitAffixes, name)) RemoveAffix(name, AffixFrom::Global, "Suit");
  for (const std::string& name : suitAffixes)
    if (!Contains(before, name)) AddAffix(name, AffixFrom::Global, "Suit");
}

Task<> TestPlayer::LoadTalentAffix() {
  co_await NextFrame();
  for (const auto& [talent, affix] : Run().GetAllTalentAffix())
    AddAffix(affix, AffixFrom::Talent, std::to_string(talent) + affix);
}
Task<> TestPlayer::LoadStageAffix() {
  co_await NextFrame();
  for (const std::string& affix : Run().stageAffixes) AddAffix(affix, AffixFrom::Global, affix);
}
void TestPlayer::AddAffix(const std::string& name, AffixFrom from, const std::string& source) {
  if (stateInfo) stateInfo->AddAffix(AddAffixInfo::Create(name, from, source));
}
void TestPlayer::RemoveAffix(const std::string& name, AffixFrom from, const std::string& source) {
  if (stateInfo) stateInfo->RemoveAffix(AddAffixInfo::Create(name, from, source));
}

void TestPlayer::HideWithLoader(EntityLogic* entity) const { GameEntities().HideEntity(entity); }
void TestPlayer::RemoveWeapon() {
  HideWithLoader(AttachedWeapon.Get());
  AttachedWeapon = nullptr;
}
void TestPlayer::RemoveEquips() {
  for (const Ref<BattleEntityEquipBase>& worn : std::exchange(AttachedEquip, {})) HideWithLoader(worn.Get());
}

void TestPlayer::ApplyGuideLoadout(int weapon, int ring, int necklace, int pet) {
  ClearGuideLoadout();
  if (weapon && AttachedWeapon) AttachedWeapon->SetVisible(false);
  if (weapon) BattleEntityWeaponBase::CreateWeaponByRefId(weapon, *this);
  if (ring) BattleEntityRingBase::CreateRingByRefId(ring, *this);
  if (necklace) BattleEntityNecklaceBase::CreateNecklaceByRefId(necklace, *this);
  if (pet) BattleEntityPetBase::CreatePetByRefId(pet, *this, petPointTrans.Get());
}
void TestPlayer::ClearGuideLoadout() {
  for (const Ref<BattleEntityEquipBase>& worn : std::vector(AttachedEquip)) {
    if (!worn) continue;
    if (worn->equipId == -1) {
      HideWithLoader(worn.Get());
    } else if (auto* own = dynamic_cast<BattleEntityWeaponBase*>(worn.Get())) {
      own->SetVisible(true);
      AttachedWeapon = own;
    }
  }
}

// ---- Death and revival

void TestPlayer::ShowModel(bool isAlive) {
  if (normalPlayerGo) normalPlayerGo->SetActive(isAlive);
  if (deadPlayerGo) deadPlayerGo->SetActive(!isAlive);
  if (targetableTrigger) targetableTrigger->GetNode().SetActive(isAlive);
  if (AttachedWeapon) AttachedWeapon->SetVisible(isAlive);
}

float TestPlayer::RebornTime() const {
  const auto base = static_cast<float>(Tables::TbGameConfig->RebornTime);
  return (GetAttribute(AttributeType::rebornTimePlus) + base) * (GetAttribute(AttributeType::rebornTime) + 1);
}

void TestPlayer::Dead() {
  if (actorBaseInfo->DeadEffect) EntityParticleOnce::CreateParticle(*actorBaseInfo->DeadEffect, TargetPos());
  lastTarget = std::exchange(currentTarget, nullptr);
  TargetChanged();
  ShowModel(false);
  reborn.Cancel();
  RebornLater(RebornTime());
  if (reviveBar) reviveBar->Show(RebornTime());
  Progress().RecordNoActionTaken(TaskConditionType::NoDeath);
  OnHeroDeadEvent.Send();
  if (SaturationController* colors = Colors()) colors->TriggerDeathEffect();
  if (BuffLogic) BuffLogic->RemoveAllBuff();
  Run().HeroDeadCount++;
}

Task<> TestPlayer::RebornLater(float seconds) {
  co_await CancelWith(&reborn);
  if (Run().IsBattleFinish) co_return;
  co_await Delay(seconds);
  if (!Run().IsBattleFinish) Reborn();
}

void TestPlayer::Reborn() {
  if (!BattleControl::Instance || !Visible() || !IsDead) return;
  LevelUpEffect(*this);
  IsDead = false;
  hp = maxHp;
  ShowModel(true);
  if (!hpBar) CreateHpBar();
  if (reviveBar) reviveBar->Hide();
  OnHeroRebornEvent.Send();
  if (SaturationController* colors = Colors()) colors->TriggerRespawnEffect();
  Progress().AddTempData(TaskConditionType::RebirthTimes, 1);
}
void TestPlayer::RebornNow() {
  reborn.Cancel();
  Reborn();
}
void TestPlayer::BattleWaveEnd() {
  BattleEntityDefenderBase::BattleWaveEnd();
  RebornNow();
}

// ---- Being thrown

Task<> TestPlayer::ForceMove(Vec3 target, Throw how) {
  EndForceMove();
  co_await CancelWith(&forceMove);
  constexpr float JumpHeight = 5;
  if (IActorMovement* movement = Movement()) movement->DisableMove();
  if (how.hasEmoji) CreateEmoji();
  if (!how.particle.empty()) CreateParticleEffect(how.particle);
  const float seconds = Distance(FootPos(), target) / how.speed;
  Tween& way = how.isJump ? Tween::Jump({GetNode(), "at"}, target, Vec3{0, JumpHeight, 0}, seconds)
                          : Tween::To({GetNode(), "at"}, target, seconds);
  co_await way.SetEase(Ease::Linear).SetClock(Tween::Fixed).Over();
  if (IActorMovement* movement = Movement()) movement->SetPosition(target);
  EndForceMove();
}

void TestPlayer::CreateEmoji() {
  EntityEmoji::CreateEmoji(*this, AboveHead, "EmojiBar", [this](EntityEmoji& emoji) {
    _activeEmoji = &emoji;
    emoji.Show(0.5f);
  });
}
void TestPlayer::CreateParticleEffect(const std::string& name) {
  EntityParticleLoop::CreateParticleAndAttach(name, GetNode().Forward(), 0.5f, *this, 1);
}

void TestPlayer::CleanupCurrentMove() {
  Tween::KillAllOf(GetNode());
  if (_activeEmoji) _activeEmoji->Hide();
}
void TestPlayer::EndForceMove() {
  CleanupCurrentMove();
  if (IActorMovement* movement = Movement()) movement->EnableMove();
  forceMove.Cancel();
}
