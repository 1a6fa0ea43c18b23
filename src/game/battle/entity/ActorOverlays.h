#pragma once
// Overlays above an actor: its health, the hero's emoji and countdown to revival, the recharge of a stage trap. Each is
// an entity of its own that follows the actor and disappears, or never appears, when the actor is hidden.
#include <functional>

#include "engine/visual/Paint.h"
#include "game/battle/entity/EntityLoader.h"
#include "game/common/GameConstant.h"
#include "ui/WorldText.h"

enum class CampType;
class BattleEntityWeaponBase;
class EntityTargetable;

struct EntityHpBarInfo : Recyclable {
  Ref<EntityTargetable> followTarget;
  float offsetY = 1;  // metres above the actor's position
  void Clear() override { followTarget = nullptr, offsetY = 1; }
};

class ActorOverlay : public EntityLogic {
 public:
  Ref<Node> view;  // its visible part
  RECORD(ActorOverlay, view)

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;

 protected:
  template <class T>
  static int Create(std::string_view assetName, EntityTargetable& actor, float offsetY, std::function<void(T&)> shown) {
    return Loader().ShowEntity<T>(
        assetName, GameConstant::EntityGroup::HpBar,
        [shown = std::move(shown), of = Ref(&actor)](EntityLogic& overlay) {
          if (!of) return Remove(&overlay);
          if (shown) shown(static_cast<T&>(overlay));
        },
        Info(actor, offsetY));
  }
  static void Remove(EntityLogic* overlay) { Loader().HideEntity(overlay); }
  void SetShown(bool shown);
  bool IsShown() const { return isShow; }
  void PlaceAboveTarget();

  Ref<EntityTargetable> followTarget;
  float offsetY = 1;

 private:
  static EntityLoader& Loader();
  static Pooled<EntityHpBarInfo> Info(EntityTargetable& actor, float offsetY);
  bool isShow = false;
};

// Enemies show it for 2 s after each hit, the player's side while health is missing, the hero and its target always.
class EntityHpBar : public ActorOverlay {
 public:
  Ref<WorldBar> fillImage;     // its trail follows the health within a second
  Ref<Node> lockGo;            // the mark on the hero's target
  Ref<WorldBar> actionFillGo;  // how far the hero's weapon is charged
  Color playerColor, playerSubColor, enemyColor, enemySubColor;
  Color heroColor, eliteColor, bossColor;
  Vec2 size{1.3f, .16f}, sizeOfCommon{.7f, .11f}, sizeOfBoss{4.4f, .4f};  // metres; common are enemies without a crown
  RECORD_OF(EntityHpBar, ActorOverlay, fillImage, lockGo, actionFillGo, playerColor, playerSubColor, enemyColor,
            enemySubColor, heroColor, eliteColor, bossColor, size, sizeOfCommon, sizeOfBoss)

  static int CreateHpBar(EntityTargetable& actor, float offsetY, std::function<void(EntityHpBar&)> shown) {
    return Create<EntityHpBar>("HpBar", actor, offsetY, std::move(shown));
  }
  static void HideHpBar(EntityHpBar* bar) { Remove(bar); }

  void SetCampType(CampType campType);
  void SetHero(EntityTargetable* hero);  // null: the bar of another actor
  void UpdateHp(float ratio);
  void LockByPlayer();
  void UnlockByPlayer();

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  void Reveal();
  void Follow();
  void MoveTrail(float elapsed);
  Ref<BattleEntityWeaponBase> _playerWeapon;
  float _hpRatio = 1, leftHideTime = 0;
  float trailFrom = 1, trailTime = 0;
  bool autoHide = true, isLocked = false, isPlayer = false;
};

class EntityEmoji : public ActorOverlay {
 public:
  static int CreateEmoji(EntityTargetable& actor, float offsetY, std::string_view assetName,
                         std::function<void(EntityEmoji&)> shown) {
    return Create<EntityEmoji>(assetName, actor, offsetY, std::move(shown));
  }
  static void HideEmoji(EntityEmoji* emoji) { Remove(emoji); }
  void Show(float hideTime);  // seconds
  void Hide();                // for good

  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  float leftHideTime = 0;
};

class EntityReviveBar : public ActorOverlay {
 public:
  Ref<WorldText> reviveText;
  RECORD_OF(EntityReviveBar, ActorOverlay, reviveText)

  static int CreateReviveBar(EntityTargetable& actor, float offsetY, std::function<void(EntityReviveBar&)> shown) {
    return Create<EntityReviveBar>("ReviveBar", actor, offsetY, std::move(shown));
  }
  static void HideReviveBar(EntityReviveBar* bar) { Remove(bar); }
  void Show(float rebornTime);  // seconds
  void Hide();                  // until the next Show

  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  void RefreshText();
  float leftRebornTime = 0, tempTime = 0;
};

class EntityStageTrapTimeBar : public ActorOverlay {
 public:
  Ref<WorldBar> fillImage;
  Ref<WorldText> timeCountText;
  RECORD_OF(EntityStageTrapTimeBar, ActorOverlay, fillImage, timeCountText)

  static int CreateTimeBar(EntityTargetable& trap, float offsetY, std::function<void(EntityStageTrapTimeBar&)> shown) {
    return Create<EntityStageTrapTimeBar>("StageTrapTimeBar", trap, offsetY, std::move(shown));
  }
  static void HideTimeBar(EntityStageTrapTimeBar* bar) { Remove(bar); }

  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  float _tempTime = 0;
};
