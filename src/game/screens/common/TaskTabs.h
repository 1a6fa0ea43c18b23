#pragma once
// The tabs of the task windows, one for each kind of task. A tab switches its window and shows a mark while there is
// something to collect.
#include <stdexcept>

#include "base/Task.h"
#include "framework/Widget.h"
#include "game/config/Task.h"

// A window of tasks as its tabs and rows see it. The Load functions refresh a list, as after a reward was taken;
// callers need not await them. A window overrides those of its kinds.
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
