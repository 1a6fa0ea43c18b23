#pragma once
// A row for a task: its goal, progress and reward. A tap collects all rewards of the list that are ready, or only this
// one for an achievement.
#include "game/common/ItemReward.h"
#include "game/screens/common/TaskTabs.h"

class UIWidgetEquipItemTip;
class UIWidgetResItemTip;
struct GameTaskStatus;

class UIWidgetTaskItem : public Widget {
 public:
  void OnCreate() override;
  virtual void CollectTaskReward() = 0;

 protected:
  template <class Row>
  void UpdateStatus(const Row& row, const GameTaskStatus* status, int progress);
  // Shows given rewards. Their tasks are marked as collected first, so that a second tap gives nothing.
  Task<> ShowGiven(std::vector<ItemReward> rewards, Task<> (ITaskPanel::*reload)());
  ITaskPanel* _taskPanel = nullptr;  // its owner

 private:
  void ShowReward(const Config::RewardBean& reward);
  void OnClickGetBtn();
  UIWidgetResItemTip* resItemTip = nullptr;
  UIWidgetEquipItemTip* equipItemTip = nullptr;
  Bound<Label> m_tmpTaskName{this, "m_tmpTaskName"};
  Bound<Image> m_imgProgress{this, "ProgressBg/m_imgProgress"};
  Bound<Label> m_tmpProgressCount{this, "m_tmpProgressCount"};
  Bound<Button> m_btnGet{this, "m_btnGet", &UIWidgetTaskItem::OnClickGetBtn};
  Bound<Node> m_itemResTip{this, "m_btnGet/m_itemResTip"};
  Bound<Node> m_itemEquipTip{this, "m_btnGet/m_itemEquipTip"};
  Bound<Node> m_goReady{this, "m_btnGet/m_goReady"};
  Bound<Node> m_goNotReady{this, "m_btnGet/m_goNotReady"};
  Bound<Node> m_goGot{this, "m_btnGet/m_goGot"};
};

class UIWidgetTaskItemDaily : public UIWidgetTaskItem {
 public:
  void InitByTaskId(int taskId, ITaskPanel& taskPanel);
  void CollectTaskReward() override;
};
class UIWidgetTaskItemWeekly : public UIWidgetTaskItem {
 public:
  void InitByTaskId(int taskId, ITaskPanel& taskPanel);
  void CollectTaskReward() override;
};
class UIWidgetTaskItemAchievement : public UIWidgetTaskItem {
 public:
  void InitByTaskId(int taskId, ITaskPanel& taskPanel);
  void CollectTaskReward() override;

 private:
  int _taskId = 0;
};

// Of one activity, for a day or for the season.
class UIWidgetActivityTaskItem : public UIWidgetTaskItem {
 public:
  void InitActivityTask(const std::string& mode, bool isDailyTask, int taskId, ITaskPanel& taskPanel);
  void CollectTaskReward() override;

 private:
  std::string m_mode;
  bool m_isDailyTask = false;
};
