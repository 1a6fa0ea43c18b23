#include "game/online/GoOnline.h"

#include "game/common/CloudBackend.h"
#include "game/common/GameStart.h"
#include "game/online/AnalyticsManager.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/online/LeanCloudSaveManager.h"
#include "game/online/TapSDKManager.h"

namespace {
Task<bool> IsHealthy() { co_return (co_await LeanCloudService::CallCloudFunctionAsync("health")).has_value(); }
Task<std::string> GetUnionId() {
  const std::optional<StoreAccount> account = TapSDKManager::Instance().GetTapAccount();
  co_return account ? account->openId : "";
}
// Tells the player again: after an offline start a battle may have closed the dialog.
bool IsBlackList() {
  const AuthManager& auth = AuthManager::Instance();
  if (auth.IsBlackList()) auth.ShowBlackListDialog();
  return auth.IsBlackList();
}
std::optional<CloudUser> CurrentUser() {
  const auto& user = AuthManager::Instance().CurrentUser;
  if (!user) return std::nullopt;
  return CloudUser{user->shortId, user->admin};
}

const bool startsWithGame = GameStart::Join(GameStart::LeanCloudSaveManager, [] {
  if (!LeanCloudService::IsEnabled()) return;
  AnalyticsManager::Instance();  // created here to record errors, and to send the events left by the last run
  LeanCloudSaveManager::Instance();
});
}  // namespace

void GoOnline() {
  if (!ChannelUtils::HasFile())
    return Log::Error("[LeanCloud] Failed to load ChannelConfigData. LeanCloudService will be disabled.");
  if (!LeanCloudService::IsEnabled()) {
    if (ChannelUtils::Data().enableLeanCloud)
      Log::Error(
          "[LeanCloud] Configuration is missing AppId, AppKey, or ApiBaseUrl. Service will not function correctly.");
    return;
  }
  Cloud = {
      .IsEnabled = LeanCloudService::IsEnabled,
      .CurrentUser = CurrentUser,
      .GetServerTime = LeanCloudService::GetServerTimeFromCloudAsync,
      .IsHealthy = IsHealthy,
      .SignedInUser = [] { return AuthManager::Instance().UserId(); },
      .IsBlackList = IsBlackList,
      .IsCloudSyncFinished = [] { return LeanCloudSaveManager::Instance().IsCloudSyncFinished(); },
      .IsVersionCheckSuccess = [] { return LeanCloudSaveManager::Instance().IsVersionCheckSuccess(); },
      .ResolveSaveConflict = [] { return LeanCloudSaveManager::Instance().ResolveSaveConflict(); },
      .ForceSaveToCloud = [] { LeanCloudSaveManager::Instance().ForceSaveToCloudAsync(); },
  };
  Store.SignIn = [] { return TapSDKManager::Instance().Login(); };
  Store.GetUnionId = GetUnionId;
  Store.RedeemGiftCode = [](std::string code, std::string character) {
    return TapSDKManager::Instance().RedeemGiftCodeAsync(std::move(code), std::move(character));
  };
}
