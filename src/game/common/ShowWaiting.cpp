#include "game/common/ShowWaiting.h"

#include "framework/Windows.h"
#include "game/common/GameUtil.h"
#include "game/common/ShowDialog.h"

void ShowWaiting() { Windows::Open(Windows::Named("UIWaiting")); }
void CloseWaiting() { Windows::Close("UIWaiting"); }

Task<bool> IsCloudInReach() {
  bool isOnline = false;
  {
    Waiting waiting;
    isOnline = co_await Util::GameUtil::IsOnline();
  }
  if (!isOnline) ShowAlertDialog("", "UIConfirmDialog:ContentNetwork");
  co_return isOnline;
}
