#include "game/screens/store/UISmallGiftPanel.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/screens/store/Packages.h"

REGISTER(Window, UISmallGiftPanel);

void UISmallGiftPanel::Offer(PackageType packageType, ResType lacking) {
  if (Unlocks().IsUseUnlock("giftSystem")) Windows::Open<UISmallGiftPanel>(packageType, lacking);
}

void UISmallGiftPanel::OnCreate() {
  ::OnIapPurchased.Add<&UISmallGiftPanel::OnIapPurchased>(this);
  const ResType lacking = Argument(1, ResType::None);
  ShowOrigin(lacking);
  switch (Argument(0, PackageType::Chapter)) {
    case PackageType::Starter:
      CreateWidgetUnder<UIWidgetPackageStarter>(m_itemGiftContent);
      break;
    case PackageType::Chapter:
      CreateWidgetUnder<UIWidgetPackageChapterGroup>(m_itemGiftContent);
      break;
    case PackageType::Break:
      CreateWidgetUnder<UIWidgetBreakPackageGroup>(m_itemGiftContent)->lacking = ResData::GetItemId(lacking);
      break;
    case PackageType::Reform:
      CreateWidgetUnder<UIWidgetReformPackageGroup>(m_itemGiftContent);
      break;
  }
}
void UISmallGiftPanel::ShowOrigin(ResType lacking) {
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(ResData::GetItemId(lacking));
  origin->SetActive(item);
  if (!item) return;
  const Config::ItemBaseTypeInfo& type = *item->ItemBaseType_Ref;
  Util::Res::LoadSprite(*originIcon, type.ItemIcon);
  originText->SetText(FormatText(Localization::GetString("UISmallGiftPanel:Origin"),
                                 Localization::GetString(type.ItemShowName),
                                 Localization::GetString(type.ItemShowAccess)));
}
void UISmallGiftPanel::OnClickFeatureBtn() {
  Windows::Show("UIGiftSystemPanel");
  Close();
}
