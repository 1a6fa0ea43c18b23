// The gifts of an activity: some for a short video, some for money.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "game/common/ShowRewards.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/ProductButton.h"
#include "game/screens/common/RewardVideoBtn.h"
#include "game/screens/stages/ActivityWindow.h"

namespace {
bool IsUsedUp(const Config::PackageActivity& gift) {
  return Activities().IsGiftLimitReached(gift.Mode, gift.Id, gift.Limit);
}

class UIWidgetActivityGiftItem : public Widget {
 public:
  void InitData(const Config::PackageActivity& row) {
    m_data = &row;
    m_tmpTitle->SetText(Localization::GetString(row.Name));
    ShowContent();
    OfferVideo();
    const std::string product = row.ProductId.value_or("");
    if (!product.empty()) m_btnBuy->SetProductId(product);
    OnIapPurchased.Add<&UIWidgetActivityGiftItem::RefreshView>(this);
    ::OnActivityStateChange.Add<&UIWidgetActivityGiftItem::RefreshView>(this);
    RefreshView();
  }

 private:
  // Items, or the feature enabled for the season.
  void ShowContent() {
    Node* const cells[] = {m_itemResTip1, m_itemResTip2, m_itemResTip3};
    for (size_t i = 0; i < std::size(cells); i++) {
      const bool isUsed = i < m_data->FeatureRewards.size();
      auto* cell = CreateWidget<UIWidgetResItemTip>(cells[i], isUsed);
      if (isUsed) cell->LoadResItem(m_data->FeatureRewards[i].ItemId, m_data->FeatureRewards[i].Count);
    }
    m_goFunc->SetActive(IsFeature());
    m_goRes->SetActive(!IsFeature());
    if (IsFeature()) m_tmpFuncName->SetText(Localization::GetString(m_data->VipFeature_Ref.front()->Desc));
  }
  bool IsFeature() const { return !m_data->VipFeature_Ref.empty() && m_data->FeatureRewards.empty(); }

  void OfferVideo() {
    const std::string key = m_data->RewardVideoKey.value_or("");
    const bool isOffered = !key.empty() && m_data->ProductId.value_or("").empty();
    m_itemRewardVideo->GetNode().SetActive(isOffered);
    if (!isOffered) return;
    m_itemRewardVideo->InitByRewardKey(key);
    // The bag owns the reward: it is given also when the window was closed during the video.
    m_itemRewardVideo->OnSuccess.Add(&Bag(), [gift = m_data, self = Ref(this)] {
      Activities().AddGiftCount(gift->Mode, gift->Id, 1);
      ShowRewardPanel(Bag().GetRewards(AsRewards(gift->FeatureRewards)), "");
      if (self) self->RefreshView();
    });
  }

  void RefreshView() {
    // Nothing is sold once the season's drops have ended.
    const bool isDropping = Activities().IsActivityEnable(m_data->Mode);
    m_btnBuy->GetNode().SetActive(isDropping && !m_data->ProductId.value_or("").empty());
    m_goActivityEnd->SetActive(IsFeature() && !isDropping);
    if (const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(m_data->Mode))
      m_tmpLeftTime->SetText(ActivityData::CalculateTimeUntilEnd(period->ProduceEnd, "本期"));
    m_goLimit->SetActive(m_data->Limit > 0);
    m_tmpLimitCount->SetText(FormatText("{0}/{1}", Activities().GetGiftCount(m_data->Mode, m_data->Id), m_data->Limit));
    m_goLimitMask->SetActive(IsUsedUp(*m_data));
  }

  const Config::PackageActivity* m_data = nullptr;
  Bound<Label> m_tmpTitle{this, "m_tmpTitle"};
  Bound<Node> m_goLimit{this, "m_goLimit"};
  Bound<Label> m_tmpLimitCount{this, "m_goLimit/m_tmpLimitCount"};
  Bound<RewardVideoBtn> m_itemRewardVideo{this, "m_itemRewardVideo"};
  Bound<ProductButton> m_btnBuy{this, "m_btnBuy"};
  Bound<Node> m_goRes{this, "m_goRes"};
  Bound<Node> m_itemResTip1{this, "m_goRes/bg/m_itemResTip1"};
  Bound<Node> m_itemResTip2{this, "m_goRes/bg/m_itemResTip2"};
  Bound<Node> m_itemResTip3{this, "m_goRes/bg/m_itemResTip3"};
  Bound<Node> m_goFunc{this, "m_goFunc"};
  Bound<Label> m_tmpFuncName{this, "m_goFunc/bg/m_tmpFuncName"};
  Bound<Label> m_tmpLeftTime{this, "m_goFunc/bg/m_tmpLeftTime"};
  Bound<Node> m_goLimitMask{this, "m_goLimitMask"};
  Bound<Node> m_goActivityEnd{this, "m_goActivityEnd"};
};
REGISTER(Widget, UIWidgetActivityGiftItem);

class UIActivityGiftPanel : public ActivityWindow {
 public:
  void OnCreate() override {
    m_tmpTitle->SetText(
        Localization::GetString(m_mode == "endless" ? "PackageActivityTitle01" : "PackageActivityTitle02"));
    if (const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(m_mode))
      m_tmpLeftTime->SetText(ActivityData::CalculateTimeUntilEnd(period->EndTime, "活动礼包"));
    std::vector<const Config::PackageActivity*> rows;
    for (bool isUsedUp : {false, true})  // used-up gifts come last
      for (const Config::PackageActivity& row : Tables::TbPackageActivity.DataList())
        if (row.Mode == m_mode && IsUsedUp(row) == isUsedUp) rows.push_back(&row);
    m_itemList.Adjust(m_itemContent, rows.size(), NewItemsPerFrame,
                      [rows](UIWidgetActivityGiftItem& item, size_t i) { item.InitData(*rows[i]); });
  }

 private:
  static constexpr size_t NewItemsPerFrame = 3;

  void OnClickCloseBtn() { Close(); }
  WidgetList<UIWidgetActivityGiftItem> m_itemList{this};
  Bound<Node> m_itemContent{this, "giftPackGrp/Scroll View/Viewport/m_itemContent"};
  Bound<Label> m_tmpLeftTime{this, "giftPackGrp/tips/m_tmpLeftTime"};
  Bound<Label> m_tmpTitle{this, "title/m_tmpTitle"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIActivityGiftPanel::OnClickCloseBtn};
};
REGISTER(Window, UIActivityGiftPanel);
}  // namespace
