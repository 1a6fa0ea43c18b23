#pragma once
// What the windows of tasks share: tabs, one for each kind of task. A tab leads its window and shows a mark while there
// is something to collect.
#include <stdexcept>

#include "base/Task.h"
#include "framework/Widget.h"
#include "game/config/Enums.h"

// A window of tasks as its tabs and rows see it. The loads read a list anew, as after something was taken; nobody needs
// to wait for them. A window answers for the kinds that it has.
class ITaskPanel {
 public:
  virtual ~ITaskPanel() = default;
  virtual void ShowTaskType(TaskType taskType) = 0;
  virtual Task<> LoadDaily() { Refuse(); }
  virtual Task<> LoadWeekly() { Refuse(); }
  virtual Task<> LoadAchievement() { Refuse(); }
  virtual Task<> LoadSeason() { Refuse(); }

 protected:
  [[noreturn]] static void Refuse() { throw std::logic_error("This window has no tasks of that kind"); }
};

class UIWidgetTaskType : public Widget {
 public:
  void InitByTaskType(TaskType taskType, ITaskPanel& uiTaskPanel, std::function<bool()> canCollect);

 private:
  void RefreshCollectStatus();
  void OnToggleTaskTypeChange(bool isOn);
  TaskType _taskType = TaskType::None;
  ITaskPanel* _uiTaskPanel = nullptr;  // its owner
  std::function<bool()> _refreshAction;
  Bound<Toggle> m_toggleTaskType{this, "m_toggleTaskType", &UIWidgetTaskType::OnToggleTaskTypeChange};
  Bound<Node> m_goTip{this, "m_goTip"};
};
