#include "game/screens/common/UIWidgetShareBtn.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/online/TapSDKManager.h"
#include "game/screens/equipment/UIEquipPackPanel.h"

Task<> UIWidgetShareBtn::OnClickShareBtn() {
  co_await NextFrame();
  const std::string& equipment = UIEquipPackPanel::shareEquipName;
  const char* content = _shareType == ShareType::GachaResult ? "抽奖结果"
                        : _shareType == ShareType::BattleWin ? "掉落结果分享"
                        : equipment.empty()                  ? "装备分享"
                                                             : "装备分享-{0}";
  TapSDKManager::Instance().PublishScreenshotAsync(FormatText(Localization::GetString(content), equipment));
}
REGISTER(Widget, UIWidgetShareBtn);
