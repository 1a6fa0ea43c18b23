#pragma once
// Packages that are sold for money. Each group works under any window: it finds the packages on offer, sells them, and
// hides when none is left.
#include "framework/Widget.h"
#include "game/config/Shop.h"
#include "game/screens/common/ProductButton.h"
#include "ui/PageScrollRect.h"

// Base of all package cards but the starter's: the name, the colours of their table, the contents, and the price.
class PackageCard : public Widget {
 protected:
  template <class Row>
  void Show(const Row& row, Label& superValue) {
    ShowName(row.PackageName);
    superValue.SetText(row.SuperValue);
    Tint(*m_btnPurchase->GetNode().Get<Image>(), row.BgColor);
    Tint(*m_btnSmallPurchase->GetNode().Get<Image>(), row.ButtonColor);
    Tint(*m_imgDownBg, row.DownBgColor);
    Tint(*m_imgDownFigure, row.DownFigureColor);
    for (const auto& bubble : m_goBubbles->Children()) Tint(*bubble->Get<Image>(), row.BubbleImgColor);
    Sell(row.ProductId, row.RewardResList);
  }
  Bound<Node> m_itemContent{this, "m_itemContent"};

 private:
  void ShowName(const std::string& key);
  static void Tint(Image& image, const std::string& colour);  // an invalid colour keeps the layout's
  void Sell(const std::string& productId, const std::vector<Config::RewardBean>& rewards);
  void OnClickSmallPurchaseBtn() { m_btnPurchase->Buy(); }

  Bound<ProductButton> m_btnPurchase{this, "m_btnPurchase"};
  Bound<Node> m_goBubbles{this, "m_btnPurchase/figureGrp"};
  Bound<Label> m_tmpPackageName{this, "title/m_tmpPackageName"};
  Bound<Image> m_imgDownBg{this, "tips/m_imgDownBg"};
  Bound<Image> m_imgDownFigure{this, "tips/m_imgDownBg/m_imgDownFigure"};
  Bound<Button> m_btnSmallPurchase{this, "tips/m_imgDownBg/m_btnSmallPurchase", &PackageCard::OnClickSmallPurchaseBtn};
};

// ---- For break-throughs and for re-rolls: one package at a time, the first of its table that may be bought

template <class Row>
class LimitedPackage : public PackageCard {
 public:
  void Load(const Row& row);

 private:
  Bound<Label> m_tmpSuperValue{this, "m_btnPurchase/bg/m_tmpSuperValue"};
  Bound<Node> m_goLimit{this, "title/m_goLimit"};
  Bound<Label> m_tmpLimit{this, "title/m_goLimit/m_tmpLimit"};
};
class UIWidgetBreakPackItem : public LimitedPackage<Config::PackageBreakthough> {};
class UIWidgetReformPackItem : public LimitedPackage<Config::PackageReformRes> {};

template <class Item, auto& Table>
class LimitedPackageGroup : public Widget {
 public:
  void OnCreate() override;
  Task<> RefreshData();

 private:
  Ref<Item> card;
  Bound<Node> m_itemContent{this, "m_itemContent"};
};
class UIWidgetBreakPackageGroup : public LimitedPackageGroup<UIWidgetBreakPackItem, Tables::TbPackageBreakthough> {};
class UIWidgetReformPackageGroup : public LimitedPackageGroup<UIWidgetReformPackItem, Tables::TbPackageReformRes> {};

// ---- One for each chapter that is won, side by side as pages

class UIWidgetPackageChapterItem : public PackageCard {
 public:
  void Load(const Config::PackageChapter& row);
  int GetPackageChapterId() const { return _row ? _row->Id : 0; }
  bool IsSold() const;

 private:
  const Config::PackageChapter* _row = nullptr;
  Bound<Label> m_tmpSuperValue{this, "bg/m_tmpSuperValue"};
};

class UIWidgetPackageChapterGroup : public Widget {
 public:
  void OnCreate() override { LoadChapterPacks(); }
  Task<> RefreshData();

 private:
  Task<> LoadChapterPacks();
  std::vector<UIWidgetPackageChapterItem*> _itemList;
  Bound<PageScrollRect> m_goPageScroll{this, "m_goPageScroll"};
  Bound<Node> m_itemContent{this, "m_goPageScroll/Viewport/m_itemContent"};
};

// ---- Once per player

class UIWidgetPackageStarter : public Widget {
 public:
  void OnCreate() override;

 private:
  Task<> HideIfPurchased();
  void OnClickSmallPurchaseBtn() { m_btnPurchase->Buy(); }
  Bound<ProductButton> m_btnPurchase{this, "m_btnPurchase"};
  Bound<Label> m_tmpSuperValue{this, "m_btnPurchase/bg/m_tmpSuperValue"};
  Bound<Node> m_itemContent{this, "m_btnPurchase/m_itemContent"};
  Bound<Button> m_btnSmallPurchase{this, "m_btnPurchase/priceTag/m_btnSmallPurchase",
                                   &UIWidgetPackageStarter::OnClickSmallPurchaseBtn};
};
