#pragma once
// A task as a row: what is to be done, how far it has come, and its reward. A tap takes the reward; of a day or a week
// it takes all that are ready at once.
#include "game/common/ItemReward.h"
#include "game/config/Item.h"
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
  // What was given for tasks that were marked as taken before: a second tap finds nothing left to give.
  Task<> ShowGiven(std::vector<ItemReward> rewards, Task<> (ITaskPanel::*reload)());
  ITaskPanel* _taskPanel = nullptr;  // its owner

 private:
  void ShowReward(const ItemReward& reward);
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
