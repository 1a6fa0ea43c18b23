#include "game/battle/entity/ActorOverlays.h"

#include "base/Format.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Ease.h"
#include "engine/visual/Camera.h"
#include "framework/Localization.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/GameConstant.h"

REGISTER(Component, EntityHpBar);
REGISTER(Component, EntityEmoji);
REGISTER(Component, EntityReviveBar);
REGISTER(Component, EntityStageTrapTimeBar);

// ---- What they share

namespace {
bool IsBattleFinish() {
  IBattleControl* battle = IBattleControl::Current.Get();
  return battle && battle->IsBattleFinish();
}
}  // namespace

EntityLoader& ActorOverlay::Loader() { return GroupLoader<GameConstant::EntityGroup::HpBar>::Entities(); }

Pooled<EntityHpBarInfo> ActorOverlay::Info(EntityTargetable& actor, float offsetY) {
  auto info = RecyclePool::Take<EntityHpBarInfo>();
  info->followTarget = &actor;
  info->offsetY = offsetY;
  return info;
}

void ActorOverlay::OnShow(Recyclable* userData) {
  SetShown(false);
  auto* info = dynamic_cast<EntityHpBarInfo*>(userData);
  if (!info) return Log::Error("EntityHpBar error:info 为空");
  followTarget = info->followTarget;
  offsetY = info->offsetY;
}

void ActorOverlay::OnHide(bool) {
  SetShown(false);
  followTarget = nullptr;
}

void ActorOverlay::SetShown(bool shown) {
  isShow = shown;
  if (view) view->SetActive(shown);
}

void ActorOverlay::PlaceAboveTarget() { GetNode().SetWorldPosition(followTarget->FootPos() + Vec3{0, offsetY, 0}); }

// ---- Health

constexpr float AutoHideTime = 2;  // seconds

void EntityHpBar::OnShow(Recyclable* userData) {
  ActorOverlay::OnShow(userData);
  _hpRatio = trailFrom = trailTime = 1;
  if (fillImage) fillImage->fill = fillImage->trail = 1;
  isLocked = false;
  SetHero(nullptr);
  if (lockGo) lockGo->SetActive(false);
}

void EntityHpBar::SetCampType(CampType campType) {
  const auto is = [this](SubEntityTypeTag tag) { return followTarget && followTarget->logicTag.HasSubTag(tag); };
  struct Look {
    Vec2 size;
    Color color, trailColor;
  };
  const bool isPlayers = campType == CampType::Defender, isBoss = !isPlayers && is(SubEntityTypeTag::Boss);
  autoHide = !isPlayers;
  if (!fillImage) return;
  const Look look = isPlayers                     ? Look{size, playerColor, playerSubColor}
                    : isBoss                      ? Look{sizeOfBoss, bossColor, enemySubColor}
                    : is(SubEntityTypeTag::Elite) ? Look{size, eliteColor, enemySubColor}
                                                  : Look{sizeOfCommon, enemyColor, enemySubColor};
  fillImage->width = look.size.x;
  fillImage->height = look.size.y;
  fillImage->color = look.color;
  fillImage->trailColor = look.trailColor;
}

void EntityHpBar::SetHero(EntityTargetable* hero) {
  isPlayer = hero;
  _playerWeapon = hero ? hero->AttachedWeapon : nullptr;
  if (actionFillGo) actionFillGo->GetNode().SetActive(isPlayer);
  if (!hero) return;
  if (fillImage) fillImage->color = heroColor;
  Reveal();
}

void EntityHpBar::UpdateHp(float ratio) {
  Reveal();
  leftHideTime = AutoHideTime;
  _hpRatio = ratio;
  if (!fillImage) return;
  fillImage->fill = ratio;
  trailFrom = fillImage->trail;
  trailTime = 0;
}

void EntityHpBar::LockByPlayer() {
  if (isLocked) return;
  isLocked = true;
  if (lockGo) lockGo->SetActive(true);
  Reveal();
}

void EntityHpBar::UnlockByPlayer() {
  isLocked = false;
  if (lockGo) lockGo->SetActive(false);
}

void EntityHpBar::Reveal() {
  if (IsShown() || !followTarget) return;
  leftHideTime = AutoHideTime;
  SetShown(true);
  Follow();
}

void EntityHpBar::OnUpdate(float elapsed, float) {
  if (!IsShown()) return;
  if (!followTarget) return SetShown(false);
  const bool countsDown = !isLocked && !isPlayer && (autoHide || _hpRatio >= 1);
  if (countsDown) leftHideTime -= elapsed;
  if (countsDown && leftHideTime <= 0) return SetShown(false);
  Follow();
  MoveTrail(elapsed);
  if (actionFillGo && _playerWeapon) actionFillGo->fill = WeaponChargeRatio(*_playerWeapon);
}

// Two metres in front of the actor, towards the viewer: no roof or neighbour covers it.
void EntityHpBar::Follow() {
  const Vec3 at = followTarget->FootPos();
  const Camera* camera = Camera::Main();
  const Vec3 towardsEye = camera ? (camera->GetNode().WorldPosition() - at).Normalized() : Vec3{};
  GetNode().SetWorldPosition(at + Vec3{0, offsetY, 0} + 2 * towardsEye);
}

void EntityHpBar::MoveTrail(float elapsed) {
  if (!fillImage || trailTime >= 1) return;
  trailTime += elapsed;
  fillImage->trail = trailTime < 1 ? Lerp(trailFrom, _hpRatio, Eased(Ease::OutQuad, trailTime)) : _hpRatio;
}

// ---- Emoji

void EntityEmoji::Show(float hideTime) {
  if (IsShown() || !followTarget) return;
  leftHideTime = hideTime;
  SetShown(true);
  PlaceAboveTarget();
}

void EntityEmoji::Hide() {
  if (IsShown()) HideEmoji(this);
}

void EntityEmoji::OnUpdate(float elapsed, float) {
  if (!IsShown() || IsBattleFinish()) return;
  if (!followTarget) return SetShown(false);
  leftHideTime -= elapsed;
  if (leftHideTime < 0) return Hide();
  PlaceAboveTarget();
}

// ---- Countdown to the hero's return

void EntityReviveBar::Show(float rebornTime) {
  if (IsShown() || !followTarget) return;
  leftRebornTime = rebornTime;
  tempTime = 0;
  SetShown(true);
  PlaceAboveTarget();
  RefreshText();
}

void EntityReviveBar::Hide() { SetShown(false); }

void EntityReviveBar::RefreshText() {
  if (reviveText)
    reviveText->text = FormatText(Localization::GetString("RiviveBar:Countdown"), CeilToInt(leftRebornTime));
}

// The number changes half a second after it was shown, then every second.
void EntityReviveBar::OnUpdate(float elapsed, float) {
  if (!IsShown()) return;
  if (!followTarget || IsBattleFinish()) return SetShown(false);  // no more revivals
  leftRebornTime = std::max(0.f, leftRebornTime - elapsed);
  tempTime += elapsed;
  if (tempTime > 0.5f) {
    tempTime = -0.5f;
    RefreshText();
  }
  PlaceAboveTarget();
}

// ---- Recharge of a stage trap

void EntityStageTrapTimeBar::OnShow(Recyclable* userData) {
  ActorOverlay::OnShow(userData);
  if (!followTarget) return;
  const Node* model = followTarget->modelTrans.Get();
  GetNode().SetWorldPosition((model ? model->WorldPosition() : followTarget->FootPos()) + Vec3{0, offsetY, 0});
}

void EntityStageTrapTimeBar::OnUpdate(float elapsed, float) {
  if (Time.paused || BattleStatus() == BattleStatusType::None || !followTarget) return;
  const StageTrapCharge charge = StageTrapChargeOf(*followTarget);
  const bool isSeen = BattleStatus() != BattleStatusType::Prepare && !charge.isBusy;
  const bool isNew = isSeen && !IsShown();
  if (isSeen != IsShown()) SetShown(isSeen);
  if (!isSeen) return;
  if (fillImage) fillImage->fill = charge.whole > 0 ? charge.left / charge.whole : 0;
  _tempTime = isNew ? 0 : _tempTime + elapsed;
  if (!isNew && _tempTime <= 1) return;
  if (!isNew) _tempTime -= 1;
  if (timeCountText) timeCountText->text = std::to_string(CeilToInt(charge.left));
}
