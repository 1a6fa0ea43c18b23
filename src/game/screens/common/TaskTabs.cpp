#include "game/screens/common/TaskTabs.h"

#include "engine/audio/Audio.h"
#include "game/common/GameEvents.h"

void UIWidgetTaskType::InitByTaskType(TaskType taskType, ITaskPanel& uiTaskPanel, std::function<bool()> canCollect) {
  _taskType = taskType;
  _uiTaskPanel = &uiTaskPanel;
  _refreshAction = std::move(canCollect);
  OnRedDotRefresh.Add<&UIWidgetTaskType::RefreshCollectStatus>(this);
  RefreshCollectStatus();
}
void UIWidgetTaskType::RefreshCollectStatus() {
  if (_refreshAction) m_goTip->SetActive(_refreshAction());
}
void UIWidgetTaskType::OnToggleTaskTypeChange(bool isOn) {
  if (!isOn || !_uiTaskPanel) return;
  _uiTaskPanel->ShowTaskType(_taskType);
  Audio::PlayInterface("sfx_ui_Click");
}
REGISTER(Widget, UIWidgetTaskType);
