#pragma once
// The pages of the store's community: review, news, shared pictures. While the online services are switched off the
// store cannot be reached, and says so.
#include "base/Task.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/Singleton.h"
#include "game/online/AnalyticsManager.h"

class TapSDKManager : public Singleton<TapSDKManager> {
 public:
  void TaptapRate() { Open("TapRate"); }
  void ShowMoment() { Open("TapMoment"); }

  // The community has reported something new since the flag was cleared.
  bool GetMomentHasNewNotice() const { return m_hasNewMomentNotice; }
  void ClearMomentNewNoticeFlag() { m_hasNewMomentNotice = false; }

  // Posts the text with a picture of the screen.
  Task<> PublishScreenshotAsync(std::string /*content*/) {
    ShowQuickTip("StorePlatform:PublishFailed");
    co_return;
  }

 private:
  static void Open(const std::string& event) {
    ShowQuickTip("StorePlatform:Offline");
    AnalyticsManager::Instance().LogEvent(event);
  }
  bool m_hasNewMomentNotice = false;
};
