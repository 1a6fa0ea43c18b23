// Rewards for using features of some platforms: the side bar, once a day, and a desktop shortcut, once. The buttons of
// the main screen that lead here hide themselves on platforms without either.
#include "framework/Windows.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/GlobalConfig.h"
#include "game/player/BagData.h"
#include "game/player/BaseData.h"
#include "game/screens/common/ItemCells.h"

namespace {
class PlatformReward : public Window {
 public:
  void OnCreate() override {
    if (auto* cell = CreateWidget<UIWidgetResItemTip>(m_itemResItem))
      cell->LoadResItem(Reward().ItemId, Reward().Count);
  }
  void OnRefresh() override { ShowClaimed(IsClaimed()); }

 protected:
  virtual const Config::RewardBean& Reward() const = 0;
  virtual bool IsClaimed() const = 0;
  virtual void SetClaimed() = 0;
  virtual void Open() {}
  virtual void ShowClaimedTip() {}

 private:
  void ShowClaimed(bool isClaimed) {
    m_btnGet->GetNode().SetActive(!isClaimed);
    m_btnGot->GetNode().SetActive(isClaimed);
  }
  Task<> OnClickOpenBtn() {
    co_await NextFrame();
    Open();
  }
  Task<> OnClickGetBtn() {
    co_await NextFrame();
    if (IsClaimed()) co_return ShowClaimed(true);
    SetClaimed();
    ShowClaimed(true);
    ShowRewardPanel(Bag().GetRewards(std::vector{Reward()}), "");
  }
  Task<> OnClickGotBtn() {
    co_await NextFrame();
    ShowClaimedTip();
  }
  Task<> OnClickCancelBtn() {
    co_await NextFrame();
    Close();
  }

  Bound<Button> m_btnOpen{this, "m_btnOpen", &PlatformReward::OnClickOpenBtn};
  Bound<Button> m_btnGet{this, "m_btnGet", &PlatformReward::OnClickGetBtn};
  Bound<Button> m_btnGot{this, "m_btnGot", &PlatformReward::OnClickGotBtn};
  Bound<Button> m_btnCancel{this, "m_btnCancel", &PlatformReward::OnClickCancelBtn};
  Bound<Node> m_itemResItem{this, "Step3/m_goRewardList/m_itemResItem"};
};

class UITiktokSidebarPanel : public PlatformReward {
  const Config::RewardBean& Reward() const override { return Tables::TbGameConfig.Data().SideBarReward; }
  bool IsClaimed() const override { return PlayerRecord().isGetSidebarReward; }
  void SetClaimed() override { PlayerRecord().SetSideBarReward(true); }
  void Open() override { Close(); }
  void ShowClaimedTip() override { ShowQuickTip("明天再来领取哦"); }
};
REGISTER(Window, UITiktokSidebarPanel);

class UITiktokShortcut : public PlatformReward {
  const Config::RewardBean& Reward() const override { return Tables::TbGameConfig.Data().AddShortcutReward; }
  bool IsClaimed() const override { return PlayerRecord().IsGetShortcutReward; }
  void SetClaimed() override { PlayerRecord().SetShortcutReward(true); }
};
REGISTER(Window, UITiktokShortcut);
}  // namespace
