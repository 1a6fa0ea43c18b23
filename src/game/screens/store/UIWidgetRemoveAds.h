#pragma once
// The offer to remove advertisements, with the two resources that come with it.
#include "framework/Widget.h"
#include "game/screens/common/ProductButton.h"

class UIWidgetRemoveAds : public Widget {
 public:
  std::function<void()> OnIapSuccessCallback;  // once the player has it
  void OnCreate() override;
  void RefreshStatus();

 private:
  Bound<Image> m_imgResIcon{this, "tips/m_imgResIcon"};
  Bound<Label> m_textResCount{this, "tips/m_textResCount"};
  Bound<Image> m_imgResIcon2{this, "tips/m_imgResIcon2"};
  Bound<Label> m_textResCount2{this, "tips/m_textResCount2"};
  Bound<ProductButton> m_btnPurchase{this, "buy/m_btnPurchase"};
  Bound<Node> m_goPurchased{this, "m_goPurchased"};
};
