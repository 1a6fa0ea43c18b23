#pragma once
// Asks before an exchange of one item for another, and does it. The shop's exchanges are known by id, those of
// activities by mode and id. Empty texts select the defaults.
#include "framework/Windows.h"
#include "game/config/Item.h"

class UIConfirmDialogExchange : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.3f, .blocksInput = true};
  using Action = std::function<void()>;

  static void ShowConfirmDialogExchange(int exchangeId, const std::string& title = "", const std::string& content = "",
                                        const Action& okAction = {}, const Action& cancelAction = {},
                                        const std::string& okText = "", const std::string& cancelText = "");
  // The activity counts the exchange. The caller checks whether one more is allowed.
  static void ShowConfirmDialogActivityExchange(const std::string& mode, int exchangeId, const std::string& title = "",
                                                const std::string& content = "", const Action& okAction = {},
                                                const Action& cancelAction = {}, const std::string& okText = "",
                                                const std::string& cancelText = "");

  void OnRefresh() override;

 private:
  void SetText(Label& label, size_t argument, const char* fallback);
  template <class Row>
  bool Offer(const Row* row);  // of either table; false for null
  void ShowThings();
  void Exchange();
  void Answer(Action& chosen);
  void OnClickOkBtn();
  void OnClickCancelBtn() { Answer(m_cancelAction); }

  Action m_okAction, m_cancelAction;
  bool isAnswered = false;
  std::optional<Config::RewardBean> from, to;  // none: there is no such exchange
  std::string m_activityMode;                  // "": one of the shop
  int exchangeId = 0;
  Bound<Label> m_tmpTitle{this, "center/bg/titleBg/m_tmpTitle"};
  Bound<Label> m_tmpContent{this, "center/bg/m_tmpContent"};
  Bound<Node> m_itemResFrom{this, "center/bg/exchangeGo/m_itemResFrom"};
  Bound<Node> m_itemResTo{this, "center/bg/exchangeGo/m_itemResTo"};
  Bound<Node> m_itemEquipTo{this, "center/bg/exchangeGo/m_itemEquipTo"};
  Bound<Button> m_btnCancel{this, "center/m_btnCancel", &UIConfirmDialogExchange::OnClickCancelBtn};
  Bound<Label> m_tmpCancel{this, "center/m_btnCancel/m_tmpCancel"};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UIConfirmDialogExchange::OnClickOkBtn};
  Bound<Label> m_tmpOk{this, "center/m_btnOk/m_tmpOk"};
};
