#pragma once
// A place of the stage where something can be built: the camp, a digger, a tower, a fence. It carries at most one
// building and keeps the cards that were chosen for it, so that they stay through upgrades and ruin. While the hero
// stands on it, the window that builds is open.
//
// Prices are paid by the window; what is done here costs nothing.
#include "engine/animation/Animator.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/config/Actor.h"

class BuildingTrigger;
namespace Config {
struct CardDataBase;
}

struct BattleEntityPlaceHolderShowInfo : Recyclable {
  Ref<BuildHolder> holder;

  static Pooled<BattleEntityPlaceHolderShowInfo> Create(BuildHolder& holder) {
    auto info = RecyclePool::Take<BattleEntityPlaceHolderShowInfo>();
    info->holder = &holder;
    return info;
  }
  void Clear() override { holder = nullptr; }
};

// What a slot has come to; removing everything from it gives these values back.
struct BuildSlotState {
  bool isEmpty = true;
  int ActorLevel = 0;                 // of its building; 0 while nothing was built
  int TotalCoinUse = 0;               // gold spent here: the price of building anew what was destroyed
  int TotalChooseCardCount = 0;       // cards drawn here
  int TheLevelChooseCardCount = 0;    // of these at the present level
  bool IsBuilderTrigger = false;      // the hero stands here
  bool isBuildingBreak = false;       // destroyed; the wreck stands
  bool IsBuildingTotalBreak = false;  // and does not come back by itself when the wave is over
  std::string breakBuildingName;
};

class BattleEntityPlaceHolder : public EntityLogic, public BuildSlotState {
 public:
  // ---- Set in the template
  Ref<Node> placeHolderViewGo;  // seen while nothing stands here; the model of what could stand here hangs on it
  Ref<Node> enoughMoneyGo;      // seen while the next step can be paid
  Ref<Node> sightViewGo;        // a ring of diameter 1 that shows how far the building reaches
  Ref<CapsuleCollider> holderCollider;
  RECORD(BattleEntityPlaceHolder, placeHolderViewGo, enoughMoneyGo, sightViewGo, holderCollider)

  // ---- Of the stage
  PlaceHolderType placeHolderType = PlaceHolderType::None;
  std::string holderName;
  const Config::BuildingBaseInfo* GetBuildingBaseInfo() const;  // null for places where nothing is built

  Pooled<EntityAffixHolderInfo> affixHolder;
  Ref<EntityTargetable> buildingBase;
  std::string BuildingName;  // built last
  bool CanBuild = false;     // the next step can be paid
  bool IsInBuildingProgress = false;
  bool IsMoneyEnough(int price) const;
  int HighestLevel() const;  // that the camp allows its building
  void OfferAgain();         // when a window has closed in which something was chosen for it

  // ---- Building. `delayTime` in seconds of game time.
  Task<> CreateBuildingByName(std::string buildingName, float delayTime, int levelGain);
  void ChangeBuildingByName(const std::string& buildingName, float delayTime);
  void BuildingRemove();  // all of it, cards and level too
  bool IsHpFull() const;
  void BuildingRepair();
  Task<> BuildingRebuild();  // what was destroyed

  // For the building, when it falls.
  void BuildingBreak(bool isTotal);

  // The hand that the player gave back. He gets the same one next time.
  std::vector<const Config::CardDataBase*> lastChooseCard;

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 private:
  void CheckShowLevel();
  void InitPlaceHolder();
  void OpenForBuilding();
  void ShowHero();
  Task<> OnPlayerLevelUp();
  void CheckPreGenBuilding();

  // Something that hangs on the slot and goes with it; by its serial id.
  template <class T>
  int ShowHere(const std::string& assetName, Node& at, std::function<void(T&)> onShown,
               Pooled<Recyclable> info = nullptr);
  void ShowBuilding(const std::string& buildingName, std::function<void(EntityTargetable&)> onShown);
  void OnShowFail(int id);
  void AddBuilding(EntityTargetable& building, int levelGain);
  void Place(EntityTargetable& building);
  void RemoveBuilding();
  void SetEmpty(bool isNowEmpty);
  void LetGoBuilding();
  Task<> FitTrigger();

  bool CanPayNextStep() const;
  void RefreshCanBuild() { isCheckDue = isOpen; }
  void SetCanBuild(bool canBuild);
  void SendArrowTip() const;

  void OfferToHero();
  void OnHeroEnter();
  void OnHeroExit();
  void TriggerOn(float delay = 0);
  void TriggerOff();
  Task<> OpenWindow(float delay);
  Task<> ShowSightView(float delay);
  void HideSightView();
  void FitSightView(const AttributeType& changed);
  void ScalePreview(float to, Ease ease);

  void StartWave();
  void EndWave();

  Ref<BuildHolder> holder;
  Ref<EntityLogic> previewEntity, hintEntity, deadBuilding;
  int coming = 0;        // serial id of a building that was asked for and has not arrived
  Cancellation opening;  // of the window and the ring
  bool isOpen = false;   // the player can build here
  bool isSightViewShow = false;
  bool isCheckDue = false, isArrowDue = false;  // in the next update, when everything that belongs together has changed
};

// Tells a slot who comes and goes; on the node of its collider.
class BuildingTrigger : public Component {
 public:
  CallbackList<> OnEnter{"BuildingTrigger.OnEnter"}, OnExit{"BuildingTrigger.OnExit"};
  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
