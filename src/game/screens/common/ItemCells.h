#pragma once
// Cells that show an item: its picture on the background of its tier. A tap explains it.
#include "framework/Widget.h"
#include "game/config/Item.h"

enum class ResType;

struct ItemData;

// `ground` shows the tier, or that the piece belongs to a suit; `head`, above its details, always shows the tier.
void ShowItem(Image& ground, Image& icon, const Config::ItemBaseInfo& item, Image* head = nullptr);

// Plays the sound for a find of this tier.
void PlayFind(Tire tire);

// Open the card of a piece of equipment with every affix it may have: by id in the bag, or by id in the tables.
void ShowMadeEquipPanel(int itemId);
void ShowMysteryEquipPanel(int refItemId);

// Whether such things are shown with an amount: resources, skins, titles and backgrounds.
bool IsCounted(ItemType type);

// An amount of a resource, a skin, a title or a background.
class UIWidgetResItemTip : public Widget {
 public:
  void LoadResItem(int resItemId, int resNumber);  // item id 0: an empty cell

 private:
  void OnClickTireBgBtn();
  int _resItemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetResItemTip::OnClickTireBgBtn};
  Bound<Node> m_goNotEmpty{this, "m_btnTireBg/m_goNotEmpty"};
  Bound<Image> m_imgResIcon{this, "m_btnTireBg/m_goNotEmpty/m_imgResIcon"};
  Bound<Label> m_tmpResNumber{this, "m_btnTireBg/m_goNotEmpty/m_tmpResNumber"};
};

class UIWidgetCollectResItem : public UIWidgetResItemTip {};

// Equipment of the player's bag.
class UIWidgetCollectEquipItem : public Widget {
 public:
  void InitByData(const ItemData& itemData);

 private:
  void OnClickTireBgBtn();
  int itemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetCollectEquipItem::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_tmpRank{this, "m_goRank/m_tmpRank"};
};

// Equipment that the player may get.
class UIWidgetEquipItemTip : public Widget {
 public:
  void InitByData(int refItemId);

 private:
  void OnClickTireBgBtn();
  int _refItemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetEquipItemTip::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_tmpRank{this, "m_goRank/Image/m_tmpRank"};
};

// Up to four pieces of equipment in one cell; a tap lists all of them.
class UIWidgetPackEquipItemTip : public Widget {
 public:
  void InitByData(std::vector<Config::RewardBean> rewardBeans, int rank);

 private:
  void OnClickClickBtn();
  std::vector<Config::RewardBean> _rewardBeans;
  Bound<Node> m_itemEquipItemTip1{this, "m_itemEquipItemTip1"};
  Bound<Node> m_itemEquipItemTip2{this, "m_itemEquipItemTip2"};
  Bound<Node> m_itemEquipItemTip3{this, "m_itemEquipItemTip3"};
  Bound<Node> m_itemEquipItemTip4{this, "m_itemEquipItemTip4"};
  Bound<Label> m_tmpRank{this, "m_goRank/Image/m_tmpRank"};
  Bound<Button> m_btnClick{this, "m_btnClick", &UIWidgetPackEquipItemTip::OnClickClickBtn};
};

// Shows the picture of a resource and an amount, for windows whose prices are no widgets of their own.
void ShowPrice(Image& icon, Label& number, ResType resType, int price);

// For prices on a dark background, where pure red is unreadable.
constexpr Color PriceColor(bool isEnough) { return isEnough ? Color{} : Color::FromRgb(0xFF8A80); }

// A price: red when the player has too little.
class UIWidgetSimplePriceItem : public Widget {
 public:
  static UIWidgetSimplePriceItem* CreatePriceItem(Widget& owner, Node* node) {
    return owner.CreateWidget<UIWidgetSimplePriceItem>(node);
  }
  void SetPrice(ResType resType, int price);
  void RefreshEnoughStatus();

 private:
  ResType _resType{};
  int _price = 0;
  Bound<Image> m_imgResIcon{this, "m_imgResIcon"};
  Bound<Label> m_textResNumberNeed{this, "m_textResNumberNeed"};
};

// A resource that salvage yields.
class UIWidgetSimpleResRecycleItem : public Widget {
 public:
  static UIWidgetSimpleResRecycleItem* CreateItem(Widget& owner, Node* node) {
    return owner.CreateWidget<UIWidgetSimpleResRecycleItem>(node);
  }
  void SetResData(ResType resType, int price);

 private:
  Bound<Image> m_imgResIcon{this, "m_imgResIcon"};
  Bound<Label> m_textResNumberNeed{this, "m_textResNumberNeed"};
};
