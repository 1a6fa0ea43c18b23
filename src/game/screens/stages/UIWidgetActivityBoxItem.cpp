#include "game/screens/stages/UIWidgetActivityBoxItem.h"

#include <algorithm>

#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Season.h"
#include "game/player/ActivityRedDotManager.h"

REGISTER(Widget, UIWidgetActivityBoxItem);

void UIWidgetActivityBoxItem::InitByMode(const std::string& mode) {
  m_currentMode = mode;
  ActivityRedDotManager::OnRedDotStateChanged.Add<&UIWidgetActivityBoxItem::OnActivityRedDotStateChange>(this);
  ::OnActivityRedDotStateChange.Add<&UIWidgetActivityBoxItem::OnActivityRedDotStateChange>(this);
  ::OnActivityStateChange.Add<&UIWidgetActivityBoxItem::OnActivityStateChange>(this);
  OnActivityStateChange();
}

// Settles the leftovers of the last season first: mixed with new stamps they could not be told apart.
void UIWidgetActivityBoxItem::OnActivityStateChange() {
  Activities().CheckSettleRes(m_currentMode);
  ShowState();
  SetRedDotState();
}

void UIWidgetActivityBoxItem::ShowState() {
  const ActivityState state = Activities().GetCurrentActivityStateFast(m_currentMode);
  const bool isActive = state == ActivityState::Active, isClaimOnly = state == ActivityState::ClaimOnly;
  m_goLight->SetActive(isActive || isClaimOnly);
  m_tmpActivityOpenTip->GetNode().SetActive(isActive);
  m_tmpActivityClaimOnly->GetNode().SetActive(isClaimOnly);
  m_tmpActivityCloseTip->GetNode().SetActive(!isActive && !isClaimOnly);
  if (const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(m_currentMode)) {
    m_tmpActivityOpenDate->SetText(FormatTime(period->StartTime) + " - " + FormatTime(period->ProduceEnd));
    m_tmpActivityClaimOnlyDay->SetText(CalculateTimeUntilEnd(period->EndTime));
  }
  const Config::ActivityInfo* next =
      state == ActivityState::Upcoming ? GetNextUpcomingActivity(m_currentMode) : nullptr;
  m_tmpActivityUpcomingDay->SetText(next ? CalculateTimeUntilStart(next->StartTime) : "");
}

void UIWidgetActivityBoxItem::SetRedDotState() {
  m_itemRed->SetActive(Activities().IsActivityOpen(m_currentMode) &&
                       ActivityRedDotManager::HasAnyRedDot(m_currentMode));
}

void UIWidgetActivityBoxItem::OnActivityRedDotStateChange(const std::string& mode) {
  if (mode == "all" || mode == m_currentMode) SetRedDotState();
}

void UIWidgetActivityBoxItem::OnClickTimePackBtn() {
  if (Activities().IsActivityOpen(GetCurrentMode()))
    ShowActivityInterface(GetCurrentMode());
  else
    ShowQuickTip("活动未开放");
}

void UIWidgetActivityBoxItem::ShowActivityInterface(std::string mode) {
  std::ranges::transform(mode, mode.begin(), [](unsigned char c) { return std::tolower(c); });
  if (mode == "endless") Windows::Show("UIEndlessLuckyWheel");
  if (mode == "tower") Windows::Show("UIActivityExchangePanel", mode);
}
