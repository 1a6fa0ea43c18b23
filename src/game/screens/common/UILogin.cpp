// Signs the player in through the store platform, and closes when that has worked. The sign-in service waits for it.
#include "framework/Window.h"
#include "game/common/StorePlatform.h"

namespace {
class UILogin : public Window {
  Task<> OnClickLoginBtn() {
    co_await NextFrame();
    ShowBusy(true);
    bool isSignedIn = co_await SignIn();
    if (isSignedIn) co_return Close();
    ShowBusy(false);
  }
  // A failed sign-in counts as cancelled: the button comes back.
  static Task<bool> SignIn() {
    try {
      if (Store.SignIn) co_return co_await Store.SignIn();
    } catch (const std::exception& e) {
      Log::Error("UILogin: {}", e.what());
    }
    co_return false;
  }
  void ShowBusy(bool isBusy) {
    m_btnLogin->GetNode().SetActive(!isBusy);
    m_goLogin->SetActive(isBusy);
  }

  Bound<Button> m_btnLogin{this, "content/m_btnLogin", &UILogin::OnClickLoginBtn};
  Bound<Node> m_goLogin{this, "m_goLogin"};
  Bound<Label> m_textLogining{this, "m_goLogin/m_textLogining"};
};
REGISTER(Window, UILogin);
}  // namespace
