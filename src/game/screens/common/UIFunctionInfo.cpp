// Presents a feature that has just been unlocked. Arguments: its key, and a callback for when it is closed.
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/config/GlobalConfig.h"
#include "game/player/GameUnlockData.h"

namespace {
class UIFunctionInfo : public Window {
 public:
  void OnRefresh() override {
    _featureName = Argument<std::string>(0, "");
    OnClosedCallback = Argument<std::function<void()>>(1, {});
    if (_featureName.empty()) return Refuse("UIFunctionInfo requires a feature name (string) in UserDatas.");
    const auto* config = GameUnlockData::GetUnlockConfig(_featureName, FeatureLockPhaseType::Usability);
    if (!config) return Refuse("UIFunctionInfo: Could not find UnlockConfig for feature '" + _featureName + "'.");
    m_tmpFunctionType->SetText(Localization::GetString(config->FeatureTypeKey));
    m_tmpFunctionName->SetText(Localization::GetString(config->FeatureNameKey));
    m_tmpFunctionDesc->SetText(Localization::GetString(config->FeatureDescKey));
    Util::Res::LoadSprite(*m_imgFunctionIcon, config->FeatureIcon);
  }

 private:
  void Refuse(const std::string& why) {
    Log::Error("{}", why);
    Close();
  }
  void OnClickCloseBtn() {
    Unlocks().SetFeatureOld(_featureName);
    Close();
    if (auto next = std::exchange(OnClosedCallback, {})) next();
  }

  std::string _featureName;
  std::function<void()> OnClosedCallback;
  Bound<Label> m_tmpFunctionType{this, "root/tips/bgroot/TitleGroup/m_imgFunctionType/m_tmpFunctionType"};
  Bound<Image> m_imgFunctionIcon{this, "root/tips/bgroot/BGGroup/bg/m_imgFunctionIcon"};
  Bound<Label> m_tmpFunctionName{this, "root/tips/bgroot/BGGroup/m_tmpFunctionName"};
  Bound<Label> m_tmpFunctionDesc{this, "root/tips/bgroot/BGGroup/m_tmpFunctionDesc"};
  Bound<Button> m_btnClose{this, "root/btnClose/m_btnGoBattle", &UIFunctionInfo::OnClickCloseBtn};
};
REGISTER(Window, UIFunctionInfo);
}  // namespace
