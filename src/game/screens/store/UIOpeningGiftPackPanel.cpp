// The welcome gifts: three packages behind tabs, each of which pays out on three days.
#include "base/Contains.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Shop.h"
#include "game/player/OpeningGiftData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/ProductButton.h"

namespace {
class UIWidgetOpeningGiftType : public Widget {
 public:
  void Initialize(int packageId, std::function<void(int)> onSelected) {
    m_packageId = packageId;
    m_onSelected = std::move(onSelected);
    if (const auto* package = OpeningGiftManager->GetPackageTemplate(packageId))
      m_tmpPriceName->SetText(Localization::GetString(package->PackageName));
    SetSelected(false);
    SetRedDot(false);
  }
  void SetSelected(bool isSelected) {
    m_goSelected->SetActive(isSelected);
    m_tmpPriceName->SetColor(isSelected ? Color::FromRgb(0xFFFFFF) : Label().color);
    m_tmpPriceName->outline = isSelected ? 4 : 0;
  }
  void SetRedDot(bool isShown) { m_itemRedDot->SetActive(isShown); }

 private:
  void OnClickClickBtn() { m_onSelected(m_packageId); }
  int m_packageId = 0;
  std::function<void(int)> m_onSelected;
  Bound<Button> m_btnClick{this, "m_btnClick", &UIWidgetOpeningGiftType::OnClickClickBtn};
  Bound<Node> m_goSelected{this, "m_btnClick/bg/m_goSelected"};
  Bound<Label> m_tmpPriceName{this, "m_btnClick/bg/m_tmpPriceName"};
  Bound<Node> m_itemRedDot{this, "m_btnClick/bg/m_itemRedDot"};
};
REGISTER(Widget, UIWidgetOpeningGiftType);

class UIWidgetOpeningGiftItem : public Widget {
 public:
  void OnCreate() override {
    for (Node* node : {&*m_itemCollectResItem1, &*m_itemCollectResItem2})
      m_resItemWidgets.push_back(CreateWidget<UIWidgetCollectResItem>(node));
  }
  void RefreshData(int packageId, int day) {
    m_packageId = packageId;
    m_day = day;
    m_tmpDay->SetText(FormatText(Localization::GetString("第{0}天"), day));
    const auto* package = OpeningGiftManager->GetPackageTemplate(packageId);
    m_imgBg->SetColor(package ? ParseColor(package->ItemColor).value_or(Color{}) : Color{});
    std::vector<Config::RewardBean> rewards = OpeningGiftManager->GetDayRewards(packageId, day);
    for (size_t i = 0; i < m_resItemWidgets.size(); i++) {
      m_resItemWidgets[i]->SetVisible(i < rewards.size());
      if (i < rewards.size()) m_resItemWidgets[i]->LoadResItem(rewards[i].ItemId, rewards[i].Count);
    }
    bool isClaimed =
        OpeningGiftManager->IsPackagePurchased(packageId) && OpeningGiftManager->IsDayClaimed(packageId, day);
    m_goGet->SetActive(IsClaimable());
    m_goGot->SetActive(isClaimed);
    m_goLocked->SetActive(!isClaimed && !IsClaimable());
  }

 private:
  bool IsClaimable() const { return Contains(OpeningGiftManager->GetClaimableDays(m_packageId), m_day); }
  void OnClickGetBtn() {
    if (!IsClaimable()) return ShowQuickTipText(Localization::GetString("暂不可领取"));
    OpeningGiftManager->ClaimDayRewardAsync(m_packageId, m_day);
  }
  int m_packageId = 0, m_day = 0;
  std::vector<UIWidgetCollectResItem*> m_resItemWidgets;
  Bound<Image> m_imgBg{this, "m_imgBg"};
  Bound<Label> m_tmpDay{this, "m_imgBg/m_tmpDay"};
  Bound<Node> m_itemCollectResItem1{this, "m_imgBg/m_goItem/m_itemCollectResItem1"};
  Bound<Node> m_itemCollectResItem2{this, "m_imgBg/m_goItem/m_itemCollectResItem2"};
  Bound<Node> m_goGet{this, "m_goGet"};
  Bound<Button> m_btnGet{this, "m_goGet/m_btnGet", &UIWidgetOpeningGiftItem::OnClickGetBtn};
  Bound<Node> m_goGot{this, "m_goGot"};
  Bound<Node> m_goLocked{this, "m_goLocked"};
};
REGISTER(Widget, UIWidgetOpeningGiftItem);

class UIOpeningGiftPackPanel : public Window {
 public:
  void OnCreate() override {
    for (Node* node : {&*m_itemPackageType1, &*m_itemPackageType2, &*m_itemPackageType3}) {
      m_packageTypeWidgets.push_back(CreateWidget<UIWidgetOpeningGiftType>(node));
      m_packageTypeWidgets.back()->Initialize(static_cast<int>(m_packageTypeWidgets.size()),
                                              [this](int packageId) { OnPackageTypeSelected(packageId); });
    }
    for (Node* node : {&*m_itemOpeningGiftItem1, &*m_itemOpeningGiftItem2, &*m_itemOpeningGiftItem3})
      m_giftItemWidgets.push_back(CreateWidget<UIWidgetOpeningGiftItem>(node));
    OnOpeningGiftPurchased.Add(this, [this](int) { RefreshUI(); });
    OnOpeningGiftClaimed.Add(this, [this](int, int) { RefreshUI(); });
    OnNewDay.Add<&UIOpeningGiftPackPanel::RefreshUI>(this);
    OnPackageTypeSelected(1);
  }

 private:
  void OnPackageTypeSelected(int packageId) {
    m_currentPackageId = packageId;
    RefreshUI();
  }
  void RefreshUI() {
    m_tmpTimeLeft->SetText(TimeLeft());
    Node* grounds[] = {&*m_goBg1, &*m_goBg2, &*m_goBg3};
    for (int i = 0; i < 3; i++) {
      auto at = static_cast<size_t>(i);
      grounds[i]->SetActive(m_currentPackageId == i + 1);
      m_packageTypeWidgets[at]->SetSelected(m_currentPackageId == i + 1);
      m_packageTypeWidgets[at]->SetRedDot(OpeningGiftManager->HasClaimableRewards(i + 1));
      m_giftItemWidgets[at]->RefreshData(m_currentPackageId, i + 1);
    }
    m_itemPurchase->GetNode().SetActive(!OpeningGiftManager->IsPackagePurchased(m_currentPackageId) &&
                                        OpeningGiftManager->GetRemainingPurchaseTimeSeconds() > 0);
    if (const auto* package = OpeningGiftManager->GetPackageTemplate(m_currentPackageId))
      m_itemPurchase->SetProductId(package->ProductId.value_or(""));
  }
  // The time left to get a package. Those that the player has show none when it is over: they never expire.
  std::string TimeLeft() const {
    const std::string left = OpeningGiftManager->GetRemainingPurchaseTimeString();
    if (OpeningGiftManager->GetRemainingPurchaseTimeSeconds() > 0) return Localization::GetString("剩余") + left;
    return OpeningGiftManager->IsPackagePurchased(m_currentPackageId) ? "" : left;
  }
  void OnClickCloseBtn() { Close(); }

  int m_currentPackageId = -1;
  std::vector<UIWidgetOpeningGiftType*> m_packageTypeWidgets;
  std::vector<UIWidgetOpeningGiftItem*> m_giftItemWidgets;
  Bound<Node> m_goBg1{this, "bgGrp/m_goBg1"};
  Bound<Node> m_goBg2{this, "bgGrp/m_goBg2"};
  Bound<Node> m_goBg3{this, "bgGrp/m_goBg3"};
  Bound<Label> m_tmpTimeLeft{this, "m_tmpTimeLeft"};
  Bound<Node> m_itemOpeningGiftItem1{this, "itemGrp/m_itemOpeningGiftItem1"};
  Bound<Node> m_itemOpeningGiftItem2{this, "itemGrp/m_itemOpeningGiftItem2"};
  Bound<Node> m_itemOpeningGiftItem3{this, "itemGrp/m_itemOpeningGiftItem3"};
  Bound<Node> m_itemPackageType1{this, "m_goType/m_itemPackageType1"};
  Bound<Node> m_itemPackageType2{this, "m_goType/m_itemPackageType2"};
  Bound<Node> m_itemPackageType3{this, "m_goType/m_itemPackageType3"};
  Bound<ProductButton> m_itemPurchase{this, "m_itemPurchase"};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIOpeningGiftPackPanel::OnClickCloseBtn};
};
REGISTER(Window, UIOpeningGiftPackPanel);
}  // namespace
