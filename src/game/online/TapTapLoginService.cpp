#include "game/online/TapTapLoginService.h"

#include "base/Log.h"
#include "framework/Windows.h"

Task<bool> TapTapLoginService::Login() {
  TapSDKManager& store = TapSDKManager::Instance();
  store.InitSDK();
  std::optional<StoreAccount> signedIn = store.GetTapAccount();
  while (!signedIn) {
    co_await NextFrame();
    const auto& login = Windows::Named("UILogin");
    co_await Windows::OpenAndWait(login);
    co_await Until([&login] { return !Windows::IsOpen(login); });
    signedIn = store.GetTapAccount();
  }
  account = *signedIn;
  store.StartCheckCompliance(account.openId);
  co_return true;
}

Json::Object TapTapLoginService::GetAuthData() const {
  if (!account.accessToken.empty() && !account.openId.empty())
    return {{"access_token", account.accessToken}, {"openid", account.openId}};
  Log::Error("TapTap login data is missing. Please login first.");
  return {};
}
Json::Object TapTapLoginService::GetCustomData() const {
  return {{"nickname", account.nickname}, {"avatar", account.avatar}};
}

void TapTapLoginService::Logout() {
  TapSDKManager::Instance().LoginOut();
  account = {};
}
