#pragma once
// An account outside of the game that opens the player's account of the cloud backend.
#include "base/Json.h"
#include "base/Task.h"

class IThirdPartyLogin : public Referable {
 public:
  virtual std::string PlatformName() const = 0;    // by which the backend knows this kind of account
  virtual Task<bool> Login() = 0;                  // asks the player if need be
  virtual Json::Object GetAuthData() const = 0;    // proves the account; empty until it is signed in
  virtual Json::Object GetCustomData() const = 0;  // what the backend keeps of its profile
  virtual void Logout() = 0;
};
