#include "game/online/AuthManager.h"

#include "base/Format.h"
#include "base/Log.h"
#include "framework/Localization.h"
#include "game/common/ShowDialog.h"
#include "game/common/Text.h"
#include "game/online/TapTapLoginService.h"
#include "game/save/NativeKeyValueStore.h"

namespace {
// The player for offline starts: the last one signed in with the same account of the store. Older versions stored only
// the last one of all.
constexpr char OldLastUserKey[] = "last_user";
std::string LastUserKey() {
  const std::optional<StoreAccount> account = TapSDKManager::Instance().GetTapAccount();
  return "last_user_" + (account ? account->openId : "");
}
}  // namespace

void AuthManager::Init() { RegisterLoginService(std::make_unique<TapTapLoginService>()); }

void AuthManager::RegisterLoginService(std::unique_ptr<IThirdPartyLogin> service) {
  std::unique_ptr<IThirdPartyLogin>& place = _loginServices[service->PlatformName()];
  if (!place) place = std::move(service);
}

Task<> AuthManager::SignIn() {
  while (true) {
    const bool isSignedIn = co_await AutoLogin();
    if (isSignedIn || IsBlackList()) co_return;
    AskAfterFailure();
    co_await Until([this] { return !isAsking; });
    if (!userId.empty()) co_return;
  }
}

Task<bool> AuthManager::AutoLogin() {
  if (!LeanCloudService::IsEnabled()) co_return false;
  if (_loginServices.empty()) {
    Log::Error("No login service found !");
    co_return false;
  }
  for (const auto& [platform, service] : _loginServices) {
    if (co_await LoginWith(platform)) co_return true;
    if (IsBlackList()) co_return false;
  }
  Log::Error("Failed to auto login to LeanCloud.");
  co_return false;
}

Task<bool> AuthManager::LoginWith(std::string platform) {
  if (!LeanCloudService::IsEnabled()) co_return false;
  const std::unique_ptr<IThirdPartyLogin>* found = _loginServices.Find(platform);
  if (!found) {
    Log::Error("No login service found for platform: {}", platform);
    co_return false;
  }
  IThirdPartyLogin& service = **found;
  if (!co_await service.Login()) {
    Log::Error("Failed to login with {}.", platform);
    co_return false;
  }
  authData = service.GetAuthData();
  if (authData.empty()) {
    Log::Error("Failed to get authData from {}.", platform);
    co_return false;
  }
  LeanCloudService::SignInResult result =
      co_await LeanCloudService::LoginWithThirdParty(platform, authData, service.GetCustomData());
  CurrentUser = std::move(result.user);
  refusal = std::move(result.refusal);
  if (!CurrentUser) {
    Log::Error("Failed to login to LeanCloud.");
    co_return false;
  }
  // After an offline start the user cannot change: the profile in memory is theirs.
  if (!userId.empty() && userId != CurrentUser->objectId) {
    CurrentUser.reset();
    co_return false;
  }
  userId = CurrentUser->objectId;
  if (IsBlackList()) {
    ShowBlackListDialog();
    co_return false;
  }
  RecordLoginDevice();
  NativeKeyValueStore::SetString(LastUserKey(), userId);
  NativeKeyValueStore::DeleteKey(OldLastUserKey);
  NativeKeyValueStore::Save();
  co_return true;
}

void AuthManager::Logout() {
  for (const auto& [platform, service] : _loginServices) service->Logout();
  CurrentUser.reset();
}

void AuthManager::RecordLoginDevice() const {
  if (CurrentUser) Store.SetEventUser(CurrentUser->shortId);
}

std::string AuthManager::OpenId() const { return Json(authData).Get("openid", ""); }

void AuthManager::ShowBlackListDialog() const {
  ShowDialogNoClose("警告", Localization::GetString("账号已被锁定.请联系管理员.ID:") + CurrentUser->shortId);
}

// A player who has signed in here before can play offline.
void AuthManager::AskAfterFailure() {
  isAsking = true;
  const auto tryAgain = [this] { isAsking = false; };
  std::string why = Localization::GetString("AuthManager:Failed");
  if (!refusal.empty())
    why = FormatText(Localization::GetString("AuthManager:Refused"),
                     Util::Text::WithoutMarkup(Localization::GetString(refusal)));
  const std::string last =
      NativeKeyValueStore::GetString(LastUserKey(), NativeKeyValueStore::GetString(OldLastUserKey, ""));
  if (last.empty()) return ShowAlertDialog("", why, tryAgain, "AuthManager:Again");
  const auto playOffline = [this, last] {
    userId = last;
    isAsking = false;
  };
  ShowConfirmDialog("", why, tryAgain, playOffline, "AuthManager:Again", "AuthManager:Offline");
}

std::string AuthManager::SessionToken() {
  return IsValid() && Instance().IsLoggedIn() ? Instance().CurrentUser->sessionToken : "";
}
