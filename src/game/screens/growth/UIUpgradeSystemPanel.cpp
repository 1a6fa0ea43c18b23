// Permanent upgrades in two tabs: the hero's talents, and all towers. The hero on the island gets the new talents when
// the window closes.
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/screens/growth/UIWidgetTalent.h"
#include "game/screens/growth/UIWidgetTowerUpgradeSystem.h"

namespace {
constexpr const char* TowerFeature = "towerUpgradeSystem";

class UIUpgradeSystemPanel : public Window {
 public:
  void OnCreate() override {
    bool hasTowers = Unlocks().GetFeatureState(TowerFeature) == FeatureState::Available;
    m_goTabTowerLock->SetActive(!hasTowers);
    m_goTabTowerTip->SetActive(hasTowers &&
                               (Unlocks().IsNewFeature(TowerFeature) || TowerUpgrades().HasAnyUpgradable()));
    if (hasTowers) towers = CreateWidget<UIWidgetTowerUpgradeSystem>(m_itemTower);
    CreateWidget<UIWidgetTalent>(m_itemTalent);
    m_goTabTalentTip->SetActive(false);
    ShowTab(true);
    ::OnTalentChange.Add<&UIUpgradeSystemPanel::OnTalentChange>(this);
  }
  void OnDestroy() override {
    if (isTalentChanged) OnTalentRefresh.Send();
  }

 private:
  void ShowTab(bool isTalent) {
    m_itemTalent->SetActive(isTalent);
    m_itemTower->SetActive(!isTalent);
    title->SetText(Localization::GetString(isTalent ? "FeatureName:talentSystem" : "UIUpgradeSystemPanel:Towers"));
  }
  void OnClickTabTalentBtn() { ShowTab(true); }
  void OnClickTabTowerBtn() {
    GameUnlockData& unlocks = Unlocks();
    if (m_goTabTowerLock->IsActive()) return ShowQuickTipText(unlocks.GetLockString(TowerFeature));
    ShowTab(false);
    towers->Refresh();
    unlocks.SetFeatureOld(TowerFeature);
    m_goTabTowerTip->SetActive(false);
  }
  void OnClickCloseBtn() {
    Tutorial().FinishSmallStep("talent", "clickClose");
    Close();
  }
  void OnTalentChange() {
    isTalentChanged = true;
    CheckTutorial();
  }
  Task<> CheckTutorial() {
    co_await NextFrame();
    Tutorial().CheckShow("talent", "clickClose", &m_btnClose->GetNode());
  }

  bool isTalentChanged = false;
  UIWidgetTowerUpgradeSystem* towers = nullptr;  // null while towers cannot be upgraded
  Bound<Node> m_itemTalent{this, "m_itemTalent"};
  Bound<Label> title{this, "title/area/title"};
  Bound<Node> m_itemTower{this, "m_itemTower"};
  Bound<Button> m_btnTabTalent{this, "tabGrp/button01/m_btnTabTalent", &UIUpgradeSystemPanel::OnClickTabTalentBtn};
  Bound<Node> m_goTabTalentTip{this, "tabGrp/button01/m_goTabTalentTip"};
  Bound<Button> m_btnTabTower{this, "tabGrp/button02/m_btnTabTower", &UIUpgradeSystemPanel::OnClickTabTowerBtn};
  Bound<Node> m_goTabTowerLock{this, "tabGrp/button02/m_goTabTowerLock"};
  Bound<Node> m_goTabTowerTip{this, "tabGrp/button02/m_goTabTowerTip"};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIUpgradeSystemPanel::OnClickCloseBtn};
};
REGISTER(Window, UIUpgradeSystemPanel);
}  // namespace
