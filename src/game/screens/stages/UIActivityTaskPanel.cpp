// The tasks of one activity, for the day and for the season.
#include "framework/WidgetList.h"
#include "game/config/Season.h"
#include "game/screens/growth/UIWidgetTaskItem.h"
#include "game/screens/stages/ActivityWindow.h"

namespace {
class UIActivityTaskPanel : public ActivityWindow, public ITaskPanel {
 public:
  void OnCreate() override {
    CreateWidget<UIWidgetTaskType>(m_itemTaskTypeDaily)->InitByTaskType(TaskType::Daily, *this, [this] {
      return Activities().CanCollectActivityDailyTask(m_mode);
    });
    CreateWidget<UIWidgetTaskType>(m_itemTaskTypeSeason)->InitByTaskType(TaskType::Season, *this, [this] {
      return Activities().CanCollectActivitySeasonTask(m_mode);
    });
    if (const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(m_mode))
      m_tmpEndTime->SetText(ActivityData::CalculateTimeUntilEnd(period->ProduceEnd, "任务"));
    ShowTaskType(TaskType::Daily);
  }

  void ShowTaskType(TaskType taskType) override {
    if (taskType == _curTaskType) return;
    if (taskType == TaskType::Weekly || taskType == TaskType::Achievement) Refuse();
    _curTaskType = taskType;
    if (taskType == TaskType::None) return;
    m_goDaily->SetActive(taskType == TaskType::Daily);
    m_goSeason->SetActive(taskType == TaskType::Season);
    taskType == TaskType::Daily ? LoadDaily() : LoadSeason();
  }
  Task<> LoadDaily() override { return Load(_dailyTaskItems, m_itemContentDaily, true); }
  Task<> LoadSeason() override { return Load(_seasonTaskItems, m_itemContentSeason, false); }

 private:
  using Rows = WidgetList<UIWidgetActivityTaskItem>;
  Task<> Load(Rows& rows, Node* content, bool isDaily) {
    const std::vector<int> ids = Activities().GetDisplayActivityTaskList(m_mode, isDaily);
    return rows.Adjust(content, ids.size(), ids.size(), [=, this](UIWidgetActivityTaskItem& row, size_t i) {
      row.InitActivityTask(m_mode, isDaily, ids[i], *this);
    });
  }
  void OnClickCloseBtn() { Close(); }

  Rows _dailyTaskItems{this}, _seasonTaskItems{this};
  TaskType _curTaskType = TaskType::None;
  Bound<Button> m_btnClose{this, "PanelGrp/close/m_btnClose", &UIActivityTaskPanel::OnClickCloseBtn};
  Bound<Label> m_tmpEndTime{this, "PanelGrp/m_goGrp/weeklyBg/tips/m_tmpEndTime"};
  Bound<Node> m_goDaily{this, "PanelGrp/m_goGrp/m_goDaily"};
  Bound<Node> m_itemContentDaily{this, "PanelGrp/m_goGrp/m_goDaily/Viewport/m_itemContentDaily"};
  Bound<Node> m_goSeason{this, "PanelGrp/m_goGrp/m_goSeason"};
  Bound<Node> m_itemContentSeason{this, "PanelGrp/m_goGrp/m_goSeason/Viewport/m_itemContentSeason"};
  Bound<Node> m_itemTaskTypeDaily{this, "PanelGrp/m_groupTaskToggle/m_itemTaskTypeDaily"};
  Bound<Node> m_itemTaskTypeSeason{this, "PanelGrp/m_groupTaskToggle/m_itemTaskTypeSeason"};
};
REGISTER(Window, UIActivityTaskPanel);
}  // namespace
