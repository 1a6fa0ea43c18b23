#pragma once
// The hero of a battle. The player moves it with the stick; it fights by itself, with the equipment, talents and suits
// of the profile. When it dies it melts, and revives after a while, or when the wave is over.
#include "game/battle/actors/BattleEntityDefenderBase.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/ActorOverlays.h"
#include "game/battle/entity/Neighbours.h"

class TestPlayer : public BattleEntityDefenderBase, public IHero {
 public:
  Ref<Node> normalPlayerGo, deadPlayerGo;
  Ref<Node> arrowTipGo;     // points to where it should go
  Ref<Node> petPointTrans;  // where its pet walks
  RECORD_OF(TestPlayer, BattleEntityDefenderBase, normalPlayerGo, deadPlayerGo, arrowTipGo, petPointTrans)

  void Reborn();
  void ApplyGuideLoadout(int weapon, int ring, int necklace, int pet) override;
  void ClearGuideLoadout() override;
  Task<> ForceMove(Vec3 target, Throw how) override;
  void CleanupCurrentMove();                           // stops it where it is, and hides its emoji
  void CreateEmoji();                                  // above the hero, for half a second
  void CreateParticleEffect(const std::string& name);  // behind the hero, for a second

  // Where the audio listener is; null: at the hero.
  void SetAudioListenerFollower(Node* node) { earsAt = node; }

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  void BattleWaveEnd() override;
  void TargetChanged() override;
  void Dead() override;
  void AddWeapon() override;
  void RemoveWeapon() override;
  void SetMoveSpeed() override;
  void MoveBy(Vec3 way) override;

 protected:
  IActorMovement* Movement() const;
  virtual Task<> LoadTalentAffix();
  Task<> LoadStageAffix();
  void AddAffix(const std::string& name, AffixFrom from, const std::string& source);
  void RemoveAffix(const std::string& name, AffixFrom from, const std::string& source);
  void Wear(EquipType type, int itemId);  // 0: nothing
  void LoadSuits();                       // applies changes since the last call
  void HideWithLoader(EntityLogic* entity) const;

 private:
  void ShowModel(bool isAlive);
  float RebornTime() const;  // seconds
  Task<> RebornLater(float seconds);
  void RebornNow();

  Task<> LoadEquipment();
  void RemoveEquips();

  void TurnArrow();  // towards the place that it shows; hidden near there
  Task<> ShowWayToCamp();
  void EndForceMove();

  Cancellation reborn, forceMove;
  std::vector<std::string> suitAffixes;  // the active ones of its suits
  Ref<EntityReviveBar> reviveBar;
  Ref<EntityEmoji> _activeEmoji;
  Ref<Node> earsAt;
  bool isArrowTipShow = false;
  Vec3 arrowTipLookPos;
};
