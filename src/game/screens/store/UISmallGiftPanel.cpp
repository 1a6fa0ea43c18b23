#include "game/screens/store/UISmallGiftPanel.h"

#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/GameUnlockData.h"
#include "game/screens/store/Packages.h"

REGISTER(Window, UISmallGiftPanel);

void UISmallGiftPanel::Offer(PackageType packageType) {
  if (Unlocks().IsUseUnlock("giftSystem")) Windows::Open<UISmallGiftPanel>(packageType);
}

void UISmallGiftPanel::OnCreate() {
  ::OnIapPurchased.Add<&UISmallGiftPanel::OnIapPurchased>(this);
  switch (Argument(0, PackageType::Chapter)) {
    case PackageType::Starter:
      CreateWidgetUnder<UIWidgetPackageStarter>(m_itemGiftContent);
      break;
    case PackageType::Chapter:
      CreateWidgetUnder<UIWidgetPackageChapterGroup>(m_itemGiftContent);
      break;
    case PackageType::Break:
      CreateWidgetUnder<UIWidgetBreakPackageGroup>(m_itemGiftContent);
      break;
    case PackageType::Reform:
      CreateWidgetUnder<UIWidgetReformPackageGroup>(m_itemGiftContent);
      break;
  }
}
void UISmallGiftPanel::OnClickFeatureBtn() {
  Windows::Show("UIGiftSystemPanel");
  Close();
}
