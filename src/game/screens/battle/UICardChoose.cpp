// The player chooses a tower for a build slot, the next form of a promoted tower, or an ability for one. Arguments: the
// slot, the type of card, and the price paid for an empty slot, of which up to 4 gold is refunded on cancel.
#include <algorithm>

#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/Res.h"
#include "game/screens/battle/CardParts.h"
#include "game/screens/battle/CardWindow.h"

namespace {
class WidgetCardChooseItem : public CardItem {
 public:
  void OnCreate() override {
    CardItem::OnCreate();
    levelWidget = CreateWidget<UIWidgetCardLevel>(m_goUIWidgetCardLevel, false);
    tagWidget = CreateWidget<UIWidgetCardTag>(m_goUIWidgetCardTag, false);
  }

  void InitByData(const Config::CardDataBase& card, const std::vector<int>& owned) {
    Init(card, *m_tmpCardName, *m_imgIcon);
    if (card.CardType == CardType::Building)
      ShowBuilding(card, Tables::TbCardDataDetailBuilding.Get(card.Id));
    else
      ShowProperty(card, static_cast<size_t>(std::ranges::count(owned, card.Id)));
  }

 private:
  void ShowBuilding(const Config::CardDataBase& card, const Config::CardDataDetail_Building& building) {
    Animator::PlayOn(root, building.ElementList.empty() ? "Tower" : "Ability");
    levelWidget->SetLevelShow(false, 1);
    std::string text = Localization::GetString(card.CardDesc);
    if (const Config::AffixBean* affix = AffixLevel(building.FixedAffix_Ref, 0))
      text += "\n" + AffixText(*affix, "08CC24");
    m_tmpCardDesc->SetText(text);
    ShowElements(building.ElementList);
  }

  void ShowProperty(const Config::CardDataBase& card, size_t timesTaken) {
    const Config::AffixBaseInfo* affix = AffixOf(card);
    const Config::AffixBean* level = AffixLevel(affix, timesTaken);
    levelWidget->SetLevelShow(level && affix->AffixData.size() > 1, static_cast<int>(timesTaken) + 1);
    m_tmpCardDesc->SetText(level ? AffixTextFrom(timesTaken > 0 ? level - 1 : nullptr, *level)
                                 : Localization::GetString(card.CardDesc));
    ShowElements(NewElements(card, timesTaken));
  }

  void ShowElements(const std::vector<ElementType>& elements) {
    tagWidget->ShowElementTag(elements);
    Util::Res::LoadSprite(*m_imgElementShadow, fmt::format("towerBg_Shadow_{}", elements.size()));
  }

  UIWidgetCardLevel* levelWidget = nullptr;
  UIWidgetCardTag* tagWidget = nullptr;
  Bound<Node> root{this, "root"};
  Bound<Image> m_imgElementShadow{this, "shadow/m_imgElementShadow"};
  Bound<Label> m_tmpCardDesc{this, "root/m_imgDescBg/m_tmpCardDesc"};
  Bound<Node> m_goUIWidgetCardTag{this, "root/m_imgDescBg/m_goUIWidgetCardTag"};
  Bound<Label> m_tmpCardName{this, "root/m_imgTierbg02/bg/m_tmpCardName"};
  Bound<Image> m_imgIcon{this, "root/m_imgTierbg01/m_imgBaseIcon/m_imgIcon"};
  Bound<Node> m_goUIWidgetCardLevel{this, "root/m_imgTierbg01/m_goUIWidgetCardLevel"};
};
REGISTER(Widget, WidgetCardChooseItem);

class UICardChoose : public SlotCardWindow {
 public:
  void OnCreate() override {
    cardChooseItem.source = "UIWidgetCardItem";
    SlotCardWindow::OnCreate();
  }

 private:
  CardHand DealHand() override {
    CardHand hand = GetBuildingCardList(cardType, Run().hands.BuildingUpgradeChooseCount);
    m_goCancel->SetActive(BeginsAnew());
    if (BeginsAnew() && !holder->lastChooseCard.empty())
      hand = dealer.lastChooseCard = std::exchange(holder->lastChooseCard, {});
    return hand;
  }
  CardHand GetBuildingCardList(CardType type, int count) {
    CardTaker taker = Taker();
    if (BeginsAnew()) taker.owned.clear();
    return dealer.Deal(AvailableCards({type}, taker), static_cast<size_t>(count));
  }
  // The slot is empty. A destroyed tower keeps its cards until another one is chosen.
  bool BeginsAnew() const { return cardType == CardType::Building && !holder->buildingBase; }

  void ShowHand(const CardHand& hand) override {
    SlotCardWindow::ShowHand(hand);
    const std::vector<int>& buildings = holder->affixHolder->buildingCardId;
    const bool hasBuilding = !BeginsAnew() && !buildings.empty();
    m_goNoBuilding->SetActive(!hasBuilding);
    m_imgTowerIcon->GetNode().SetActive(hasBuilding);
    if (hasBuilding) {
      // Its first card shows the tower, a later one may show an element.
      Util::Res::LoadSprite(*m_imgTowerIcon, Tables::TbCardDataBase.Get(buildings.front()).CardIcon);
      m_tmpCardChooseTitle->SetText(Localization::GetString("UICardChoose:Title02"));
    }
    cardChooseItem.Adjust(m_itemRoot, hand.size(), 1, [this, hand](WidgetCardChooseItem& item, size_t i) {
      item.InitByData(*hand[i], holder->affixHolder->allCardList);
      item.DelayShow(0.1f + 0.05f * static_cast<float>(i));
    });
  }

  void Take(const Config::CardDataBase& card) override { BuildActions::TakeCard(*holder, card); }
  int* TotalFreeRefreshCount() override { return &Run().hands.TotalBuildingFreeRefreshCount; }
  void AfterClose() override {
    if (holder) holder->OfferAgain();
  }

  // Keeps the hand for the next visit.
  void OnClickCancelBtn() {
    constexpr int Most = 4;
    if (!CanChoose()) return;
    holder->lastChooseCard = dealer.lastChooseCard;
    Run().GiveBack(std::min(Most, Argument(2, Most)));
    Hide();
  }

  WidgetList<WidgetCardChooseItem> cardChooseItem{this};
  Bound<Label> m_tmpCardChooseTitle{this, "safeTop/bg/m_tmpCardChooseTitle"};
  Bound<Node> m_goCancel{this, "m_goCancel"};
  Bound<Button> m_btnCancel{this, "m_goCancel/m_btnCancel", &UICardChoose::OnClickCancelBtn};
  Bound<Image> m_imgTowerIcon{this, "state/m_imgTowerBg/m_imgTowerIcon"};
  Bound<Node> m_goNoBuilding{this, "state/m_imgTowerBg/m_goNoBuilding"};
};
REGISTER(Window, UICardChoose);
}  // namespace
