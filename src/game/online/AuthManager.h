#pragma once
// Who plays. The player signs in to the store platform, whose account then opens the one of the cloud backend.
//
// A device that has signed in once also plays without a network: then `UserId` is known and `CurrentUser` is not.
#include "game/common/Singleton.h"
#include "game/online/LeanCloudService.h"

class AuthManager : public Singleton<AuthManager> {
 public:
  std::optional<LeanCloudUser> CurrentUser;  // as the backend said; also one whose account is blocked

  // Asks until somebody is signed in, or plays without a network, or may not play at all.
  Task<> SignIn();
  Task<bool> AutoLogin();  // one attempt

  bool IsBlackList() const { return CurrentUser && CurrentUser->isBlackList; }
  void TellBlackList() const;  // in a dialog that ends with its scene
  bool IsLoggedIn() const { return CurrentUser && !CurrentUser->isBlackList; }
  const std::string& UserId() const { return userId; }  // "" until it is known who plays
  static std::string SessionToken();                    // "" while nobody is signed in

 private:
  void AskAfterFailure();

  std::string userId, refusal;  // the server's words
  bool isAsking = false;
};
