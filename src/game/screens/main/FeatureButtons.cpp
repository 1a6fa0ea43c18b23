#include "game/screens/main/FeatureButtons.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/IMainMapControl.h"
#include "game/common/Res.h"
#include "game/config/ResType.h"
#include "game/online/TapSDKManager.h"
#include "game/player/BaseData.h"
#include "game/player/BattlePassData.h"
#include "game/player/EnergyData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/OpeningGiftData.h"
#include "game/player/ResData.h"
#include "game/player/TaskData.h"

void UIWidgetFeatureBtn::RegisterEvent() { OnRedDotRefresh.Add<&UIWidgetFeatureBtn::CheckRedDot>(this); }

Task<> UIWidgetFeatureBtn::InitByFeatureName(std::string featureName) {
  _featureName = featureName;
  m_textFeatureName->SetText(Localization::GetString("FeatureName:" + featureName));
  Util::Res::LoadSprite(*m_btnFeature->GetNode().Get<Image>(), "feature_" + featureName);
  CheckRedDot();
  co_await NextFrame();
  SetVisible(Unlocks().GetFeatureState(featureName) == FeatureState::Available);
}

bool UIWidgetFeatureBtn::IsNew() const { return Unlocks().IsNewFeature(_featureName); }

Task<> UIWidgetFeatureBtn::OnClickFeatureBtn() {
  if (IMainMapControl::Instance && IMainMapControl::Instance->IsChooseLevelShow) co_return;
  co_await NextFrame();
  FeatureAction();
  Unlocks().SetFeatureOld(_featureName);
  CheckRedDot();
}

// ---- Tasks, secret realm, activities

REGISTER(Widget, UIWidgetFeatureBtnTask);
void UIWidgetFeatureBtnTask::RegisterEvent() {
  UIWidgetFeatureBtn::RegisterEvent();
  OnTaskRefresh.Add<&UIWidgetFeatureBtnTask::CheckRedDot>(this);
}
void UIWidgetFeatureBtnTask::FeatureAction() { Windows::Show("UITaskPanel"); }
void UIWidgetFeatureBtnTask::CheckRedDot() { ShowRedDot(IsNew() || Tasks().CanCollectAny()); }

REGISTER(Widget, UIWidgetFeatureBtnSecret);
void UIWidgetFeatureBtnSecret::FeatureAction() { Windows::Show("UISecretLevelChoose"); }
void UIWidgetFeatureBtnSecret::CheckRedDot() { ShowRedDot(IsNew() || EnergyData::GetCurrentEnergy() >= MuchEnergy); }

REGISTER(Widget, UIWidgetFeatureBtnActivity);
void UIWidgetFeatureBtnActivity::FeatureAction() { Windows::Show("UIActivityPanel"); }
void UIWidgetFeatureBtnActivity::CheckRedDot() {
  using enum ResType;
  constexpr ResType Tickets[] = {ActivityTicket_InfiniteBullet, ActivityTicket_CastleDefense, ActivityTicket_NoEscape,
                                 ActivityTicket_JumpJoy};
  auto isOwned = [](ResType ticket) { return Resources().GetRes(ticket) > 0; };
  ShowRedDot(IsNew() || std::ranges::any_of(Tickets, isOwned));
}

// ---- Season pass, cards, gifts

REGISTER(Widget, UIWidgetFeatureBtnBattlePass);
void UIWidgetFeatureBtnBattlePass::FeatureAction() { Windows::Show("UIBattlePassPanel"); }
void UIWidgetFeatureBtnBattlePass::CheckRedDot() { ShowRedDot(IsNew() || BattlePass().CanClaim()); }

REGISTER(Widget, UIWidgetFeatureBtnVip);
void UIWidgetFeatureBtnVip::FeatureAction() { Windows::Show("UIVipSystemPanel"); }
void UIWidgetFeatureBtnVip::CheckRedDot() {
  SetVisible(Unlocks().IsUseUnlock(_featureName));  // a card that was just bought opens it
  ShowRedDot(IsNew() || !MonthlyCards().GetClaimableCards("Vip").empty());
}

REGISTER(Widget, UIWidgetFeatureBtnGift);
void UIWidgetFeatureBtnGift::FeatureAction() { Windows::Show("UIGiftSystemPanel"); }
void UIWidgetFeatureBtnGift::CheckRedDot() { ShowRedDot(IsNew() || !MonthlyCards().GetClaimableCards("Gift").empty()); }

// ---- Opening gift

REGISTER(Widget, UIWidgetFeatureBtnOpeningGift);
Task<> UIWidgetFeatureBtnOpeningGift::Init() {
  co_await NextFrame();
  CheckRedDot();
}
void UIWidgetFeatureBtnOpeningGift::FeatureAction() { Windows::Show("UIOpeningGiftPackPanel"); }
void UIWidgetFeatureBtnOpeningGift::CheckRedDot() {
  SetVisible(OpeningGiftManager->HasClaimableRewards() || OpeningGiftManager->GetRemainingPurchaseTimeSeconds() > 0);
  ShowRedDot(OpeningGiftManager->HasClaimableRewards());
  UpdateTimeText();
}
void UIWidgetFeatureBtnOpeningGift::UpdateTimeText() {
  if (!m_tmpTime) return;
  if (OpeningGiftManager->GetRemainingPurchaseTimeSeconds() > 0)
    m_tmpTime->SetText(
        FormatText(Localization::GetString("(剩余{0})"), OpeningGiftManager->GetRemainingPurchaseTimeString()));
  else
    m_tmpTime->SetText(OpeningGiftManager->HasClaimableRewards() ? Localization::GetString("可领取奖励") : "");
}

// ---- The store's pages

REGISTER(Widget, UIWidgetFeatureBtnTapMoment);
Task<> UIWidgetFeatureBtnTapMoment::Init() {
  co_await NextFrame();
  CheckRedDot();
}
void UIWidgetFeatureBtnTapMoment::FeatureAction() {
  TapSDKManager::Instance().ShowMoment();
  TapSDKManager::Instance().ClearMomentNewNoticeFlag();
}
void UIWidgetFeatureBtnTapMoment::CheckRedDot() { ShowRedDot(TapSDKManager::Instance().GetMomentHasNewNotice()); }

REGISTER(Widget, UIWidgetFeatureBtnRate);
void UIWidgetFeatureBtnRate::FeatureAction() { TapSDKManager::Instance().TaptapRate(); }

// ---- Services this platform lacks

REGISTER(Widget, UIWidgetFeatureBtnCustomerService);
REGISTER(Widget, UIWidgetFeatureBtnGameStation);
Task<> UIWidgetFeatureBtnCustomerService::Init() {
  co_await NextFrame();
  GetNode().SetActive(false);
}

REGISTER(Widget, UIWidgetFeatureBtnTTSideBar);
void UIWidgetFeatureBtnTTSideBar::FeatureAction() { Windows::Show("UITiktokSidebarPanel"); }
void UIWidgetFeatureBtnTTSideBar::CheckRedDot() { ShowRedDot(!PlayerRecord().isGetSidebarReward); }

REGISTER(Widget, UIWidgetFeatureBtnShortcut);
void UIWidgetFeatureBtnShortcut::FeatureAction() { Windows::Show("UITiktokShortcut"); }
void UIWidgetFeatureBtnShortcut::CheckRedDot() { ShowRedDot(!PlayerRecord().IsGetShortcutReward); }
