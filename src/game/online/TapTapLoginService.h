#pragma once
// Signs in by the account of the store platform, and starts the platform's age check for it.
#include "game/online/IThirdPartyLogin.h"
#include "game/online/TapSDKManager.h"

class TapTapLoginService : public IThirdPartyLogin {
 public:
  std::string PlatformName() const override { return "taptap"; }
  Task<bool> Login() override;  // shows the login window until there is an account
  Json::Object GetAuthData() const override;
  Json::Object GetCustomData() const override;
  void Logout() override;

 private:
  StoreAccount account;
};
