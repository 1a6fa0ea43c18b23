#include "game/screens/battle/ContractWidgets.h"

#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/Res.h"
#include "game/screens/common/Announcement.h"
#include "game/screens/common/Tips.h"

void ContractConditionView::Show(int cardId) const {
  const auto& conditions = Tables::TbCardDataDetailContract.Get(cardId).ElementCondition;
  if (conditions.size() != tags.size()) Log::Fatal("契约{}的触发条件数量不为2", cardId);
  bool isMet = true;
  for (size_t i = 0; i < std::max(tags.size(), conditions.size()); i++) {
    const bool isAsked = i < conditions.size();
    const int count = isAsked ? ContractController::Instance->GetElementCount(conditions[i].ElementType) : 0;
    const bool isEnough = !isAsked || count >= conditions[i].Count;
    isMet = isMet && isEnough;
    if (i >= tags.size()) continue;
    tags[i]->GetNode().Parent()->SetActive(isAsked);
    if (!isAsked) continue;
    Util::Res::LoadSprite(*tags[i], FormatText("elementIcon_{0}", conditions[i].ElementType));
    const std::string number = FormatText(format, count, conditions[i].Count);
    // Coloured by a tag, since only a tag gets the lighter red that can be read on dark ground.
    numbers[i]->SetText(isEnough ? number : "<color=#FF0000>" + number + "</color>");
    numbers[i]->SetColor(met);
  }
  on->SetActive(isMet);
  off->SetActive(!isMet);
}

void UIWidgetContractItem::InitByData(int cardId) {
  _cardInfo = &Tables::TbCardDataBase.Get(cardId);
  m_tmpContractName->SetText(Localization::GetString(_cardInfo->CardName));
  Util::Res::LoadSprite(*m_imgContractIcon, _cardInfo->CardIcon);
  ContractConditionView{{m_imgTag1, m_imgTag2}, {m_tmpNumber1, m_tmpNumber2}, m_goOn, m_goOff}.Show(cardId);
}
void UIWidgetContractItem::OnClickContractBtn() { UIWidgetLinkTip::ShowNormalTip(_cardInfo->CardDesc, GetRect()); }
REGISTER(Widget, UIWidgetContractItem);

void UIWidgetContractCardItemActive::InitByData(const Config::CardDataBase& card) {
  m_textCardName->SetText(Localization::GetString(card.CardName));
  m_textCardDesc->SetText(Localization::GetString(card.CardDesc));
  Util::Res::LoadSprite(*m_imgIcon, card.CardIcon);
  ContractConditionView view{{m_imgTag1, m_imgTag2}, {m_textNumber1, m_textNumber2}, m_goOn, m_goOff};
  view.format = "({0}/{1})";
  view.met = Color::FromRgb(0x373737);
  view.Show(card.Id);
  Animator::PlayOn(&GetNode(), "Init");
}
Task<> UIWidgetContractCardItemActive::DelayShow(float delay) {
  co_await DelayReal(delay);
  Animator::PlayOn(&GetNode(), "Show");
}
REGISTER(Widget, UIWidgetContractCardItemActive);

void UIWidgetContractShow::InitByData() {
  const std::vector<int>& taken = Run().choosedContractCardList;
  contractItems.Adjust(m_itemContent, taken.size(), 1,
                       [taken](UIWidgetContractItem& item, size_t i) { item.InitByData(taken[i]); });
}
REGISTER(Widget, UIWidgetContractShow);

// ---- A contract has come into force

namespace {
// Opened with the contract's card id.
class UIContractActive : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.4f};
  void OnCreate() override {
    const Config::CardDataBase& card = Tables::TbCardDataBase.Get(RequiredArgument<int>(0));
    m_textContractName->SetText(Localization::GetString(card.CardName));
    m_textCardDesc->SetText(Localization::GetString(card.CardDesc));
    Util::Res::LoadSprite(*m_imgIcon, card.CardIcon);
    if (auto* band = GetNode().Get<Announcement>()) band->FindRoom();
    DelayClose();
  }

 private:
  Task<> DelayClose() {
    co_await DelayReal(1.5);
    Close();
    ShowContractActive();  // the next one
  }
  Bound<Label> m_textContractName{this, "m_textContractName"};
  Bound<Image> m_imgIcon{this, "m_imgIcon"};
  Bound<Label> m_textCardDesc{this, "m_textCardDesc"};
};
REGISTER(Window, UIContractActive);
}  // namespace

void ShowContractActive() {
  if (!BattleControl::Instance || !ContractController::Instance || Windows::Find<UIContractActive>()) return;
  std::vector<int>& queue = ContractController::Instance->TempActiveContractList;
  if (queue.empty()) return;
  Windows::Open<UIContractActive>(queue.front());
  queue.erase(queue.begin());
}
