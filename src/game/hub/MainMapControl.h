#pragma once
// Runs the island between two battles: places the hero where it was last, shows what that battle has changed, then the
// main screen. Other subsystems reach it through `Instance` while the hub is the current procedure.
#include "base/Task.h"
#include "game/battle/entity/EntityLoader.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/IMainMapControl.h"
#include "game/common/StageInfo.h"

enum class StageType;
class InMainMapPlayer;
class MainMapBattlePoint;
class MainMapConnection;
class MainMapEndlessPoint;
class MainMapGate;

class MainMapControl : public IMainMapControl {
 public:
  static inline Ref<MainMapControl> Instance;  // the same object as IMainMapControl::Instance
  static Pooled<MainMapControl> Create();

  Pooled<EntityLoader> entityLoader;               // of the hero
  Ref<InMainMapPlayer> mainMapPlayer;              // null until it has arrived
  Pooled<IContractController> ContractController;  // counts the elements of its equipment

  void OnEnter(ProcedureMachine& owner) override;
  void OnLeave(bool isShutdown) override;
  void Clear() override;

  MainMapConnection* GetConnection(int chapter) const;
  Task<> CheckNextStageUnlockAni();
  Task<> AnswerHero();

 private:
  Vec3 BornPosition() const;
  MainMapBattlePoint* PointOf(const StageInfo& stage) const;  // whatever its difficulty
  MainMapEndlessPoint* PointOf(StageType mode) const;
  void CreateMainMapPlayer(Vec3 position);
  void ShowWithCamera(EntityLogic& hero, Vec3 position);

  Task<> PlayStageFinishAni();
  Task<> ShowWhatHasChanged();
  Task<> CheckStageFinishAni();
  Task<bool> CheckChapterShowAni();
  Task<> CheckNewStageTypeUnlockAni();
  Task<> CheckAndShowNewFeatureUnlockPopup();

  std::vector<Ref<MainMapBattlePoint>> battlePointList;
  std::vector<Ref<MainMapEndlessPoint>> endlessPointList;
  std::vector<Ref<MainMapConnection>> connectionList;
  std::vector<Ref<MainMapGate>> gateList;
};

// Keeps `IsPlayAni` set during its lifetime, however its animation ends.
class HubAnimation {
 public:
  HubAnimation() { hub->IsPlayAni = true; }
  ~HubAnimation();
  HubAnimation(const HubAnimation&) = delete;
  // Awaits the animation and logs its errors instead of throwing: the player must always get the main screen back.
  static Task<> Finish(Task<> scene);

 private:
  Ref<MainMapControl> hub = MainMapControl::Instance;
};
