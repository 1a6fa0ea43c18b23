// The daily and weekly tasks, with chests on their progress bars, and achievements.
#include "base/Contains.h"
#include "engine/animation/Tween.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/player/TaskData.h"
#include "game/screens/common/Tips.h"
#include "game/screens/growth/UIWidgetTaskItem.h"

namespace {
class UIWidgetProgressChest : public Widget {
 public:
  void InitByData(const Config::TaskProgressReward& row, int currentExp, int totalExp, ITaskPanel& taskPanel) {
    _taskProgressReward = &row;
    _taskPanel = &taskPanel;
    const int threshold = RoundHalfEven(row.Progress * static_cast<float>(totalExp));
    const std::vector<int>& opened = IsDaily() ? Tasks().dailyTaskCollectChest : Tasks().weeklyTaskCollectChest;
    const bool isReached = currentExp >= threshold, isOpened = isReached && Contains(opened, row.Id);
    m_textExpPoint->SetText(std::to_string(threshold));
    GetRect().SetAt({row.Progress * BarLength, 0});
    m_btnChestLocked->GetNode().SetActive(!isReached);
    m_btnChestReady->GetNode().SetActive(isReached && !isOpened);
    m_goChestOpened->SetActive(isOpened);
  }

 private:
  static constexpr float BarLength = 570;  // in the layout
  bool IsDaily() const { return _taskProgressReward->TaskType == TaskType::Daily; }

  // Opens all chests that are ready. They are marked before anything is given: a second tap gives nothing, nor does one
  // on a chest left from yesterday.
  void OnClickChestReadyBtn() {
    TaskData& tasks = Tasks();
    const std::vector<int> ids =
        IsDaily() ? tasks.GetCollectableDailyChestList() : tasks.GetCollectableWeeklyChestList();
    IsDaily() ? tasks.CollectDailyProgressChests(ids) : tasks.CollectWeeklyProgressChests(ids);
    std::vector<Config::RewardBean> rewards;
    for (int id : ids)
      for (const Config::RewardBean& reward : Tables::TbTaskProgressReward.Get(id).Rewards) rewards.push_back(reward);
    if (!rewards.empty()) ShowRewardPanel(Bag().GetRewards(rewards), "");
    IsDaily() ? _taskPanel->LoadDaily() : _taskPanel->LoadWeekly();
  }
  void OnClickChestLockedBtn() {
    UIWidgetRewardsTip::Show(AsRewards(_taskProgressReward->Rewards), m_btnChestLocked->GetRect());
  }

  const Config::TaskProgressReward* _taskProgressReward = nullptr;
  ITaskPanel* _taskPanel = nullptr;  // its owner
  Bound<Button> m_btnChestReady{this, "m_btnChestReady", &UIWidgetProgressChest::OnClickChestReadyBtn};
  Bound<Button> m_btnChestLocked{this, "m_btnChestLocked", &UIWidgetProgressChest::OnClickChestLockedBtn};
  Bound<Node> m_goChestOpened{this, "m_goChestOpened"};
  Bound<Label> m_textExpPoint{this, "m_textExpPoint"};
};
REGISTER(Widget, UIWidgetProgressChest);

class UITaskPanel : public Window, public ITaskPanel {
 public:
  void OnCreate() override {
    AddTab(m_itemTaskTypeDaily, TaskType::Daily, [] { return Tasks().CanCollectDaily(); });
    AddTab(m_itemTaskTypeWeekly, TaskType::Weekly, [] { return Tasks().CanCollectWeekly(); });
    AddTab(m_itemTaskTypeAchievement, TaskType::Achievement, [] { return Tasks().CanCollectAchievement(); });
    ShowTaskType(TaskType::Daily);
    OnNewDay.Add<&UITaskPanel::LoadShown>(this);
  }
  void OnDestroy() override { OnTaskRefresh.Send(); }

  void ShowTaskType(TaskType taskType) override {
    if (taskType == _curTaskType) return;
    _curTaskType = taskType;
    m_goDailyGrp->SetActive(taskType == TaskType::Daily);
    m_goWeeklyGrp->SetActive(taskType == TaskType::Weekly);
    m_goAchievementGrp->SetActive(taskType == TaskType::Achievement);
    m_goProgress->SetActive(taskType != TaskType::Achievement);
    LoadShown();
  }
  // The list is read before the progress bar: that call also begins a new day or week.
  Task<> LoadDaily() override { return Load(dailyItems, m_itemContentDaily, Tasks().GetDisplayDailyTaskList()); }
  Task<> LoadWeekly() override { return Load(weeklyItems, m_itemContentWeekly, Tasks().GetDisplayWeeklyTaskList()); }
  Task<> LoadAchievement() override {
    return Load(achievementItems, m_itemContentAchievement, Tasks().GetDisplayAchievementList());
  }

 private:
  static constexpr size_t NewRowsPerFrame = 6;

  void LoadShown() {
    switch (_curTaskType) {
      case TaskType::None:
        break;
      case TaskType::Daily:
        LoadDaily();
        break;
      case TaskType::Weekly:
        LoadWeekly();
        break;
      case TaskType::Achievement:
        LoadAchievement();
        break;
      default:
        Refuse();
    }
  }

  void AddTab(Node* node, TaskType taskType, std::function<bool()> canCollect) {
    CreateWidget<UIWidgetTaskType>(node)->InitByTaskType(taskType, *this, std::move(canCollect));
  }
  template <class Item>
  Task<> Load(WidgetList<Item>& items, Node* content, std::vector<int> ids) {
    LoadProgress();
    return items.Adjust(content, ids.size(), NewRowsPerFrame,
                        [this, ids](Item& item, size_t i) { item.InitByTaskId(ids[i], *this); });
  }

  void LoadProgress() {
    if (_curTaskType == TaskType::Achievement) return;
    const bool isDaily = _curTaskType == TaskType::Daily;
    const ResType exp = isDaily ? ResType::ExpDaily : ResType::ExpWeekly;
    const int total = isDaily ? Tables::TbGameConfig->DailyMaxExp : Tables::TbGameConfig->WeeklyMaxExp;
    const int current = Resources().GetRes(exp);
    Util::Res::LoadSprite(*m_imgProgressRes, ResData::GetResIcon(exp));
    Tween::KillAllOf(*m_imgTaskProgress);
    Tween::To({*m_imgTaskProgress, "fill"}, std::min(static_cast<float>(current) / static_cast<float>(total), 1.f),
              0.4f)
        .SetClock(Tween::Real);
    std::vector<const Config::TaskProgressReward*> rows;
    for (const Config::TaskProgressReward& row : Tables::TbTaskProgressReward.DataList())
      if (row.TaskType == _curTaskType) rows.push_back(&row);
    chests.Adjust(m_itemChestContent, rows.size(), rows.size(), [=, this](UIWidgetProgressChest& chest, size_t i) {
      chest.InitByData(*rows[i], current, total, *this);
    });
  }
  void OnClickCloseBtn() { Close(); }

  TaskType _curTaskType = TaskType::None;
  WidgetList<UIWidgetTaskItemDaily> dailyItems{this};
  WidgetList<UIWidgetTaskItemWeekly> weeklyItems{this};
  WidgetList<UIWidgetTaskItemAchievement> achievementItems{this};
  WidgetList<UIWidgetProgressChest> chests{this};
  Bound<Button> m_btnClose{this, "PanelGrp/close/m_btnClose", &UITaskPanel::OnClickCloseBtn};
  Bound<Node> m_goDailyGrp{this, "PanelGrp/m_goDailyGrp"};
  Bound<Node> m_itemContentDaily{this, "PanelGrp/m_goDailyGrp/Scroll View/Viewport/m_itemContentDaily"};
  Bound<Node> m_goWeeklyGrp{this, "PanelGrp/m_goWeeklyGrp"};
  Bound<Node> m_itemContentWeekly{this, "PanelGrp/m_goWeeklyGrp/Scroll View/Viewport/m_itemContentWeekly"};
  Bound<Node> m_goAchievementGrp{this, "PanelGrp/m_goAchievementGrp"};
  Bound<Node> m_itemContentAchievement{this,
                                       "PanelGrp/m_goAchievementGrp/Scroll View/Viewport/m_itemContentAchievement"};
  Bound<Node> m_itemTaskTypeDaily{this, "PanelGrp/m_groupTaskToggle/m_itemTaskTypeDaily"};
  Bound<Node> m_itemTaskTypeWeekly{this, "PanelGrp/m_groupTaskToggle/m_itemTaskTypeWeekly"};
  Bound<Node> m_itemTaskTypeAchievement{this, "PanelGrp/m_groupTaskToggle/m_itemTaskTypeAchievement"};
  Bound<Node> m_goProgress{this, "PanelGrp/m_goProgress"};
  Bound<Image> m_imgTaskProgress{this, "PanelGrp/m_goProgress/Bar/bg/m_imgTaskProgress"};
  Bound<Node> m_itemChestContent{this, "PanelGrp/m_goProgress/m_itemChestContent"};
  Bound<Image> m_imgProgressRes{this, "PanelGrp/m_goProgress/m_imgProgressRes"};
};
REGISTER(Window, UITaskPanel);
}  // namespace
