#pragma once
// A window of one activity, "endless" or "tower", which it is told when it opens. It goes when the season is over.
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/ActivityData.h"

class ActivityWindow : public Window {
 public:
  void RegisterEvent() override {
    m_mode = Argument<std::string>(0, "endless");
    ::OnActivityStateChange.Add<&ActivityWindow::OnActivityStateChange>(this);
    ::OnActivityRedDotStateChange.Add<&ActivityWindow::OnActivityRedDotStateChange>(this);
  }

 protected:
  virtual void UpdateRedDotStates() {}
  std::string m_mode;

 private:
  void OnActivityStateChange() { Activities().IsActivityOpen(m_mode) ? UpdateRedDotStates() : Close(); }
  void OnActivityRedDotStateChange(const std::string& mode) {
    if (mode == "all" || mode == m_mode) UpdateRedDotStates();
  }
};
