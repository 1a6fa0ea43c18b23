#pragma once
// Offers a package at the moment the player needs it. Any purchase closes it.
#include "framework/Window.h"

class UISmallGiftPanel : public Window {
 public:
  enum class PackageType { Starter, Chapter, Break, Reform };

  // Does nothing while the gift system is locked.
  static void ShowStarterPackage() { Offer(PackageType::Starter); }
  static void ShowChapterPackage() { Offer(PackageType::Chapter); }
  static void ShowBreakPackage() { Offer(PackageType::Break); }
  static void ShowReformPackage() { Offer(PackageType::Reform); }

  void OnCreate() override;

 private:
  static void Offer(PackageType packageType);
  void OnIapPurchased() { Close(); }
  void OnClickCloseBtn() { Close(); }
  void OnClickFeatureBtn();
  Bound<Node> m_itemGiftContent{this, "m_itemGiftContent"};
  Bound<Button> m_btnClose{this, "close/m_btnClose", &UISmallGiftPanel::OnClickCloseBtn};
  Bound<Button> m_btnFeature{this, "close/m_btnFeature", &UISmallGiftPanel::OnClickFeatureBtn};
};
