// Offers the one monthly card that the player still lacks, where it would have helped.
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/MonthlyCardData.h"
#include "game/screens/store/UIWidgetMonthly.h"

namespace {
class UISmallVipPanel : public Window {
 public:
  void OnCreate() override {
    bool isNormal = !MonthlyCards().IsCardActive(NormalCard);
    if (!isNormal && MonthlyCards().IsCardActive(SuperCard)) return Close();
    m_itemNormalMonthly->SetActive(isNormal);
    m_itemSuperMonthly->SetActive(!isNormal);
    CreateWidget<UIWidgetMonthly>(isNormal ? m_itemNormalMonthly : m_itemSuperMonthly)
        ->InitByMonthlyCardId(isNormal ? NormalCard : SuperCard);
    OnIapPurchased.Add<&UISmallVipPanel::OnClickCloseBtn>(this);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  void OnClickFeatureBtn() {
    Windows::Show("UIVipSystemPanel");
    Close();
  }
  Bound<Node> m_itemNormalMonthly{this, "m_goVipContent/m_itemNormalMonthly"};
  Bound<Node> m_itemSuperMonthly{this, "m_goVipContent/m_itemSuperMonthly"};
  Bound<Button> m_btnClose{this, "close/m_btnClose", &UISmallVipPanel::OnClickCloseBtn};
  Bound<Button> m_btnFeature{this, "close/m_btnFeature", &UISmallVipPanel::OnClickFeatureBtn};
};
REGISTER(Window, UISmallVipPanel);
}  // namespace
