#include "game/screens/store/UIWidgetRemoveAds.h"

#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/config/Item.h"
#include "game/config/Shop.h"
#include "game/player/PurchaseData.h"

void UIWidgetRemoveAds::OnCreate() {
  const Config::OtherPurchase& offer = Tables::TbOtherPurchase.Get("s.remove_ads");
  m_btnPurchase->SetProductId(offer.ProductId);
  OnIapPurchased.Add(this, [this] {
    RefreshStatus();
    if (Purchases().IsRemoveAds() && OnIapSuccessCallback) OnIapSuccessCallback();
  });

  const auto& bonus = offer.RewardResList;
  if (bonus.size() != 2) Log::Error("去广告应该配两个资源奖励");
  Image* icons[] = {&*m_imgResIcon, &*m_imgResIcon2};
  Label* counts[] = {&*m_textResCount, &*m_textResCount2};
  for (size_t i = 0; i < std::min<size_t>(bonus.size(), 2); i++) {
    const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(bonus[i].ItemId);
    if (!item) continue;
    Util::Res::LoadSprite(*icons[i], item->ItemBaseType_Ref->ItemIcon);
    counts[i]->SetText(std::to_string(bonus[i].Count));
  }
  RefreshStatus();
}

void UIWidgetRemoveAds::RefreshStatus() {
  bool isOwned = Purchases().IsRemoveAds();
  m_btnPurchase->GetNode().SetActive(!isOwned);
  m_goPurchased->SetActive(isOwned);
}
REGISTER(Widget, UIWidgetRemoveAds);
