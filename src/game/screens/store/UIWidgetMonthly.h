#pragma once
// A monthly card: its rewards at once and every day, its features, and its price or the days left.
#include "framework/WidgetList.h"
#include "game/screens/common/ProductButton.h"
#include "game/screens/store/UIWidgetDailyGift.h"

class UIWidgetVipFeature : public Widget {
 public:
  void InitByFeatureKey(const std::string& featureKey, const std::string& featureColor);

 private:
  Bound<Image> m_imgBg{this, "m_imgBg"};
  Bound<Label> m_tmpRewardText{this, "m_tmpRewardText"};
};

class UIWidgetMonthly : public Widget {
 public:
  void OnCreate() override;
  void InitByMonthlyCardId(int cardId);
  void RefreshState();

 private:
  int _monthlyCardId = 0;
  UIWidgetResItemTipWithGot *_activeResItem = nullptr, *_dailyResItem1 = nullptr, *_dailyResItem2 = nullptr;
  WidgetList<UIWidgetVipFeature> features{this};
  Bound<Node> m_goNotActive{this, "bg/m_goNotActive"};
  Bound<Label> m_tmpTerm{this, "bg/m_goNotActive/m_tmpTerm"};
  Bound<Node> m_goActive{this, "bg/m_goActive"};
  Bound<Label> m_tmpTitle{this, "bg/m_tmpTitle"};
  Bound<Node> m_goTimeGrp{this, "bg/m_goTimeGrp"};
  Bound<Label> m_tmpLeftDay{this, "bg/m_goTimeGrp/m_tmpLeftDay"};
  Bound<Node> m_itemVipFeature{this, "m_itemVipFeature"};
  Bound<ProductButton> m_btnBuy{this, "m_btnBuy"};
  Bound<Node> m_goComplete{this, "m_goComplete"};
  Bound<Node> m_itemActiveItem{this, "gift/m_goActiveItem/m_itemActiveItem"};
  Bound<Node> m_itemDailyItem1{this, "newlyAdded/m_goDailyItem/m_itemDailyItem1"};
  Bound<Node> m_itemDailyItem2{this, "newlyAdded/m_goDailyItem/m_itemDailyItem2"};
};
