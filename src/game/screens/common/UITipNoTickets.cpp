// Too few coins for a draw: lists where to get more, with a link to each place.
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/player/GameUnlockData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/TaskData.h"

namespace {
class UITipNoTickets : public Window {
 public:
  void OnCreate() override {
    HideClosedWays();
    OnRedDotRefresh.Add<&UITipNoTickets::CheckRedDots>(this);
    CheckRedDots();
  }

 private:
  void CheckRedDots() {
    m_goRedVip->SetActive(!MonthlyCards().GetClaimableCards("Vip").empty());
    m_goRedGift->SetActive(!MonthlyCards().GetClaimableCards("Gift").empty());
    m_goRedTask->SetActive(Tasks().CanCollectAny());
  }
  void HideClosedWays() {
    for (auto [way, feature] : {std::pair{"TaskGuide", "taskSystem"},
                                {"VipGuide", "vipSystem"},
                                {"GiftGuide", "giftSystem"},
                                {"ShopGuide", "marketSystem"}})
      if (!Unlocks().IsUseUnlock(feature)) Find(std::string("center/bg/layout/") + way)->SetActive(false);
  }
  Task<> OnClickJumpTaskBtn() { return Jump("UITaskPanel"); }
  Task<> OnClickJumpGiftBtn() { return Jump("UIGiftSystemPanel"); }
  Task<> OnClickJumpVipBtn() { return Jump("UIVipSystemPanel"); }
  Task<> OnClickJumpShopBtn() { return Jump("UIShopSystemPanel"); }
  Task<> Jump(const char* window) {
    co_await NextFrame();
    Windows::Show(window);
    Close();
  }
  // Stages are entered from the island, which lies under the draws.
  Task<> OnClickJumpStageBtn() {
    co_await NextFrame();
    Windows::Close("UIGachaSystemPanel");
    Close();
  }
  Task<> OnClickCloseBtn() {
    co_await NextFrame();
    Close();
  }
  Task<> OnClickMaskBtn() { return OnClickCloseBtn(); }

  Bound<Button> m_btnMask{this, "m_btnMask", &UITipNoTickets::OnClickMaskBtn};
  Bound<Button> m_btnJumpTask{this, "center/bg/layout/TaskGuide/m_btnJumpTask", &UITipNoTickets::OnClickJumpTaskBtn};
  Bound<Node> m_goRedTask{this, "center/bg/layout/TaskGuide/m_goRedTask"};
  Bound<Button> m_btnJumpStage{this, "center/bg/layout/LevelGuide/m_btnJumpStage",
                               &UITipNoTickets::OnClickJumpStageBtn};
  Bound<Button> m_btnJumpVip{this, "center/bg/layout/VipGuide/m_btnJumpVip", &UITipNoTickets::OnClickJumpVipBtn};
  Bound<Node> m_goRedVip{this, "center/bg/layout/VipGuide/m_goRedVip"};
  Bound<Button> m_btnJumpGift{this, "center/bg/layout/GiftGuide/m_btnJumpGift", &UITipNoTickets::OnClickJumpGiftBtn};
  Bound<Node> m_goRedGift{this, "center/bg/layout/GiftGuide/m_goRedGift"};
  Bound<Button> m_btnJumpShop{this, "center/bg/layout/ShopGuide/m_btnJumpShop", &UITipNoTickets::OnClickJumpShopBtn};
  Bound<Button> m_btnClose{this, "center/m_btnClose", &UITipNoTickets::OnClickCloseBtn};
};
REGISTER(Window, UITipNoTickets);
}  // namespace
