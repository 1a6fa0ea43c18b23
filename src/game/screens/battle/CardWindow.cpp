#include "game/screens/battle/CardWindow.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/StageData.h"
#include "game/screens/battle/ContractWidgets.h"
#include "game/screens/battle/UIWidgetCoinItem.h"
#include "game/screens/common/ElementBar.h"
#include "game/screens/common/RewardVideoBtn.h"

namespace {
// Reports a press at once, before it is known to be a tap.
class PressRelay : public CanvasPart {
 public:
  CallbackList<> onPress{"onPress"};
  void Pressed(const Touch&) override { onPress.Call(); }
};
REGISTER(Component, PressRelay);
}  // namespace

// ---- The window

void CardWindow::OnCreate() {
  RenewFreeRefreshes();
  InitCard();
  UIWidgetCoinItem::CreateCoinItem(*this, GetNode());
  CoinChangeEvent.Add<&CardWindow::UpdateRefreshBtn>(this);
  InitRewardVideo();
}

void CardWindow::OnDestroy() { ShowContractActive(); }

// Closes the window when the hand is empty.
void CardWindow::InitCard() {
  const CardHand hand = DealHand();
  ShowHand(hand);
  m_goRefresh->SetActive(!dealer.isHideRefresh);
  if (hand.empty()) Hide();
}

// A card that fails must not keep the player here: the game is paused.
void CardWindow::Choose(const Config::CardDataBase& card) {
  isChosen = true;
  bool hasMore = false;
  Guarded(card.CardName, [&] {
    Take(card);
    hasMore = HasMoreChoices();
  });
  if (!hasMore) {
    Hide();
    return;
  }
  isChosen = false;
  InitCard();
}

Task<> CardWindow::Hide() {
  isChosen = true;
  Animator::PlayOn(&GetNode(), "Hide");
  co_await DelayReal(Settings.closeDelay);
  Close();
  AfterClose();
}

// ---- Another hand

void CardWindow::RenewFreeRefreshes() {
  freeRefreshCount = Run().hands.OnceFreeRefreshCount;
  UpdateRefreshBtn();
}

void CardWindow::UpdateRefreshBtn() {
  const int* total = TotalFreeRefreshCount();
  currentRefreshPrice = freeRefreshCount > 0 || (total && *total > 0) ? 0 : Run().hands.RealRefreshPrice();
  Run().CheckPriceColor(*m_tmpCoinPrice, currentRefreshPrice, Color::FromRgb(0xFFFFFF), Color::FromRgb(0xFF8A80));
}

void CardWindow::OnClickRefreshCardBtn() {
  if (!CanChoose()) return;
  if (!Run().UseGold(currentRefreshPrice)) return ShowQuickTip("UIQuickTips:NoMoney");
  InitCard();
  int* total = TotalFreeRefreshCount();
  (total && *total > 0 ? *total : freeRefreshCount)--;
  Progress().AddTempData(TaskConditionType::RefreshCount, 1);
  UpdateRefreshBtn();
}

void CardWindow::InitRewardVideo() {
  auto* video = m_itemRewardVideo->Get<RewardVideoBtn>();
  m_itemRewardVideo->SetActive(video && Stages().IsChapterFinished(1));
  if (!video) return;
  video->InitByRewardKey("cardRefresh");
  video->BeforeClick.push_back({Ref<Referable>(this), [this] { return CanChoose(); }});
  video->OnSuccess.Add<&CardWindow::OnSuccess>(this);
}

void CardWindow::OnSuccess() {
  constexpr int Most = 2;
  if (++adWatchCount >= Most) m_itemRewardVideo->SetActive(false);
  if (isChosen) return;
  InitCard();
  Progress().AddTempData(TaskConditionType::RefreshCount, 1);
}

// ---- For a build slot

void SlotCardWindow::OnCreate() {
  holder = Argument<Ref<BattleEntityPlaceHolder>>(0, {});
  cardType = Argument(1, CardType::None);
  if (!holder || !holder->affixHolder) throw std::invalid_argument("UICardChooseInfo is null.");
  contractShow = CreateWidget<UIWidgetContractShow>(m_itemContractShow);
  CreateWidget<UIWidgetElementBar>(m_itemElementBar);
  CardWindow::OnCreate();
}

void SlotCardWindow::ShowHand(const CardHand&) {
  if (contractShow) contractShow->InitByData();
}

CardTaker SlotCardWindow::Taker() const {
  return {.owned = holder->affixHolder->allCardList, .stageType = BattleControl::Instance->CurStageType};
}

// ---- The cards

void CardItem::OnCreate() { m_btnPurchase->GetNode().Add<PressRelay>()->onPress.Add<&CardItem::OnPressDown>(this); }

void CardItem::Init(const Config::CardDataBase& card, Label& name, Image& icon) {
  m_cardInfo = &card;
  isFinishShowAni = false;
  name.SetText(Localization::GetString(card.CardName));
  Util::Res::LoadSprite(icon, card.CardIcon);
  m_btnPurchase->key = std::to_string(GetNode().SiblingIndex() + 1);
  m_goPurchase->SetActive(true);
  m_goPurchased->SetActive(false);
  Animator::PlayOn(&GetNode(), "Init");
}

Task<> CardItem::DelayShow(float delay) {
  showing.Cancel();  // of the card that lay here before
  co_await CancelWith(&showing);
  co_await DelayReal(delay);
  Animator::PlayOn(&GetNode(), "Show");
  co_await DelayReal(0.5);
  isFinishShowAni = true;
}

void CardItem::OnPressDown() {
  if (isFinishShowAni && FindOwner<CardWindow>()->CanChoose() && Util::GameUtil::CanClick("CardChoosePressDown", 1))
    Animator::PlayOn(&GetNode(), "Click");
}

void CardItem::OnClickPurchaseBtn() {
  auto* window = FindOwner<CardWindow>();
  if (!isFinishShowAni || !window->CanChoose() || !Util::GameUtil::CanClick("CardChoose", 1)) return;
  m_goPurchase->SetActive(false);
  m_goPurchased->SetActive(true);
  window->Choose(*m_cardInfo);
}
