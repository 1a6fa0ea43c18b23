#pragma once
// Offers a package at the moment the player needs it, and tells where the missing resource is found without paying. Any
// purchase closes it.
#include "framework/Window.h"

enum class ResType;

class UISmallGiftPanel : public Window {
 public:
  enum class PackageType { Starter, Chapter, Break, Reform };

  // Does nothing while the gift system is locked.
  static void ShowChapterPackage() { Offer(PackageType::Chapter); }
  static void ShowBreakPackage(ResType lacking) { Offer(PackageType::Break, lacking); }
  static void ShowReformPackage(ResType lacking) { Offer(PackageType::Reform, lacking); }

  void OnCreate() override;

 private:
  static void Offer(PackageType packageType, ResType lacking = {});
  void ShowOrigin(ResType lacking);
  void OnIapPurchased() { Close(); }
  void OnClickCloseBtn() { Close(); }
  void OnClickFeatureBtn();
  Bound<Node> m_itemGiftContent{this, "m_itemGiftContent"};
  Bound<Node> origin{this, "origin"};
  Bound<Image> originIcon{this, "origin/icon"};
  Bound<Label> originText{this, "origin/text"};
  Bound<Button> m_btnClose{this, "close/m_btnClose", &UISmallGiftPanel::OnClickCloseBtn};
  Bound<Button> m_btnFeature{this, "close/m_btnFeature", &UISmallGiftPanel::OnClickFeatureBtn};
};
