#include "game/screens/common/UIWidgetSkinShowItem.h"

#include "base/Format.h"
#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/config/Item.h"
#include "game/player/SkinData.h"

void ShowWorn(Image& image, ItemType kind) {
  const int worn = Skins().GetEquipSkinId(kind);
  image.GetNode().SetActive(worn);
  if (worn) Util::Res::LoadSprite(image, SkinData::GetSkinShowPic(worn));
}

void UIWidgetSkinShowItem::InitDataByCurrentSkin() {
  LoadSkinInfo(Skins().GetEquipSkinId(ItemType::Skin));
  CheckRedDot();
}
void UIWidgetSkinShowItem::CheckRedDot() { m_goRedDot->SetActive(Skins().HasAnyNewSkin()); }
void UIWidgetSkinShowItem::InitDataByItemId(int itemId) {
  InitDataByDefault();
  if (itemId) LoadSkinInfo(itemId);
}
void UIWidgetSkinShowItem::InitDataByDefault() {
  m_btnBg->SetEnabled(false);  // a mere picture, not a disabled button
  LoadSkinInfo(SkinData::defaultSkinId);
  m_goRedDot->SetActive(false);
}

void UIWidgetSkinShowItem::LoadSkinInfo(int itemId) {
  Guarded(FormatText("[UIWidgetSkinItem] 加载皮肤信息失败，itemId: {0}, 错误", itemId), [&] {
    const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
    Util::Res::LoadSprite(*m_imgItemIcon, SkinData::GetSkinShowPic(itemId));
    int tire = item.Tire <= Tire::Legendary ? static_cast<int>(item.Tire) : 0;
    for (Node* pip : {m_goTire1.Get(), m_goTire2.Get(), m_goTire3.Get(), m_goTire4.Get()}) pip->SetActive(tire-- > 0);
  });
}
void UIWidgetSkinShowItem::OnClickBgBtn() { Windows::Show("UISkinChoosePanel"); }
REGISTER(Widget, UIWidgetSkinShowItem);
