#include "game/screens/equipment/CostCells.h"

#include "base/Format.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"

// ---- Costs

void UIWidgetConsumeItem::OnCreate() { GameResChangeEventByType.Add<&UIWidgetConsumeItem::OnResChange>(this); }
void UIWidgetConsumeItem::LoadConsumeRes(ResType resType, int needPrice) {
  _resType = resType;
  shownPrice = needPrice;
  Util::Res::LoadSprite(*m_imgResIcon, ResData::GetResIcon(resType));
  UpdateNumber();
}
void UIWidgetConsumeItem::UpdateNumber() {
  int have = Resources().GetRes(_resType);
  m_textResNumberNeed->SetText(
      FormatText(have < shownPrice ? "<color=red>{0}</color>/{1}" : "{0}/{1}", have, shownPrice));
}
void UIWidgetConsumeItem::OnResChange(const ResType& resType) {
  if (resType == _resType) UpdateNumber();
}
void UIWidgetConsumeItem::OnClickBgBtn() { UIWidgetResDetailTip::Show(ResData::GetItemId(_resType), GetRect()); }
REGISTER(Widget, UIWidgetConsumeItem);

void UIWidgetConsumePanel::LoadConsumeItems(const ResAmounts& consumes) {
  constexpr size_t Most = 3;
  std::vector<std::pair<ResType, int>> costs(consumes.begin(), consumes.end());
  costs.resize(std::min(costs.size(), Most));
  size_t count = costs.size();
  _consumeItems.Adjust(m_itemConsumeLayer, count, Most,
                       [costs = std::move(costs)](UIWidgetConsumeItem& cell, size_t i) {
                         cell.LoadConsumeRes(costs[i].first, costs[i].second);
                       });
}
REGISTER(Widget, UIWidgetConsumePanel);

// ---- Yields

void UIWidgetRecycleResItem::SetResData(ResType resType, int price) {
  _refItemId = ResData::GetItemId(resType);
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgResIcon, Tables::TbItemBaseInfo.Get(_refItemId));
  m_textResNumber->SetText(std::to_string(price));
}
void UIWidgetRecycleResItem::OnClickTireBgBtn() { UIWidgetResDetailTip::Show(_refItemId, GetRect()); }
REGISTER(Widget, UIWidgetRecycleResItem);

void ShowRecycleRes(RecycleResCells& cells, Node* parent, const ResAmounts& amounts) {
  constexpr size_t PerFrame = 5;
  std::vector<std::pair<ResType, int>> shown(amounts.begin(), amounts.end());
  size_t count = shown.size();
  cells.Adjust(parent, count, PerFrame, [shown = std::move(shown)](UIWidgetRecycleResItem& cell, size_t i) {
    cell.SetResData(shown[i].first, shown[i].second);
  });
}
