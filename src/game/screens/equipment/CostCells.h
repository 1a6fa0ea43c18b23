#pragma once
// Cells for a cost beside the amount that the player has, and for the yield of salvage. A tap explains the resource.
#include "framework/WidgetList.h"
#include "game/player/EquipData.h"

enum class ResType;

class UIWidgetConsumeItem : public Widget {
 public:
  void OnCreate() override;
  void LoadConsumeRes(ResType resType, int needPrice);
  void UpdateNumber();
  void OnResChange(const ResType& resType);

 private:
  void OnClickBgBtn();
  ResType _resType{};
  int shownPrice = 0;
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetConsumeItem::OnClickBgBtn};
  Bound<Image> m_imgResIcon{this, "m_imgResIcon"};
  Bound<Label> m_textResNumberNeed{this, "m_textResNumberNeed"};
};

// Up to three costs in a row.
class UIWidgetConsumePanel : public Widget {
 public:
  void LoadConsumeItems(const ResAmounts& consumes);

 private:
  WidgetList<UIWidgetConsumeItem> _consumeItems{this};
  Bound<Node> m_itemConsumeLayer{this, "bg/m_itemConsumeLayer"};
};

class UIWidgetRecycleResItem : public Widget {
 public:
  void SetResData(ResType resType, int price);

 private:
  void OnClickTireBgBtn();
  int _refItemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetRecycleResItem::OnClickTireBgBtn};
  Bound<Image> m_imgResIcon{this, "m_btnTireBg/m_goNotEmpty/m_imgResIcon"};
  Bound<Label> m_textResNumber{this, "m_btnTireBg/m_goNotEmpty/m_textResNumber"};
};

// One cell for each resource, in the order of the map.
using RecycleResCells = WidgetList<UIWidgetRecycleResItem>;
void ShowRecycleRes(RecycleResCells& cells, Node* parent, const ResAmounts& amounts);
