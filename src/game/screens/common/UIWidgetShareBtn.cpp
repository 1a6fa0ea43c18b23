#include "game/screens/common/UIWidgetShareBtn.h"

#include "game/online/TapSDKManager.h"
#include "game/screens/equipment/UIEquipPackPanel.h"

Task<> UIWidgetShareBtn::OnClickShareBtn() {
  co_await NextFrame();
  const std::string& equipment = UIEquipPackPanel::shareEquipName;
  const std::string content = _shareType == ShareType::GachaResult ? "抽奖结果"
                              : _shareType == ShareType::BattleWin ? "掉落结果分享"
                              : equipment.empty()                  ? "装备分享"
                                                                   : "装备分享-" + equipment;
  TapSDKManager::Instance().PublishScreenshotAsync(content);
}
REGISTER(Widget, UIWidgetShareBtn);
