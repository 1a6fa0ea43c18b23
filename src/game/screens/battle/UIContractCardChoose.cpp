// The player takes a contract, or none: when the camp has grown, and at the beginning of a sleepwalk.
#include <algorithm>

#include "framework/Localization.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/screens/battle/CardWindow.h"
#include "game/screens/battle/ContractWidgets.h"

namespace {
class UIWidgetContractCardItem : public CardItem {
 public:
  void InitByData(const Config::CardDataBase& card) {
    Init(card, *m_tmpCardName, *m_imgIcon);
    isFinishShowAni = true;  // it can be taken while it is still being dealt
    m_tmpCardDesc->SetText(Localization::GetString(card.CardDesc));
    ContractConditionView{{m_imgTag1, m_imgTag2}, {m_tmpNumber1, m_tmpNumber2}, m_goOn, m_goOff}.Show(card.Id);
  }

 private:
#define TAGS "root/m_imgTierbg02/ContractBoard/UIWidgetContractCardTag/TagLayer/root/"
  Bound<Label> m_tmpCardDesc{this, "root/m_imgDescBg/m_tmpCardDesc"};
  Bound<Label> m_tmpCardName{this, "root/m_imgTierbg02/bg/m_tmpCardName"};
  Bound<Image> m_imgTag1{this, TAGS "Tag1/m_imgTag1"};
  Bound<Label> m_tmpNumber1{this, TAGS "Tag1/m_tmpNumber1"};
  Bound<Image> m_imgTag2{this, TAGS "Tag2/m_imgTag2"};
  Bound<Label> m_tmpNumber2{this, TAGS "Tag2/m_tmpNumber2"};
  Bound<Node> m_goOn{this, "root/m_imgTierbg02/state/m_goOn"};
  Bound<Node> m_goOff{this, "root/m_imgTierbg02/state/m_goOff"};
  Bound<Image> m_imgIcon{this, "root/m_imgTierbg01/m_imgBaseIcon/m_imgIcon"};
#undef TAGS
};
REGISTER(Widget, UIWidgetContractCardItem);

class UIContractCardChoose : public CardWindow {
 public:
  void OnCreate() override {
    cardChooseItem.source = "WidgetContractCardItem";
    CardWindow::OnCreate();
  }
  void OnDestroy() override {
    CardWindow::OnDestroy();
    if (!Run().IsBattleFinish) OnContractChooseEvent.Send();  // also without a contract
  }

 private:
  CardHand DealHand() override {
    CardHand hand = GetContractCardList(std::min(Run().hands.BuildingUpgradeChooseCount, 2));
    Run().hands.UpdateCardChooseRate(hand);
    return hand;
  }
  CardHand GetContractCardList(int count) {
    const CardTaker taker{.owned = Run().choosedContractCardList, .stageType = BattleControl::Instance->CurStageType};
    return dealer.Deal(AvailableCards({CardType::Contract}, taker), static_cast<size_t>(count));
  }
  void ShowHand(const CardHand& hand) override {
    cardChooseItem.Adjust(m_itemRoot, hand.size(), 1, [hand](UIWidgetContractCardItem& item, size_t i) {
      item.InitByData(*hand[i]);
      item.DelayShow(0.05f * static_cast<float>(i));
    });
  }
  void Take(const Config::CardDataBase& card) override { ContractController::Instance->AddContract(card.Id); }
  void AfterClose() override {  // the camp grew, and may grow again
    const EntityTargetable* camp = BattleControl::Instance ? BattleControl::Instance->baseCamp.Get() : nullptr;
    if (camp && camp->entityPlaceHolder) camp->entityPlaceHolder->OfferAgain();
  }
  void OnClickCloseBtn() {
    if (CanChoose()) Hide();
  }

  WidgetList<UIWidgetContractCardItem> cardChooseItem{this};
  Bound<Button> m_btnClose{this, "return/m_btnClose", &UIContractCardChoose::OnClickCloseBtn};
};
REGISTER(Window, UIContractCardChoose);
}  // namespace
