#pragma once
// A window of one activity. Argument, unless its class names the activity: "endless" or "tower". Closes when the season
// ends.
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/ActivityData.h"

class ActivityWindow : public Window {
 public:
  void RegisterEvent() override {
    if (m_mode.empty()) m_mode = RequiredArgument<std::string>(0);
    season = SeasonNow();
    ::OnActivityStateChange.Add<&ActivityWindow::OnActivityStateChange>(this);
    ::OnActivityRedDotStateChange.Add<&ActivityWindow::OnActivityRedDotStateChange>(this);
  }

 protected:
  virtual void UpdateRedDotStates() {}
  std::string m_mode;

 private:
  int SeasonNow() const {
    const ActivityRuntimeInfo* period = Activities().GetCurrentRuntimeInfo(m_mode);
    return period ? period->activityId : 0;
  }
  // The next season may begin in the second in which the old one ends.
  void OnActivityStateChange() {
    Activities().IsActivityOpen(m_mode) && SeasonNow() == season ? UpdateRedDotStates() : Close();
  }
  void OnActivityRedDotStateChange(const std::string& mode) {
    if (mode == "all" || mode == m_mode) UpdateRedDotStates();
  }
  int season = 0;
};
