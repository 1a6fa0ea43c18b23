// The Creaky Stairs: the highest step reached and those beside it, the start button, and a sweep up to that step. The
// hub opens it when the hero comes to the stairs, and closes it when the hero leaves.
#include "base/Format.h"
#include "framework/Localization.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/PaidRun.h"
#include "game/screens/stages/RankedWindow.h"
#include "game/screens/stages/UIWidgetActivityBoxItem.h"

namespace {
constexpr char Tower[] = "tower";

// A step. Its box opens when the step is reached.
class UIWidgetEndlessTowerItem : public Widget {
 public:
  void LoadByWave(int waveNo) {
    const bool isReached = waveNo <= Stages().maxTowerEndlessFinishWaveV2;
    m_goBoxClose->SetActive(!isReached);
    m_goBoxOpen->SetActive(isReached);
    m_tmpWave->SetText(waveNo ? FormatText(Localization::GetString("第{0}波"), waveNo)
                              : Localization::GetString("起点"));
  }

 private:
  Bound<Node> m_goBoxClose{this, "reward/m_goBoxClose"};
  Bound<Node> m_goBoxOpen{this, "reward/m_goBoxOpen"};
  Bound<Label> m_tmpWave{this, "m_tmpWave"};
};
REGISTER(Widget, UIWidgetEndlessTowerItem);

class UIEndlessTowerPanel : public RankedWindow {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Bottom};  // as UILevelChoose

  void OnCreate() override {
    if (auto* joystick = JoystickControl::Instance()) joystick->CancelTouch();
    UIWidgetResItem::CreateResItem(*this, *resources, ResType::TowerTicket);
    CreateWidget<UIWidgetActivityBoxItem>(m_itemBox)->InitByMode(Tower);
    m_btnLeaderboard->GetNode().SetActive(HasRanking());
    InitActivityRes();
    OnActivityCollectResChange.Add<&UIEndlessTowerPanel::InitActivityRes>(this);
    OnActivityStateChange.Add<&UIEndlessTowerPanel::InitActivityRes>(this);
    Leaderboards().CheckPrevLeaderboardReward(Tower);
    FollowSeason(Tower);
  }

 private:
  void ShowSeason() override {
    const int best = Stages().maxTowerEndlessFinishWaveV2;
    const bool isSettling = ShowSettling(Tower, m_btnGoBattle->GetNode(), m_btnToBeOpened->GetNode(), *m_tmpTimeLeft);
    m_btnSweep->GetNode().SetActive(best > 0 && !isSettling);
    m_tmpSweep->SetText(FormatText(Localization::GetString("扫荡{0}波"), best));
    int wave = best - 1;
    for (Node* step : {&*m_itemEndlessTowerItem1, &*m_itemEndlessTowerItem2, &*m_itemEndlessTowerItem3}) {
      auto* item = CreateWidget<UIWidgetEndlessTowerItem>(step);
      item->SetVisible(wave >= 0);
      item->LoadByWave(wave++);
    }
    if (!Stages().HasRewardableLevels()) return;
    const auto rewards = Bag().GetRewards(AsRewards(Stages().CollectEndlessTowerRewards()));
    if (!rewards.empty()) ShowRewardPanel(rewards, "", true);
  }

  void InitActivityRes() {
    const bool isShown = Activities().IsActivityEnable(Tower);
    m_goActivity->SetActive(isShown);
    if (!isShown) return;
    const bool isDoubleDrop = Activities().HasVipFeature(Tower, "double_TowerFallingRate");
    m_tmpDoubleEnable->GetNode().SetActive(isDoubleDrop);
    m_tmpDoubleDisable->GetNode().SetActive(!isDoubleDrop);
    const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(Tower);
    const ActivityRuntimeInfo* info = Activities().GetCurrentRuntimeInfo(Tower);
    if (!period || !info) return;
    const int maxDropLimit = period->MaxDropCountLimit * (isDoubleDrop ? 2 : 1);
    m_tmpActivityResNumber->SetText(FormatText("{0}/{1}", info->dailyDropResCount, maxDropLimit));
  }

  void OnClickGoBattleBtn() {
    const RunPrices price{{ResType::TowerTicket}};
    if (!CanPay(price) || IsBannedFromEndless()) return;
    if (!HasGround(StageRow(TowerStage))) return;
    Pay(price);
    Progress().AddData(TaskConditionType::TowerStageClean, 1);
    IMainMapLogicEvent::GotoTowerBattle.Send();
  }
  void OnClickSweepBtn() {
    Sweep(
        {{ResType::SweepTicket}, {ResType::TowerTicket}},
        [] { return TowerSweepDropLogic::SweepDrop(Stages().maxTowerEndlessFinishWaveV2, 1); },
        [] { Progress().AddData(TaskConditionType::TowerStageClean, 1); });
  }
  void OnClickLeaderboardBtn() { ShowLeaderboard(Tower); }
  void OnClickToBeOpenedBtn() { ShowQuickTip("UIQuickTips:LeaderboardClose"); }
  void OnClickEndlessinfoBtn() { ShowAlertDialog("", "UIEndlessTowerPanel:info"); }

  Bound<Node> resources{this, "resources"};
  Bound<Node> m_goActivity{this, "m_goActivity"};
  Bound<Label> m_tmpActivityResNumber{this, "m_goActivity/m_tmpActivityResNumber"};
  Bound<Label> m_tmpDoubleEnable{this, "m_goActivity/m_goDoubleFeature/m_tmpDoubleEnable"};
  Bound<Label> m_tmpDoubleDisable{this, "m_goActivity/m_goDoubleFeature/m_tmpDoubleDisable"};
  Bound<Button> m_btnEndlessinfo{this, "root/bg/m_btnEndlessinfo", &UIEndlessTowerPanel::OnClickEndlessinfoBtn};
  Bound<Node> m_itemEndlessTowerItem1{this, "root/bg/mask/m_goTowerGrp/m_itemEndlessTowerItem1"};
  Bound<Node> m_itemEndlessTowerItem2{this, "root/bg/mask/m_goTowerGrp/m_itemEndlessTowerItem2"};
  Bound<Node> m_itemEndlessTowerItem3{this, "root/bg/mask/m_goTowerGrp/m_itemEndlessTowerItem3"};
  Bound<Button> m_btnSweep{this, "root/bg/btnSweep/m_btnSweep", &UIEndlessTowerPanel::OnClickSweepBtn};
  Bound<Label> m_tmpSweep{this, "root/bg/btnSweep/m_btnSweep/m_tmpSweep"};
  Bound<Button> m_btnGoBattle{this, "root/btnGoBattleGrp/m_btnGoBattle", &UIEndlessTowerPanel::OnClickGoBattleBtn};
  Bound<Button> m_btnLeaderboard{this, "root/btnGoBattleGrp/m_btnLeaderboard",
                                 &UIEndlessTowerPanel::OnClickLeaderboardBtn};
  Bound<Button> m_btnToBeOpened{this, "root/btnGoBattleGrp/m_btnToBeOpened",
                                &UIEndlessTowerPanel::OnClickToBeOpenedBtn};
  Bound<Label> m_tmpTimeLeft{this, "root/btnGoBattleGrp/m_btnToBeOpened/bg/m_tmpTimeLeft"};
  Bound<Node> m_itemBox{this, "root/btnGoBattleGrp/m_itemBox"};
};
REGISTER(Window, UIEndlessTowerPanel);
}  // namespace
