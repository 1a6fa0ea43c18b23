#include "game/screens/growth/UIWidgetTaskItem.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/ShowRewards.h"
#include "game/config/Endless.h"
#include "game/config/Task.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/TaskData.h"
#include "game/screens/common/ItemCells.h"

void UIWidgetTaskItem::OnCreate() {
  resItemTip = CreateWidget<UIWidgetResItemTip>(m_itemResTip, false);
  equipItemTip = CreateWidget<UIWidgetEquipItemTip>(m_itemEquipTip, false);
}

template <class Row>
void UIWidgetTaskItem::UpdateStatus(const Row& row, const GameTaskStatus* status, int progress) {
  m_tmpTaskName->SetText(FormatText(Localization::GetString(row.TaskName), row.ConditionParam));
  m_tmpProgressCount->SetText(FormatText("{0}/{1}", progress, row.ConditionParam));
  m_imgProgress->fill = static_cast<float>(progress) / static_cast<float>(row.ConditionParam);
  bool isFinished = status && status->isFinished, isCollected = isFinished && status->isCollected;
  m_goNotReady->SetActive(!isFinished);
  m_goReady->SetActive(isFinished && !isCollected);
  m_goGot->SetActive(isCollected);
  GetNode().Get<CanvasGroup>()->alpha = isCollected ? 0.72f : 1;
  ShowReward(row.Rewards);
}

void UIWidgetTaskItem::ShowReward(const Config::RewardBean& reward) {
  bool isCounted = IsCounted(reward.ItemId_Ref->ItemBaseType_Ref->ItemType);
  resItemTip->SetVisible(isCounted);
  equipItemTip->SetVisible(!isCounted);
  if (isCounted)
    resItemTip->LoadResItem(reward.ItemId, reward.Count);
  else
    equipItemTip->InitByData(reward.ItemId);
}

void UIWidgetTaskItem::OnClickGetBtn() {
  if (m_goReady->IsActive()) CollectTaskReward();
}

// There are no rewards if a new day or week began while the list was shown; it is reloaded all the same.
Task<> UIWidgetTaskItem::ShowGiven(std::vector<ItemReward> rewards, Task<> (ITaskPanel::*reload)()) {
  if (!rewards.empty()) ShowRewardPanel(rewards, "");
  co_await Delay(0.1f);
  (_taskPanel->*reload)();
}

namespace {
template <class Table>
std::vector<ItemReward> GiveFor(Table& table, const std::vector<int>& ids) {
  std::vector<Config::RewardBean> rewards;
  for (int id : ids) rewards.push_back(table.Get(id).Rewards);
  return Bag().GetRewards(rewards);
}
}  // namespace

// ---- The kinds

void UIWidgetTaskItemDaily::InitByTaskId(int taskId, ITaskPanel& taskPanel) {
  _taskPanel = &taskPanel;
  const Config::DailyTask& row = Tables::TbDailyTask.Get(taskId);
  const GameTaskStatusWithProgress* status = Tasks().dailyTaskStatus.Find(row.ConditionType);
  UpdateStatus(row, status, !status ? 0 : status->isFinished ? row.ConditionParam : status->CurrentProgress);
}
void UIWidgetTaskItemDaily::CollectTaskReward() {
  const std::vector<int> ids = Tasks().GetAllCanCollectDailyTaskList();
  Tasks().CollectDailyTaskRewards(ids);
  ShowGiven(GiveFor(Tables::TbDailyTask, ids), &ITaskPanel::LoadDaily);
}
REGISTER(Widget, UIWidgetTaskItemDaily);

void UIWidgetTaskItemWeekly::InitByTaskId(int taskId, ITaskPanel& taskPanel) {
  _taskPanel = &taskPanel;
  const GameTaskStatusWithProgress* status = Tasks().weeklyTaskStatus.Find(taskId);
  UpdateStatus(Tables::TbWeeklyTask.Get(taskId), status, status ? status->CurrentProgress : 0);
}
void UIWidgetTaskItemWeekly::CollectTaskReward() {
  const std::vector<int> ids = Tasks().GetAllCanCollectWeeklyTaskList();
  Tasks().CollectWeeklyTaskRewards(ids);
  ShowGiven(GiveFor(Tables::TbWeeklyTask, ids), &ITaskPanel::LoadWeekly);
}
REGISTER(Widget, UIWidgetTaskItemWeekly);

void UIWidgetTaskItemAchievement::InitByTaskId(int taskId, ITaskPanel& taskPanel) {
  _taskId = taskId;
  _taskPanel = &taskPanel;
  const Config::AchievementTask& row = Tables::TbAchievementTask.Get(taskId);
  UpdateStatus(row, Tasks().achievementTaskStatus.Find(taskId), Progress().GetData(row.ConditionType));
}
void UIWidgetTaskItemAchievement::CollectTaskReward() {
  const GameTaskStatus status = Tasks().achievementTaskStatus.Get(_taskId);
  if (!status.isFinished || status.isCollected) return;
  Tasks().CollectAchievementTask(_taskId);
  ShowGiven(GiveFor(Tables::TbAchievementTask, {_taskId}), &ITaskPanel::LoadAchievement);
}
REGISTER(Widget, UIWidgetTaskItemAchievement);

void UIWidgetActivityTaskItem::InitActivityTask(const std::string& mode, bool isDailyTask, int taskId,
                                                ITaskPanel& taskPanel) {
  const Config::ActivityTask* row = ActivityData::GetActivityTaskConfig(mode, isDailyTask, taskId);
  if (!row)
    return Log::Error("Activity task config not found. mode={}, isDailyTask={}, taskId={}", mode, isDailyTask, taskId);
  _taskPanel = &taskPanel;
  m_mode = mode;
  m_isDailyTask = isDailyTask;
  const GameTaskStatusWithProgress* status = Activities().GetActivityTaskStatus(mode, taskId, isDailyTask);
  UpdateStatus(*row, status, status ? status->CurrentProgress : 0);
}
// Marbles and stamps are also given in the last days of a season, when they can only be spent.
void UIWidgetActivityTaskItem::CollectTaskReward() {
  const std::vector<int> ids = Activities().GetAllCanCollectActivityTaskList(m_mode, m_isDailyTask);
  std::vector<ItemReward> rewards;
  for (int id : ids) {
    const Config::RewardBean& reward = ActivityData::GetActivityTaskConfig(m_mode, m_isDailyTask, id)->Rewards;
    rewards.push_back({reward.ItemId, reward.Count});
  }
  Activities().CollectActivityTaskRewards(m_mode, ids, m_isDailyTask);
  ShowGiven(Bag().GetRewards(rewards), m_isDailyTask ? &ITaskPanel::LoadDaily : &ITaskPanel::LoadSeason);
}
REGISTER(Widget, UIWidgetActivityTaskItem);
