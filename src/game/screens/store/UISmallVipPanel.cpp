// One monthly card, offered where it would have helped. Argument: its template.
#include "game/screens/store/UISmallVipPanel.h"

#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/MonthlyCardData.h"
#include "game/screens/store/UIWidgetMonthly.h"

namespace {
class UISmallVipPanel : public Window {
 public:
  void OnCreate() override {
    const int card = Argument(0, NormalCard);
    Node& place = card == NormalCard ? *m_itemNormalMonthly : *m_itemSuperMonthly;
    place.SetActive(true);
    CreateWidget<UIWidgetMonthly>(&place)->InitByMonthlyCardId(card);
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

bool CheckShowVip() {
  const int card = MonthlyCards().IsCardActive(NormalCard) ? SuperCard : NormalCard;
  if (MonthlyCards().IsCardActive(card)) return false;
  Windows::Show("UISmallVipPanel", card);
  return true;
}
