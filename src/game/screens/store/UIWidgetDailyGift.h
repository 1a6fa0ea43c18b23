#pragma once
// The daily rewards of the player's monthly cards, claimed with one tap.
#include "framework/WidgetList.h"
#include "game/screens/common/ItemCells.h"

// A reward with the icon of its monthly card, and a mark once it was claimed.
class UIWidgetResItemTipWithGot : public UIWidgetResItemTip {
 public:
  void LoadResItem(const Config::RewardBean& reward, const std::string& vipFeatureIcon);
  void SetGot(bool isGot) { m_goGot->SetActive(isGot); }

 private:
  Bound<Node> m_goGot{this, "m_btnTireBg/m_goNotEmpty/m_goGot"};
  Bound<Node> m_goVipType{this, "m_btnTireBg/m_goNotEmpty/m_goVipType"};
  Bound<Image> m_imgVipTypeIcon{this, "m_btnTireBg/m_goNotEmpty/m_goVipType/m_imgVipTypeIcon"};
};

class UIWidgetDailyGift : public Widget {
 public:
  void OnCreate() override;
  void InitBySource(const std::string& source);  // as in MonthlyCardTemplate: "Vip" or "Gift"

 private:
  void InitData();
  void OnClickGetBtn();
  std::string _source;
  WidgetList<UIWidgetResItemTipWithGot> itemList{this};
  Bound<Node> m_itemContent{this, "bg/m_itemContent"};
  Bound<Button> m_btnGet{this, "bg/m_btnGet", &UIWidgetDailyGift::OnClickGetBtn};
  Bound<Node> m_goGot{this, "bg/m_goGot"};
};
