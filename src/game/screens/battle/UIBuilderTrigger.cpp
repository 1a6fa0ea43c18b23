// The actions on the build slot where the hero stands, with their prices in gold. Argument: the slot. The building
// itself is described beside it, in UIBuildinfo.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "ui/Graphics.h"

namespace {
class UIBuilderTrigger : public Window {
 public:
  void OnCreate() override {
    holder = Argument<Ref<BattleEntityPlaceHolder>>(0, {});
    if (!holder) throw std::invalid_argument("UIBuilderTriggerInfo is null.");
    CoinChangeEvent.Add(this, [this] { RefreshNextFrame(); });
    m_btnPromotionOn->onOffClick.Add(this, [] { ShowQuickTip("UIBuilderTrigger:PromotionTipCampLevelup"); });
    ShowInfo();
  }
  void OnDestroy() override { Windows::Close("UIBuildinfo"); }

 private:
  using Action = bool (*)(BattleEntityPlaceHolder&, int price);

  Task<> ShowInfo() {
    co_await RefreshNextFrame();
    if (holder) Windows::Show("UIBuildinfo", holder.Get());
  }
  // Runs after all changes of this frame.
  Task<> RefreshNextFrame() {
    co_await NextFrame();
    InitData();
  }

  void InitData() {
    if (!holder) return;
    const BuildOffers offers = BuildActions::OffersAt(*holder);
    Offer(*m_btnBuild, *m_tmpBuildPrice, offers.build);
    Offer(*m_btnUpgrade, *m_tmpUpgradePrice, offers.upgrade);
    m_btnUpgrade->costly = holder->ActorLevel == 1;  // appears where Build was; who upgrades twice in a row means it
    Offer(*m_btnChooseCard, *m_tmpChooseCardPrice, offers.chooseCard);
    Offer(*m_btnPromotionOn, *m_tmpPromotionPrice, offers.promotion);
    Offer(*m_btnRebuild, *m_tmpRebuildPrice, offers.rebuild);
    Offer(*m_btnRepair, *m_tmpRepairPrice, offers.repair);
    ShowNextLevel(offers);
  }

  void Offer(Button& button, Label& label, std::optional<int> offered) {
    button.GetNode().SetActive(offered.has_value());
    if (!offered) return;
    Run().CheckPriceColor(label, *offered, Color::FromRgb(0xFF9B00), Color::FromRgb(0xFF8A80));
    if (&button == m_btnRebuild || &button == m_btnRepair) return;
    price = *offered;
    button.GetNode().Get<Box>()->SetStyle(Run().Gold >= price ? "sun" : "plain");
  }

  void ShowNextLevel(const BuildOffers& offers) {
    const bool isBlocked = offers.campNeeded > 0;
    m_btnPromotionOn->interactable = !isBlocked;
    m_goOn->SetActive(!isBlocked);
    m_goOff->SetActive(isBlocked);
    m_tmpPromotionTip2->GetNode().SetActive(isBlocked);
    m_tmpPromotionTip2->SetText(Text("UIBuilderTrigger:PromotionTipCamp", offers.campNeeded));
    m_tmpPromotionTip->GetNode().SetActive(offers.hasNextLevel);
    m_tmpPromotionTip->SetText(isBlocked ? Text("UIBuilderTrigger:PromotionTipAll", offers.campNeeded, offers.cardsLeft)
                                         : Text("UIBuilderTrigger:PromotionTip", offers.cardsLeft));
  }
  template <class... A>
  static std::string Text(const char* key, A... values) {
    return FormatText(Localization::GetString(key), values...);
  }

  // Closes on success. When the step is done, the slot opens the window again if the hero is still here.
  void Do(Action action) {
    if (holder && action(*holder, price)) Close();
  }
  void OnClickBuildBtn() {
    if (holder && holder->buildingBase) return InitData();
    Do(BuildActions::Build);
  }
  void OnClickUpgradeBtn() { Do(BuildActions::Upgrade); }
  void OnClickChooseCardBtn() { Do(BuildActions::ChooseCard); }
  void OnClickPromotionOnBtn() { Do(BuildActions::Promote); }
  void OnClickRebuildBtn() {
    if (holder && BuildActions::Rebuild(*holder)) Close();
  }
  void OnClickRepairBtn() {
    if (holder && BuildActions::Repair(*holder)) m_btnRepair->GetNode().SetActive(false);
  }

  Ref<BattleEntityPlaceHolder> holder;
  int price = 0;  // of the offered step, as shown to the player
  Bound<Button> m_btnBuild{this, "root/m_btnBuild", &UIBuilderTrigger::OnClickBuildBtn};
  Bound<Label> m_tmpBuildPrice{this, "root/m_btnBuild/root/priceGroup/m_tmpBuildPrice"};
  Bound<Button> m_btnUpgrade{this, "root/m_btnUpgrade", &UIBuilderTrigger::OnClickUpgradeBtn};
  Bound<Label> m_tmpUpgradePrice{this, "root/m_btnUpgrade/root/priceGroup/m_tmpUpgradePrice"};
  Bound<Button> m_btnChooseCard{this, "root/m_btnChooseCard", &UIBuilderTrigger::OnClickChooseCardBtn};
  Bound<Label> m_tmpChooseCardPrice{this, "root/m_btnChooseCard/root/priceGroup/m_tmpChooseCardPrice"};
  Bound<Label> m_tmpPromotionTip{this, "root/m_btnChooseCard/m_tmpPromotionTip"};
  Bound<Button> m_btnPromotionOn{this, "root/m_btnPromotionOn", &UIBuilderTrigger::OnClickPromotionOnBtn};
  Bound<Label> m_tmpPromotionTip2{this, "root/m_btnPromotionOn/m_tmpPromotionTip2"};
  Bound<Node> m_goOn{this, "root/m_btnPromotionOn/root/m_goOn"};
  Bound<Node> m_goOff{this, "root/m_btnPromotionOn/root/m_goOff"};
  Bound<Label> m_tmpPromotionPrice{this, "root/m_btnPromotionOn/root/priceGroup/m_tmpPromotionPrice"};
  Bound<Button> m_btnRepair{this, "root/m_btnRepair", &UIBuilderTrigger::OnClickRepairBtn};
  Bound<Label> m_tmpRepairPrice{this, "root/m_btnRepair/root/priceGroup/m_tmpRepairPrice"};
  Bound<Button> m_btnRebuild{this, "root/m_btnRebuild", &UIBuilderTrigger::OnClickRebuildBtn};
  Bound<Label> m_tmpRebuildPrice{this, "root/m_btnRebuild/root/priceGroup/m_tmpRebuildPrice"};
};
REGISTER(Window, UIBuilderTrigger);
}  // namespace
