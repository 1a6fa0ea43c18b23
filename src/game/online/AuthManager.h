#pragma once
// The signed-in player. The account of the store platform opens the one of the cloud backend.
//
// A device that has signed in once can also play offline: then `UserId` is known and `CurrentUser` is not.
#include "game/common/Singleton.h"
#include "game/online/IThirdPartyLogin.h"
#include "game/online/LeanCloudService.h"

class AuthManager : public Singleton<AuthManager> {
 public:
  std::optional<LeanCloudUser> CurrentUser;  // from the backend; also when the account is blocked
  Json::Object authData;                     // of the service that signed in last

  void Init() override;
  void RegisterLoginService(std::unique_ptr<IThirdPartyLogin> service);  // does nothing when its platform has one

  // Retries until the player is signed in, chooses to play offline, or is blocked.
  Task<> SignIn();
  Task<bool> AutoLogin();  // one attempt with each service, until one succeeds
  Task<bool> LoginWith(std::string platform);
  void Logout();                   // of all services
  void RecordLoginDevice() const;  // tells the store platform who plays

  bool IsBlackList() const { return CurrentUser && CurrentUser->isBlackList; }
  void ShowBlackListDialog() const;  // the dialog closes when the scene changes
  bool IsLoggedIn() const { return CurrentUser && !CurrentUser->isBlackList; }
  const std::string& UserId() const { return userId; }  // "" until the player is known
  std::string OpenId() const;                           // "" when the service has none
  static std::string SessionToken();                    // "" when not signed in

 private:
  void AskAfterFailure();

  OrderedMap<std::string, std::unique_ptr<IThirdPartyLogin>> _loginServices;  // by platform
  std::string userId, refusal;                                                // the server's reason
  bool isAsking = false;
};
