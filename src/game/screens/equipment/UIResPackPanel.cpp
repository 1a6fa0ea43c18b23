// The resources that the player has, and where to get more of each. Amounts are not updated while open.
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"

namespace {
class UIWidgetResPackItem;

class UIResPackPanel : public Window {
 public:
  void OnCreate() override;
  void ChooseResItem(int resItemId);  // 0: none
  int SelectResId = 0;

 private:
  static constexpr size_t minResCount = 12;  // cells, so that a new player's bag does not look empty
  void OnClickResPackBtn() { Close(); }
  WidgetList<UIWidgetResPackItem> resPackItems{this};
  Bound<Node> m_itemResContent{
      this, "root/EquipItemLayer/ResItemPackPanel/ItemList/ItemScrollView/Viewport/m_itemResContent"};
  Bound<Image> m_imgResIcon{this, "root/EquipItemLayer/ResItemPackPanel/Details/bg/iconLayer/m_imgResIcon"};
  Bound<Label> m_textResName{this, "root/EquipItemLayer/ResItemPackPanel/Details/bg/iconLayer/m_textResName"};
  Bound<Label> m_textDesc{this, "root/EquipItemLayer/ResItemPackPanel/Details/bg/detailLayer/m_textDesc"};
  Bound<Label> m_textAccess{this,
                            "root/EquipItemLayer/ResItemPackPanel/Details/bg/detailLayer/accessLayer/m_textAccess"};
  Bound<Button> m_btnResPack{this, "root/EquipItemLayer/m_goResPack/m_btnResPack", &UIResPackPanel::OnClickResPackBtn};
};
REGISTER(Window, UIResPackPanel);

class UIWidgetResPackItem : public Widget {
 public:
  void LoadResItem(int resItemId) {
    _resItemId = resItemId;
    m_goNotEmpty->SetActive(resItemId);
    if (resItemId) {
      ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgResIcon, Tables::TbItemBaseInfo.Get(resItemId));
      m_textResNumber->SetText(std::to_string(Resources().GetRes(resItemId)));
    }
    RefreshSelectStatus();
  }
  void RefreshSelectStatus() { m_goSelected->SetActive(_resItemId && _resItemId == Panel().SelectResId); }

 private:
  UIResPackPanel& Panel() const { return *FindOwner<UIResPackPanel>(); }
  void OnClickTireBgBtn() {
    if (_resItemId) Panel().ChooseResItem(_resItemId);
  }
  int _resItemId = 0;
  Bound<Node> m_goSelected{this, "m_goSelected"};
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetResPackItem::OnClickTireBgBtn};
  Bound<Node> m_goNotEmpty{this, "m_btnTireBg/m_goNotEmpty"};
  Bound<Image> m_imgResIcon{this, "m_btnTireBg/m_goNotEmpty/m_imgResIcon"};
  Bound<Label> m_textResNumber{this, "m_btnTireBg/m_goNotEmpty/m_textResNumber"};
};
REGISTER(Widget, UIWidgetResPackItem);

void UIResPackPanel::OnCreate() {
  std::vector<int> held;
  for (const ItemData* res : Resources().GetResInBag()) held.push_back(res->itemId);
  ChooseResItem(held.empty() ? 0 : held.front());
  held.resize(std::max(held.size(), minResCount));
  size_t count = held.size();
  resPackItems.Adjust(m_itemResContent, count, minResCount,
                      [held = std::move(held)](UIWidgetResPackItem& cell, size_t i) { cell.LoadResItem(held[i]); });
}

void UIResPackPanel::ChooseResItem(int resItemId) {
  static const Config::ItemBaseTypeInfo nothing;
  SelectResId = resItemId;
  for (size_t i = 0; i < resPackItems.Count(); i++) resPackItems[i]->RefreshSelectStatus();
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(resItemId);
  const Config::ItemBaseTypeInfo& type = item ? *item->ItemBaseType_Ref : nothing;
  Util::Res::LoadSprite(*m_imgResIcon, type.ItemIcon);
  m_textResName->SetText(Localization::GetString(type.ItemShowName));
  m_textDesc->SetText(Localization::GetString(type.ItemShowDesc));
  m_textAccess->SetText(Localization::GetString(type.ItemShowAccess));
}
}  // namespace
