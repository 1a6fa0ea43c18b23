#pragma once
// The button of the season's activity of a mode ("endless", "tower"), on the window of that mode: shows whether it
// runs, until when, and an attention mark.
#include "framework/Widget.h"
#include "game/player/ActivityData.h"

class UIWidgetActivityBoxItem : public Widget {
 public:
  void InitByMode(const std::string& mode);  // once
  static void ShowActivityInterface(std::string mode);
  std::string GetCurrentMode() const { return m_currentMode.empty() ? "endless" : m_currentMode; }

  // The texts and periods of ActivityData; what ends is the exchange.
  static std::string CalculateTimeUntilStart(int64_t startTime) {
    return ActivityData::CalculateTimeUntilStart(startTime);
  }
  static std::string CalculateTimeUntilEnd(int64_t endTime) {
    return ActivityData::CalculateTimeUntilEnd(endTime, "兑换");
  }
  static int CalculateDaysUntilStart(int64_t startTime) { return ActivityData::CalculateDaysUntilStart(startTime); }
  static int CalculateDaysUntilEnd(int64_t endTime) { return ActivityData::CalculateDaysUntilEnd(endTime); }
  static std::string FormatTime(int64_t timestamp) { return ActivityData::FormatTime(timestamp); }
  static const Config::ActivityInfo* GetNextUpcomingActivity(const std::string& mode) {
    return Activities().GetNextUpcomingActivity(mode);
  }

 private:
  void OnActivityStateChange();
  void ShowState();
  void SetRedDotState();
  void OnActivityRedDotStateChange(const std::string& mode);
  void OnClickTimePackBtn();

  std::string m_currentMode;
  Bound<Button> m_btnTimePack{this, "m_btnTimePack", &UIWidgetActivityBoxItem::OnClickTimePackBtn};
  Bound<Node> m_goLight{this, "m_btnTimePack/m_goLight"};
  Bound<Image> m_imgBoxIcon{this, "m_btnTimePack/m_imgBoxIcon"};
  Bound<Node> m_itemRed{this, "m_btnTimePack/m_itemRed"};
  Bound<Label> m_tmpActivityBoxName{this, "m_btnTimePack/m_tmpActivityBoxName"};
  Bound<Label> m_tmpActivityOpenTip{this, "m_tmpActivityOpenTip"};
  Bound<Label> m_tmpActivityOpenDate{this, "m_tmpActivityOpenTip/m_tmpActivityOpenDate"};
  Bound<Label> m_tmpActivityClaimOnly{this, "m_tmpActivityClaimOnly"};
  Bound<Label> m_tmpActivityClaimOnlyDay{this, "m_tmpActivityClaimOnly/m_tmpActivityClaimOnlyDay"};
  Bound<Label> m_tmpActivityCloseTip{this, "m_tmpActivityCloseTip"};
  Bound<Label> m_tmpActivityUpcomingDay{this, "m_tmpActivityCloseTip/m_tmpActivityUpcomingDay"};
};
