// Sleepwalk: the list of dreams, and the chosen one with its rules, chests and start button.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/Endless.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/AffixUtil.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"
#include "game/screens/common/Tips.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/PaidRun.h"
#include "game/screens/stages/RankedWindow.h"
#include "game/screens/stages/UIWidgetActivityBoxItem.h"

namespace {
constexpr char Endless[] = "endless";
constexpr int FirstClearChest = 0;

const Config::EndlessStageInfo* FloorRow(int floor) {
  return Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId(Endless), floor);
}

enum class Chest { Locked, Ready, Taken };

Chest StateOf(const Config::EndlessStageInfo& floor, int chest) {
  if (Stages().CanClaimEndlessStageTask(floor, chest)) return Chest::Ready;
  const EndlessStageStatus* status = Stages().GetEndlessStageStatus(floor.Floor);
  return status && status->claimTaskList[static_cast<size_t>(chest)] ? Chest::Taken : Chest::Locked;
}

void OpenChest(const Config::EndlessStageInfo& floor, int chest) {
  if (Stages().ClaimEndlessStageTask(floor.Floor, chest))
    ShowRewardPanel(Bag().GetRewards(AsRewards(StageData::GetEndlessChest(floor, chest))), "");
  OnEndlessTaskChestChange.Send(floor.Floor);
}

class UIWidgetStageAffix : public Widget {
 public:
  void LoadAffix(const std::string& affixName) {
    m_tmpAffixDesc->SetText(AffixUtil::GetAffixDescWithName(affixName, {}, true));
  }

 private:
  Bound<Label> m_tmpAffixDesc{this, "m_tmpAffixDesc"};
};
REGISTER(Widget, UIWidgetStageAffix);

// A chest for a quick win.
class UIWidgetEndlessStageTask : public Widget {
 public:
  void LoadEndlessStageTaskData(int endlessLevelId, int endlessStageTaskId) {
    _endlessStageInfo = FloorRow(endlessLevelId);
    _endlessStageTaskId = endlessStageTaskId;
    const int limit = _endlessStageInfo->TimeConfig[static_cast<size_t>(endlessStageTaskId - 1)];
    m_tmpText->SetText(FormatText("{0:00}:{1:00}", limit / 60 % 60, limit % 60));
    ShowState();
  }

 private:
  void ShowState() {
    const Chest state = StateOf(*_endlessStageInfo, _endlessStageTaskId);
    m_goLock->SetActive(state == Chest::Locked);
    m_goGet->SetActive(state == Chest::Ready);
    m_goOpen->SetActive(state == Chest::Taken);
  }
  void OnClickGetBtn() {
    OpenChest(*_endlessStageInfo, _endlessStageTaskId);
    ShowState();
  }
  void ShowContent() {
    UIWidgetRewardsTip::Show(AsRewards(StageData::GetEndlessChest(*_endlessStageInfo, _endlessStageTaskId)), GetRect());
  }
  void OnClickOpenBtn() { ShowContent(); }
  void OnClickLockedBtn() { ShowContent(); }

  const Config::EndlessStageInfo* _endlessStageInfo = nullptr;
  int _endlessStageTaskId = 0;  // 1 to 3
  Bound<Node> m_goOpen{this, "m_goOpen"};
  Bound<Button> m_btnOpen{this, "m_goOpen/m_btnOpen", &UIWidgetEndlessStageTask::OnClickOpenBtn};
  Bound<Node> m_goGet{this, "m_goGet"};
  Bound<Button> m_btnGet{this, "m_goGet/m_btnGet", &UIWidgetEndlessStageTask::OnClickGetBtn};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Button> m_btnLocked{this, "m_goLock/m_btnLocked", &UIWidgetEndlessStageTask::OnClickLockedBtn};
  Bound<Label> m_tmpText{this, "m_tmpText"};
};
REGISTER(Widget, UIWidgetEndlessStageTask);

class UIWidgetEndlessLevel;

class UIEndlessLevelChoosePanel : public RankedWindow {
 public:
  void OnCreate() override;
  void SelectLevel(int level);

 private:
  static constexpr size_t NewRowsPerFrame = 6;

  void ShowSeason() override;
  Task<> LoadEndlessLevelChooseDataAsync();
  void UpdateChooseData();
  void OnClickStartLevelBtn();
  void OnClickLeaderboardBtn() { ShowLeaderboard(Endless); }
  void OnClickToBeOpenedBtn() { ShowQuickTip("UIQuickTips:LeaderboardClose"); }
  void OnClickEndlessinfoBtn() { ShowAlertDialog("", "UIEndlessLevelChoosePanel:Hint"); }
  void OnClickCloseBtn() { Close(); }

  int CurrentChooseLevel = 1;
  WidgetList<UIWidgetEndlessLevel> levelWidgets{this};
  std::vector<UIWidgetEndlessStageTask*> endlessStageTasks;
  std::vector<UIWidgetStageAffix*> listStageAffix;
  Bound<Node> resources{this, "resources"};
  Bound<Button> m_btnEndlessinfo{this, "title/m_btnEndlessinfo", &UIEndlessLevelChoosePanel::OnClickEndlessinfoBtn};
  Bound<ScrollView> m_goLevel{this, "m_goLevel"};
  Bound<Node> m_itemLevelContent{this, "m_goLevel/Viewport/m_itemLevelContent"};
  Bound<Label> m_tmpStageAffixTitle{this, "showbg02/figure/m_tmpStageAffixTitle"};
  Bound<Node> m_goAffixItem{this, "showbg02/m_goAffixItem"};
  Bound<Node> m_itemStageAffix1{this, "showbg02/m_goAffixItem/m_itemStageAffix1"};
  Bound<Node> m_itemStageAffix2{this, "showbg02/m_goAffixItem/m_itemStageAffix2"};
  Bound<Node> m_itemStageAffix3{this, "showbg02/m_goAffixItem/m_itemStageAffix3"};
  Bound<Node> m_itemStageAffix4{this, "showbg02/m_goAffixItem/m_itemStageAffix4"};
  Bound<Node> m_itemEndlessStageTask1{this, "showbg02/m_goTaskBox/m_itemEndlessStageTask1"};
  Bound<Node> m_itemEndlessStageTask2{this, "showbg02/m_goTaskBox/m_itemEndlessStageTask2"};
  Bound<Node> m_itemEndlessStageTask3{this, "showbg02/m_goTaskBox/m_itemEndlessStageTask3"};
  Bound<Button> m_btnStartLevel{this, "baseGrp/m_btnStartLevel", &UIEndlessLevelChoosePanel::OnClickStartLevelBtn};
  Bound<Button> m_btnToBeOpened{this, "baseGrp/m_btnToBeOpened", &UIEndlessLevelChoosePanel::OnClickToBeOpenedBtn};
  Bound<Label> m_tmpNextOpenTime{this, "baseGrp/m_btnToBeOpened/bg/m_tmpNextOpenTime"};
  Bound<Button> m_btnLeaderboard{this, "baseGrp/m_btnLeaderboard", &UIEndlessLevelChoosePanel::OnClickLeaderboardBtn};
  Bound<Node> m_itemActivityItem{this, "baseGrp/m_itemActivityItem"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIEndlessLevelChoosePanel::OnClickCloseBtn};
};
REGISTER(Window, UIEndlessLevelChoosePanel);

// One dream of the list.
class UIWidgetEndlessLevel : public Widget {
 public:
  void OnCreate() override { OnEndlessTaskChestChange.Add<&UIWidgetEndlessLevel::OnStageTaskChestChange>(this); }
  void LoadEndlessLevelData(const Config::EndlessStageInfo& row, int maxUnlockLevel) {
    _endlessStageInfo = &row;
    const int floor = row.Floor;
    if (auto color = ParseColor(row.StageType_Ref->BgColor)) m_btnChoose->GetNode().Get<Image>()->SetColor(*color);
    const EndlessStageStatus* status = Stages().GetEndlessStageStatus(floor);
    m_tmpStageName->align.y = status ? 0 : 0.5f;  // above the best result
    m_tmpStageName->SetText(FormatText(Localization::GetString(row.StageType_Ref->EndlessStageTypeKey), floor));
    m_btnStageLock->GetNode().SetActive(floor > maxUnlockLevel);
    m_tmpBestScore->GetNode().SetActive(status);
    m_tmpBestTime->GetNode().SetActive(status && status->isFinish);
    if (status) {
      const int seconds = static_cast<int>(status->finishTime);
      const std::string time = FormatText(Localization::GetString("{0}分{1}秒"), seconds / 60 % 60, seconds % 60);
      m_tmpBestScore->SetText(FormatText(Localization::GetString("UIWidgetEndlessLevel:Score"), status->bestScore));
      m_tmpBestTime->SetText(FormatText(Localization::GetString("UIWidgetEndlessLevel:BestTime"), time));
    }
    ShowChest();
  }
  void UpdateSelectData(int chooseLevel) { m_goSelect->SetActive(_endlessStageInfo->Floor == chooseLevel); }

 private:
  void ShowChest() {
    const Chest state = StateOf(*_endlessStageInfo, FirstClearChest);
    m_goLock->SetActive(state == Chest::Locked);
    m_goGet->SetActive(state == Chest::Ready);
    m_goOpen->SetActive(state == Chest::Taken);
    CheckShowRedDot();
  }
  void CheckShowRedDot() {
    bool isReady = false;
    for (int chest = 0; chest < EndlessStageStatus::Chests; chest++)
      isReady |= StateOf(*_endlessStageInfo, chest) == Chest::Ready;
    m_goRedDot->SetActive(isReady);
  }
  void OnStageTaskChestChange(int endlessLevelId) {
    if (_endlessStageInfo && endlessLevelId == _endlessStageInfo->Floor) ShowChest();
  }
  void ShowContent(Button& chest) {
    UIWidgetRewardsTip::Show(AsRewards(_endlessStageInfo->FirstClear), RectTransform::Of(chest.GetNode()));
  }

  void OnClickChooseBtn() { FindOwner<UIEndlessLevelChoosePanel>()->SelectLevel(_endlessStageInfo->Floor); }
  void OnClickStageLockBtn() {}  // it only blocks taps on the controls below
  void OnClickGetBtn() { OpenChest(*_endlessStageInfo, FirstClearChest); }
  void OnClickGotBtn() { ShowContent(*m_btnGot); }
  void OnClickLockBtn() { ShowContent(*m_btnLock); }

  const Config::EndlessStageInfo* _endlessStageInfo = nullptr;
  Bound<Button> m_btnChoose{this, "bgGrp/m_btnChoose", &UIWidgetEndlessLevel::OnClickChooseBtn};
  Bound<Label> m_tmpStageName{this, "bgGrp/m_btnChoose/textBg/m_tmpStageName"};
  Bound<Button> m_btnStageLock{this, "m_btnStageLock", &UIWidgetEndlessLevel::OnClickStageLockBtn};
  Bound<Node> m_goOpen{this, "m_goBoxGrp/m_goOpen"};
  Bound<Button> m_btnGot{this, "m_goBoxGrp/m_goOpen/m_btnGot", &UIWidgetEndlessLevel::OnClickGotBtn};
  Bound<Node> m_goGet{this, "m_goBoxGrp/m_goGet"};
  Bound<Button> m_btnGet{this, "m_goBoxGrp/m_goGet/m_btnGet", &UIWidgetEndlessLevel::OnClickGetBtn};
  Bound<Node> m_goLock{this, "m_goBoxGrp/m_goLock"};
  Bound<Button> m_btnLock{this, "m_goBoxGrp/m_goLock/m_btnLock", &UIWidgetEndlessLevel::OnClickLockBtn};
  Bound<Node> m_goSelect{this, "m_goSelect"};
  Bound<Label> m_tmpBestScore{this, "m_tmpBestScore"};
  Bound<Label> m_tmpBestTime{this, "m_tmpBestTime"};
  Bound<Node> m_goRedDot{this, "m_goRedDot"};
};
REGISTER(Widget, UIWidgetEndlessLevel);

void UIEndlessLevelChoosePanel::OnCreate() {
  for (Node* node : {&*m_itemEndlessStageTask1, &*m_itemEndlessStageTask2, &*m_itemEndlessStageTask3})
    endlessStageTasks.push_back(CreateWidget<UIWidgetEndlessStageTask>(node));
  for (Node* node : {&*m_itemStageAffix1, &*m_itemStageAffix2, &*m_itemStageAffix3, &*m_itemStageAffix4})
    listStageAffix.push_back(CreateWidget<UIWidgetStageAffix>(node));
  CreateWidget<UIWidgetActivityBoxItem>(m_itemActivityItem)->InitByMode(Endless);
  UIWidgetResItem::CreateResItem(*this, *resources, ResType::EndlessTicket);
  m_btnLeaderboard->GetNode().SetActive(HasRanking());
  Leaderboards().CheckPrevLeaderboardReward(Endless);
  FollowSeason(Endless);
}
void UIEndlessLevelChoosePanel::ShowSeason() {
  ShowSettling(Endless, m_btnStartLevel->GetNode(), m_btnToBeOpened->GetNode(), *m_tmpNextOpenTime);
  CurrentChooseLevel = Stages().GetDefaultEndlessLevel();
  UpdateChooseData();
  LoadEndlessLevelChooseDataAsync();
}

// Scrolls to the dream before the last open one.
Task<> UIEndlessLevelChoosePanel::LoadEndlessLevelChooseDataAsync() {
  const auto& rows = Tables::TbEndlessStageInfo.DataList();
  const int maxUnlockLevel = Stages().GetDefaultEndlessLevel();
  co_await levelWidgets.Adjust(m_itemLevelContent, rows.size(), NewRowsPerFrame,
                               [&rows, maxUnlockLevel, this](UIWidgetEndlessLevel& level, size_t i) {
                                 level.LoadEndlessLevelData(rows[i], maxUnlockLevel);
                                 level.UpdateSelectData(CurrentChooseLevel);
                               });
  co_await NextFrame();
  const float row = RectTransform::Of(*m_itemLevelContent).Size().y / static_cast<float>(rows.size());
  const float above = row * static_cast<float>(maxUnlockLevel - 2);
  m_goLevel->SetOffset({0, std::clamp(above, 0.f, m_goLevel->Room().y)});
}

void UIEndlessLevelChoosePanel::SelectLevel(int level) {
  if (level == CurrentChooseLevel) return;
  CurrentChooseLevel = level;
  UpdateChooseData();
  Animator::PlayOn(m_tmpStageAffixTitle->GetNode().Parent(), "Choose");
  for (size_t i = 0; i < levelWidgets.Count(); i++) levelWidgets[i]->UpdateSelectData(level);
}

void UIEndlessLevelChoosePanel::UpdateChooseData() {
  const Config::EndlessStageInfo* row = FloorRow(CurrentChooseLevel);
  if (!row || row->TimeConfig.size() != endlessStageTasks.size())
    return Log::Error("必须配3个时间奖励.无尽关卡{0}", CurrentChooseLevel);
  int chest = 1;
  for (UIWidgetEndlessStageTask* task : endlessStageTasks) task->LoadEndlessStageTaskData(CurrentChooseLevel, chest++);
  m_goAffixItem->SetActive(!row->StageAffixs.empty());
  for (size_t i = 0; i < listStageAffix.size(); i++) {
    const bool isUsed = i < row->StageAffixs.size();
    if (isUsed) listStageAffix[i]->LoadAffix(row->StageAffixs[i]);
    listStageAffix[i]->SetVisible(isUsed);
  }
  m_tmpStageAffixTitle->SetText(
      FormatText(Localization::GetString("UIEndlessLevelChoosePanel:StageAffixTitle"), CurrentChooseLevel));
}

void UIEndlessLevelChoosePanel::OnClickStartLevelBtn() {
  const RunPrices price{{ResType::EndlessTicket}};
  if (!CanPay(price) || IsBannedFromEndless() || !HasGround(FloorRow(CurrentChooseLevel))) return;
  Pay(price);
  Progress().AddData(TaskConditionType::EndlessStageClean, 1);
  IMainMapLogicEvent::GotoEndlessBattle.Send(CurrentChooseLevel);
}
}  // namespace
