// Leads new players through their first buildings: the camp, a digger and a tower, the first wave, a card for the
// tower. Hints stand in the scene, an arrow points the way. The first wave waits until everything stands, or until the
// gold is spent on other things: the gold of a wave pays for the rest.
#include "engine/World.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"
#include "game/player/StageData.h"

namespace {
class StageTutorial : public Component {
 public:
  Ref<Node> hint1, hint2, hint3;  // build the camp; a digger and a tower; upgrade the tower
  Ref<BuildHolder> campHolder, towerHolder, minerHolder;
  RECORD(StageTutorial, hint1, hint2, hint3, campHolder, towerHolder, minerHolder)

  void Started() override {
    if (!hint1 || !hint2 || !hint3 || !campHolder || !towerHolder || !minerHolder) return;
    isTutorial = !Stages().IsFinishGuideStage();
    ShowHint(isTutorial ? &hint1 : nullptr);
    if (!isTutorial) return;
    BattleBuildingBuild.Add<&StageTutorial::OnBuild>(this);
    PropertyChangeByPlaceHolder.Add<&StageTutorial::OnCard>(this);
    ::BattleWaveEnd.Add(this, [this] { CheckNext(); });
    ::BattleWaveStart.Add(this, [this] {  // nothing can be built in a wave, and arrows hide enemies
      if (isTutorial) StopLeading();
    });
    CheckNext();
  }

 private:
  void OnBuild(BattleEntityPlaceHolder* const& slot) {
    if (!isTutorial) return;
    switch (slot->placeHolderType) {
      case PlaceHolderType::BaseCamp:
        isCampFinish = true;
        break;
      case PlaceHolderType::MineSite:
        isMinerFinish = true;
        break;
      case PlaceHolderType::Tower:
        isTowerFinish = true;
        break;
      default:
        return;
    }
    CheckNext();
  }

  void OnCard(BattleEntityPlaceHolder* const& slot) {
    if (slot->placeHolderType != PlaceHolderType::Tower) return;
    isTowerFinish = true;
    if (slot->TheLevelChooseCardCount > 0) isTowerUpdateFinish = true;
    CheckNext();
  }

  Task<> CheckNext() {
    co_await NextFrame();
    if (!BattleControl::Instance) co_await Until([] { return static_cast<bool>(BattleControl::Instance); });
    BattleControl::Instance->IsTutorial = isTutorial;
    if (!isTutorial) co_return;
    // The helper of the last wave brings towers, but the player cannot build now.
    if (BattleControl::Instance->BattleStatusType == BattleStatusType::InBattle) co_return;
    if (!isCampFinish) co_return Lead(hint1, *campHolder);
    if (isFirstStepFinish && !isTowerUpdateFinish) co_return Lead(hint3, *towerHolder);
    const bool isAllBuilt = isMinerFinish && isTowerFinish;
    const BuildHolder& next = isMinerFinish ? *towerHolder : *minerHolder;
    if (!isAllBuilt && Run().Gold >= PriceOf(next.placeHolderType)) co_return Lead(hint2, next);
    // A step is done, or the gold is spent on other things.
    StopLeading();
    if (isFirstStepFinish) isTutorial = BattleControl::Instance->IsTutorial = false;
    isFirstStepFinish = isAllBuilt;
    co_await OfferWave();
  }

  static int PriceOf(PlaceHolderType type) {
    const Config::BuildingBaseInfo* row = Tables::TbBuildingBaseInfo.GetOrDefault(type);
    return row && !row->BuildBean.empty() ? row->BuildBean.front().Price : 0;
  }

  void Lead(const Ref<Node>& hint, const BuildHolder& to) {
    ShowHint(&hint);
    ShowArrow(to, true);
  }
  void StopLeading() {
    ShowHint(nullptr);
    ShowArrow(*towerHolder, false);
  }
  static void ShowArrow(const BuildHolder& to, bool isShown) {
    OnPlayerArrowTipChange.Send(to.GetNode().WorldPosition() + Vec3{0, 1, 0}, isShown);
  }

  // The parts of a hint bear the names of the steps that they ask for.
  void ShowHint(const Ref<Node>* shown) {
    if (Node* digger = hint2->Find("miner")) digger->SetActive(!isMinerFinish);
    if (Node* tower = hint2->Find("tower")) tower->SetActive(!isTowerFinish);
    for (const Ref<Node>* hint : {&hint1, &hint2, &hint3}) (*hint)->SetActive(hint == shown);
  }

  // Draws attention to the button, though there may be gold left to build with.
  static Task<> OfferWave() {
    if (BattleControl::Instance->BattleStatusType == BattleStatusType::InBattle) co_return;
    co_await Windows::OpenAndWait(Windows::Named("UIBattleLevelStart"));
    co_await NextFrame();
    OnPlaceHolderCanBuildChange.Send(false);
  }

  bool isTutorial = false;
  bool isCampFinish = false, isMinerFinish = false, isTowerFinish = false;
  bool isTowerUpdateFinish = false;  // a card was chosen for it
  bool isFirstStepFinish = false;    // all three stand, and the first wave was offered
};
REGISTER(Component, StageTutorial);

// The part of the first hint that shows how to walk. It goes as soon as the hero does.
class WalkHint : public Component {
 public:
  void Update() override {
    const JoystickControl* stick = JoystickControl::Instance();
    if (stick && stick->mValue > 0.5f) GetNode().Destroy();
  }
};
REGISTER(Component, WalkHint);
}  // namespace
