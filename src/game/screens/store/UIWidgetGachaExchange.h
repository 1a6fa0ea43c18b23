#pragma once
// Sells equipment for silver foil, each piece a few times at most.
#include "framework/WidgetList.h"
#include "game/config/Gacha.h"
#include "game/screens/store/UIWidgetGachaDraw.h"

enum class ResType;

class UIWidgetExchangeItem : public Widget {
 public:
  void OnCreate() override;
  void InitData(const std::string& exchangePool, int itemId);
  void RefreshData();  // whether the player has exchanged it before

 private:
  void OnClickTireBgBtn();
  std::string _exchangePool;
  int _itemId = 0;  // in the tables
  Bound<Button> m_btnTireBg{this, "m_goFront/m_btnTireBg", &UIWidgetExchangeItem::OnClickTireBgBtn};
  Bound<Node> m_goLight{this, "m_goFront/m_btnTireBg/m_goLight"};
  Bound<Node> m_goSuperLight{this, "m_goFront/m_btnTireBg/m_goSuperLight"};
  Bound<Image> m_imgItemIcon{this, "m_goFront/m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goGotItem{this, "m_goFront/m_goGotItem"};
};

class UIWidgetGachaExchange : public Widget {
 public:
  void OnCreate() override;
  void InitExchangePool(const std::string& poolKey);

 private:
  void CheckResEnough(const ResType& resType);
  void OnClickResTipBtn();
  const Config::GachaExchangeBase* _gachaExchangeBase = nullptr;
  Ref<UIWidgetShowAsset> _showWidget;
  WidgetList<UIWidgetExchangeItem> LootItems{this};
  Bound<Box> m_imgDrawBg{this, "m_imgDrawBg"};
  Bound<Node> m_itemExchangeRoot{this, "m_itemExchangeRoot"};
  Bound<Node> m_itemGachaPoolShow{this, "m_itemGachaPoolShow"};
  Bound<Label> m_tmpTitle{this, "m_tmpTitle"};
  Bound<Button> m_btnResTip{this, "progressBar/m_btnResTip", &UIWidgetGachaExchange::OnClickResTipBtn};
  Bound<Image> m_imgProgress{this, "progressBar/progressBarGrp/m_imgProgress"};
  Bound<Label> m_tmpProgress{this, "progressBar/m_tmpProgress"};
};
