#pragma once
// A place of the stage where something can be built: the camp, a digger, a tower, a fence. It carries at most one
// building and keeps the cards that were chosen for it through upgrades and destruction. While the hero stands on it
// between waves, the build window is open.
//
// The other places of LevelDesign.h have a slot, too: that of a stage trap shows the trap, and "PlayerBornPoint" shows
// the hero and keeps the hero's cards.
//
// BuildActions takes the prices; nothing here costs gold.
#include "engine/animation/Animator.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/config/Actor.h"

enum class AttributeType;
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

enum class SlotState {
  Empty,
  Coming,  // a building was requested and is not shown yet
  Built,
  Broken,  // destroyed; the wreck stands until the wave is over, then the building comes back
  Lost,    // destroyed in the tower mode: the player has to rebuild or replace it
};

// The progress of a slot; BuildingRemove resets all of it but IsBuilderTrigger.
struct BuildSlotState {
  SlotState state = SlotState::Empty;
  int ActorLevel = 0;               // of its building; 0 while nothing was built
  int TotalCoinUse = 0;             // gold spent here: the price of building anew what was destroyed
  int TotalChooseCardCount = 0;     // cards drawn here
  int TheLevelChooseCardCount = 0;  // of these at the present level
  bool IsBuilderTrigger = false;    // the hero stands here between waves, and can build
  std::string breakBuildingName;
  int coming = 0;  // serial id of a requested building

  bool isEmpty() const { return state == SlotState::Empty || state == SlotState::Coming; }
  bool IsInBuildingProgress() const { return state == SlotState::Coming; }
  bool isBuildingBreak() const { return state == SlotState::Broken || state == SlotState::Lost; }
  bool IsBuildingTotalBreak() const { return state == SlotState::Lost; }
};

// What a slot offers to the player.
struct BuildSlotOffer {
  bool isOpen = false;    // the player can build here
  bool CanBuild = false;  // the next step can be paid, before discounts
  // The hand that the player cancelled; the next one is the same.
  std::vector<const Config::CardDataBase*> lastChooseCard;
  bool isSightViewShow = false;
  bool isCheckDue = false, isArrowDue = false;  // done in the next update, after all related changes
};

class BattleEntityPlaceHolder : public EntityLogic, public BuildSlotState, public BuildSlotOffer {
 public:
  static BattleEntityPlaceHolder* OfHero();  // keeps the hero's cards; null before the stage has shown it

  // ---- Set in the template
  Ref<Node> placeHolderViewGo;  // seen while the slot is empty; parent of the building's preview
  Ref<Node> enoughMoneyGo;      // seen while CanBuild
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
  bool IsMoneyEnough(int price) const;
  int GetMaxLevel() const;  // that the camp allows its building
  void OfferAgain();        // reopens the build window if the hero still stands here

  // ---- Building. `delayTime` in seconds of game time.
  Task<> CreateBuildingByName(std::string buildingName, float delayTime = 0.1f, int levelGain = 1);
  void ChangeBuildingByName(const std::string& buildingName, float delayTime = 0.1f);
  void RemoveBuilding();  // keeps the slot's cards and level
  void BuildingRemove();  // all of it, cards and level too
  bool IsHpFull() const;
  void BuildingRepair();
  Task<> BuildingRebuild();  // what was destroyed

  // Called by a destroyed building.
  void BuildingBreak(bool isTotal);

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

  // Shows an entity attached to the slot; returns its serial id.
  template <class T>
  int ShowHere(const std::string& assetName, Node& at, std::function<void(T&)> onShown,
               Pooled<Recyclable> info = nullptr);
  void ShowBuilding(const std::string& buildingName, std::function<void(EntityTargetable&)> onShown);
  void OnShowFail(int id);
  void AddBuilding(EntityTargetable& building, int levelGain);
  void Place(EntityTargetable& building);
  void ShowPreview(bool isShown);
  void ReleaseBuilding();
  Task<> FitToBuilding();

  bool CanPayNextStep() const;
  void RefreshCanBuild() { isCheckDue = isOpen; }
  void SetCanBuild(bool canBuild);
  void SendArrowTip() const;

  void OfferToHero();
  std::pair<bool, float> Claim() const;
  bool IsHeroRather() const;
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
  Cancellation opening;  // of the window and the ring
};

// Tells a slot when the hero enters or leaves; on its collider's node.
class BuildingTrigger : public Component {
 public:
  CallbackList<> OnEnter{"OnEnter"}, OnExit{"OnExit"};
  bool isHeroHere = false;                          // alive, also during waves
  void Disabled() override { isHeroHere = false; }  // no exit follows
  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
