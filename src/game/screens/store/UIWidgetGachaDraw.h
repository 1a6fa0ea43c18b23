#pragma once
// A pool of wishes: its best items, its guarantees, and the draw buttons.
#include "base/DateTime.h"
#include "framework/Widget.h"
#include "game/config/Gacha.h"
#include "game/player/GachaSystemData.h"
#include "game/screens/common/RewardVideoBtn.h"
#include "game/screens/store/Wishing.h"

class UIWidgetGachaDraw;

class UIWidgetDrawBtn : public Widget {
 public:
  virtual void InitData(UIWidgetGachaDraw& pool) { _uiWidgetGachaDraw = &pool; }

 protected:
  GachaPoolData& Pool() const;
  static void StartDraw(const DrawOrder& order);
  UIWidgetGachaDraw* _uiWidgetGachaDraw = nullptr;  // its owner
};

class UIWidgetSingleDraw : public UIWidgetDrawBtn {
 public:
  void InitData(UIWidgetGachaDraw& pool) override;

 private:
  void OnClickDrawBtn() { StartDraw(Pool().SingleDraw()); }
  Bound<Button> m_btnDraw{this, "m_btnDraw", &UIWidgetSingleDraw::OnClickDrawBtn};
  Bound<Label> m_tmpPrice{this, "m_btnDraw/m_tmpPrice"};
};

// Ten at once, or what is left of a pool.
class UIWidgetMultiDraw : public UIWidgetDrawBtn {
 public:
  void InitData(UIWidgetGachaDraw& pool) override;

 private:
  void OnClickDrawBtn() { StartDraw(order); }
  DrawOrder order;  // as the button tells it
  Bound<Button> m_btnDraw{this, "m_btnDraw", &UIWidgetMultiDraw::OnClickDrawBtn};
  Bound<Label> m_tmpDrawText{this, "m_btnDraw/m_tmpDrawText"};
  Bound<Label> m_tmpPrice{this, "m_btnDraw/m_tmpPrice"};
  Bound<Label> m_tmpDiscount{this, "m_btnDraw/m_DiscountBg/m_tmpDiscount"};
};

class UIWidgetSingleFreeDraw : public UIWidgetDrawBtn {
 public:
  void InitData(UIWidgetGachaDraw& pool) override;

 private:
  Task<> CheckTutorial();
  void OnClickDrawBtn() { StartDraw({.poolKey = Pool().poolKey, .payment = DrawOrder::Free}); }
  Bound<Button> m_btnDraw{this, "m_btnDraw", &UIWidgetSingleFreeDraw::OnClickDrawBtn};
};

class UIWidgetSingleDrawVideo : public UIWidgetDrawBtn {
 public:
  void InitData(UIWidgetGachaDraw& pool) override;

 private:
  Bound<RewardVideoBtn> m_btnDraw{this, "m_btnDraw"};
};

// What a pool shows of its items: the layout that ShowPerfab names.
class UIWidgetShowAsset : public Widget {};

class UIWidgetGachaDraw : public Widget {
 public:
  void OnCreate() override;
  void OnUpdate() override { UpdateFreeTip(); }
  void InitGachaDrawPool(const std::string& poolKey);
  void RefreshGachaDraw();  // all of the following
  void UpdateLimit();
  void UpdateDrawBtn();
  void UpdateGuarantee();
  void UpdateExchangeDrawCount();
  void UpdateFreeTip();
  static Task<Window*> ShowDrawResult(std::vector<int> drawResultList);  // items of the bag, by running id
  const Config::GachaPoolBase& GetGachaPoolBase() const { return *_gachaPoolBase; }
  GachaPoolData& PoolData() const { return Gacha().GetGachaPoolData(_gachaPoolBase->PoolKey); }

 private:
  GachaPoolTypeData& TypeData() const { return Gacha().GetGachaPoolTypeData(_gachaPoolBase->PoolType); }
  void ShowBestItems(const Node& showcase);
  void OnClickPoolTipBtn();
  void OnClickChestBtn();

  const Config::GachaPoolBase* _gachaPoolBase = nullptr;
  Ref<UIWidgetShowAsset> _showWidget;
  UIWidgetSingleDraw* _singleDraw = nullptr;
  UIWidgetMultiDraw* _multiDraw = nullptr;
  UIWidgetSingleFreeDraw* _singleDrawFree = nullptr;
  UIWidgetSingleDrawVideo* _singleDrawVideo = nullptr;
  DateTime nextFreeDrawTime;  // in the game's fixed zone
  bool updateFreeTime = false;
  float tempTime = 0;  // since the countdown was written

  Bound<Node> m_imgGuaranteeRule0{this, "m_imgGuaranteeRule0"};
  Bound<Label> m_tmpGuaranteeRule0{this, "m_imgGuaranteeRule0/m_tmpGuaranteeRule0"};
  Bound<Node> m_imgGuaranteeRule1{this, "m_imgGuaranteeRule1"};
  Bound<Label> m_tmpGuaranteeRule1{this, "m_imgGuaranteeRule1/m_tmpGuaranteeRule1"};
  Bound<Node> m_imgGuaranteeRule2{this, "m_imgGuaranteeRule2"};
  Bound<Label> m_tmpGuaranteeRule2{this, "m_imgGuaranteeRule2/m_tmpGuaranteeRule2"};
  Bound<Node> m_itemGachaPoolShow{this, "m_itemGachaPoolShow"};
  Bound<Label> m_tmpPoolName{this, "m_tmpPoolName"};
  Bound<Label> m_tmpPoolDesc{this, "m_tmpPoolDesc"};
  Bound<Label> m_tmpPoolLimitTip{this, "m_tmpPoolLimitTip"};
  Bound<Label> m_tmpPoolLimitTip02{this, "m_tmpPoolLimitTip02"};
  Bound<Node> m_itemSingleDraw{this, "m_goDrawBtnGrp/m_itemSingleDraw"};
  Bound<Node> m_itemSingleDrawFree{this, "m_goDrawBtnGrp/m_itemSingleDrawFree"};
  Bound<Node> m_itemSingleDrawVideo{this, "m_goDrawBtnGrp/m_itemSingleDrawVideo"};
  Bound<Node> m_itemMultiDraw{this, "m_goDrawBtnGrp/m_itemMultiDraw"};
  Bound<Node> m_goFreeTip{this, "m_goDrawBtnGrp/m_goFreeTip"};
  Bound<Label> m_tmpFreeTimeCount{this, "m_goDrawBtnGrp/m_goFreeTip/m_tmpFreeTimeCount"};
  Bound<Node> m_goDrawExchange{this, "m_goDrawExchange"};
  Bound<Button> m_btnChest{this, "m_goDrawExchange/m_btnChest", &UIWidgetGachaDraw::OnClickChestBtn};
  Bound<Node> m_goResLight{this, "m_goDrawExchange/m_btnChest/m_goResLight"};
  Bound<Image> m_imgProgress{this, "m_goDrawExchange/progressBarGrp/Bg/m_imgProgress"};
  Bound<Label> m_tmpProgress{this, "m_goDrawExchange/m_tmpProgress"};
  Bound<Button> m_btnPoolTip{this, "m_btnPoolTip", &UIWidgetGachaDraw::OnClickPoolTipBtn};
};

int GetExchangePrice(const std::string& poolType);  // in draws; 0 when the tables lack the type

// Shows the unspent draws against the price of an exchange.
void ShowDrawCount(const std::string& poolType, Image& bar, Label& count);
