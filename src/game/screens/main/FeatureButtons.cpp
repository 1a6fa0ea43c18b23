#include "game/screens/main/FeatureButtons.h"

#include "framework/Localization.h"
#include "game/common/Res.h"
#include "game/common/SceneControl.h"
#include "game/online/TapSDKManager.h"
#include "game/player/GameData.h"

Task<> UIWidgetFeatureBtn::InitByFeatureName(std::string featureName) {
  _featureName = featureName;
  m_textFeatureName->SetText(Localization::GetString("FeatureName:" + featureName));
  Util::Res::LoadSprite(*m_btnFeature->GetNode().Get<Image>(), "feature_" + featureName);
  CheckRedDot();
  co_await NextFrame();
  SetVisible(GameData::Instance().unlockData.GetFeatureState(featureName) == FeatureState::Available);
}

void UIWidgetFeatureBtn::CheckRedDot() {
  m_itemRedTask->SetActive(GameData::Instance().unlockData.IsNewFeature(_featureName));
}

Task<> UIWidgetFeatureBtn::OnClickFeatureBtn() {
  if (IMainMapControl::Instance && IMainMapControl::Instance->IsChooseLevelShow) co_return;
  co_await NextFrame();
  FeatureAction();
  GameData::Instance().unlockData.SetFeatureOld(_featureName);
  CheckRedDot();
}

Task<> UIWidgetFeatureBtnCustomerService::Init() {
  co_await NextFrame();
  GetNode().SetActive(false);
}
REGISTER(Widget, UIWidgetFeatureBtnCustomerService);

void UIWidgetFeatureBtnRate::FeatureAction() { TapSDKManager::Instance().TaptapRate(); }
REGISTER(Widget, UIWidgetFeatureBtnRate);
