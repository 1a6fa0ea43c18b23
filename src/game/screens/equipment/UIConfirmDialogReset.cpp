// Shows the refund and the price of a reset. Opening it again replaces the question, also while it closes.
#include "game/screens/equipment/UIConfirmDialogReset.h"

#include <utility>

#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/screens/equipment/CostCells.h"

namespace {
class UIConfirmDialogReset : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.3f};

  // Arguments: title, content, OK action, cancel action, OK text, cancel text, whether there is a cancel button, and
  // the item's running id.
  void OnCreate() override { GameResChangeEvent.Add<&UIConfirmDialogReset::ShowPrice>(this); }
  void OnRefresh() override {
    SetText(*m_tmpTitle, 0, "UIConfirmDialog:TitleDefault");
    SetText(*m_tmpContent, 1, "UIConfirmDialog:ContentDefault");
    m_okAction = Argument<Action>(2, {});
    m_cancelAction = Argument<Action>(3, {});
    SetText(*m_tmpOk, 4, "UIConfirmDialog:OkDefault");
    SetText(*m_tmpCancel, 5, "UIConfirmDialog:CancelDefault");
    m_btnCancel->GetNode().SetActive(Argument(6, false));
    _itemId = Argument(7, 0);
    const EquipData* item = Item();
    if (!item) return Close();
    ShowPrice();
    ShowRecycleRes(refund, m_goResContent, item->GetTotalConsumedResources());
    Animator::PlayOn(Find("center"), "Show");
  }

 private:
  using Action = std::function<void()>;
  static constexpr Color ink = Color::FromRgb(0x35214A), tooLittle = Color::FromRgb(0xC42B3F);

  EquipData* Item() const { return Bag().GetEquipData(_itemId); }
  void ShowPrice() {
    if (!Item()) return;
    int price = Item()->GetResetPrice().amount;
    m_tmpResNumber->SetText(FormatText("X{0}", price));
    m_tmpResNumber->SetColor(CanPay(price) ? ink : tooLittle);
  }
  static bool CanPay(int price) { return Resources().GetRes(ResType::ResetCoin) >= price; }
  void SetText(Label& label, size_t argument, const char* fallback) {
    std::string key = Argument<std::string>(argument, "");
    label.SetText(Localization::GetString(key.empty() ? fallback : key));
  }

  void OnClickOkBtn() {
    EquipData* item = Item();
    if (!item) return Answer({});
    int price = item->GetResetPrice().amount;
    if (!CanPay(price)) return ShowQuickTip("UIQuickTips:NoResetCoin");
    Resources().UseRes(ResType::ResetCoin, price);
    item->EquipReset();
    EntityParticleOnce::CreateUIParticle("fx_once_equi_reset", m_btnOk->GetRect().ScreenRect().Center());
    Answer(m_okAction);
  }
  void OnClickCancelBtn() { Answer(m_cancelAction); }
  void Answer(Action action) {
    m_okAction = m_cancelAction = {};
    Windows::Hide<UIConfirmDialogReset>();  // first: the action may ask the next question
    if (action) action();
  }

  int _itemId = 0;
  Action m_okAction, m_cancelAction;
  RecycleResCells refund{this};
  Bound<Label> m_tmpTitle{this, "center/bg/titleBg/m_tmpTitle"};
  Bound<Label> m_tmpContent{this, "center/bg/m_tmpContent"};
  Bound<Button> m_btnCancel{this, "center/m_btnCancel", &UIConfirmDialogReset::OnClickCancelBtn};
  Bound<Label> m_tmpCancel{this, "center/m_btnCancel/m_tmpCancel"};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UIConfirmDialogReset::OnClickOkBtn};
  Bound<Label> m_tmpResNumber{this, "center/m_btnOk/m_tmpResNumber"};
  Bound<Label> m_tmpOk{this, "center/m_btnOk/m_tmpOk"};
  Bound<Node> m_goResContent{this, "center/m_goRes/m_goResContent"};
};
REGISTER(Window, UIConfirmDialogReset);
}  // namespace

void ShowConfirmDialogReset(std::string title, std::string content, std::function<void()> okAction,
                            std::function<void()> cancelAction, std::string okText, std::string cancelText,
                            int itemId) {
  Windows::Show("UIConfirmDialogReset", std::move(title), std::move(content), std::move(okAction),
                std::move(cancelAction), std::move(okText), std::move(cancelText), true, itemId);
}
