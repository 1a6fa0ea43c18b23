#pragma once
// Base of the windows in which the player chooses a card during a battle. Pauses the game while open. Deals a hand,
// another one for gold, for a free refresh or for a short video, and closes once the choice is made.
#include "framework/WidgetList.h"
#include "framework/Window.h"
#include "game/screens/battle/CardHand.h"

class BattleEntityPlaceHolder;
class UIWidgetContractShow;

class CardWindow : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.4f, .stopsGame = true};  // while the cards leave
  void OnCreate() override;
  void OnDestroy() override;

  // Called by the cards. Only the first choice counts.
  bool CanChoose() const { return IsVisible() && !isChosen; }
  void Choose(const Config::CardDataBase& card);

 protected:
  virtual CardHand DealHand() = 0;
  virtual void ShowHand(const CardHand& hand) = 0;
  virtual void Take(const Config::CardDataBase& card) = 0;
  virtual bool HasMoreChoices() { return false; }           // after this one, in the same window
  virtual int* TotalFreeRefreshCount() { return nullptr; }  // of the whole battle, spent before those of the window
  virtual void AfterClose() {}

  void InitCard();
  void RenewFreeRefreshes();  // those of the window
  Task<> Hide();
  CardDealer dealer;
  bool isChosen = false;

 private:
  void UpdateRefreshBtn();
  void OnClickRefreshCardBtn();
  void InitRewardVideo();
  void OnSuccess();  // the video was seen

  int freeRefreshCount = 0, currentRefreshPrice = 0, adWatchCount = 0;
  Bound<Node> m_goRefresh{this, "m_goRefresh"};
  Bound<Button> m_btnRefreshCard{this, "m_goRefresh/m_btnRefreshCard", &CardWindow::OnClickRefreshCardBtn};
  Bound<Label> m_tmpCoinPrice{this, "m_goRefresh/m_btnRefreshCard/root/priceGroup/m_tmpCoinPrice"};
  Bound<Node> m_itemRewardVideo{this, "m_goRefresh/m_itemRewardVideo"};

 protected:
  Bound<Node> m_itemRoot{this, "m_goChooseItemRoot/m_itemRoot"};
};

// A card window for a build slot, the hero's own included. Arguments: the slot and the type of card. It also shows the
// elements and the contracts of the battle, which the choice may depend on.
class SlotCardWindow : public CardWindow {
 public:
  void OnCreate() override;

 protected:
  void ShowHand(const CardHand& hand) override;
  CardTaker Taker() const;
  Ref<BattleEntityPlaceHolder> holder;
  CardType cardType = CardType::None;

 private:
  UIWidgetContractShow* contractShow = nullptr;
  Bound<Node> m_itemContractShow{this, "m_itemContractShow"};
  Bound<Node> m_itemElementBar{this, "m_itemElementBar"};
};

// A card of the hand. It can be chosen once its "Show" animation has ended.
class CardItem : public Widget {
 public:
  void OnCreate() override;
  Task<> DelayShow(float delay);  // seconds of real time

 protected:
  void Init(const Config::CardDataBase& card, Label& name, Image& icon);
  bool isFinishShowAni = false;

 private:
  void OnPressDown();
  void OnClickPurchaseBtn();
  const Config::CardDataBase* m_cardInfo = nullptr;
  Cancellation showing;
  Bound<Node> m_goPurchased{this, "root/m_goPurchased"};
  Bound<Node> m_goPurchase{this, "root/m_goPurchase"};
  Bound<Button> m_btnPurchase{this, "root/m_goPurchase/m_btnPurchase", &CardItem::OnClickPurchaseBtn};
};
