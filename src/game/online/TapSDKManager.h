#pragma once
// The store platform: its account, its gift codes, and the pages of its community.
//
// On a computer there is no such platform. There the account is a file of the profile, store-account.json, made at the
// first sign-in: whoever copies it to another device goes on there as the same player. The pages cannot be reached.
#include "base/Record.h"
#include "game/common/Singleton.h"
#include "game/common/StorePlatform.h"

struct StoreAccount {
  std::string openId, accessToken, nickname, avatar;
  RECORD(StoreAccount, openId, accessToken, nickname, avatar)
};

class TapSDKManager : public Singleton<TapSDKManager> {
 public:
  std::optional<StoreAccount> GetTapAccount();  // none: nobody is signed in
  Task<bool> Login();
  Task<StoreAccount> WaitForAccount();  // shows the window for it as often as it takes

  Task<GiftRedemptionResult> RedeemGiftCodeAsync(std::string giftCode, std::string characterId);
  static std::string GetGiftApiSign(int64_t timestamp, const std::string& nonceStr, const std::string& apiClientId);

  void TaptapRate();
  void ShowMoment();
  // The community has reported something new since the flag was cleared.
  bool GetMomentHasNewNotice() const { return m_hasNewMomentNotice; }
  void ClearMomentNewNoticeFlag() { m_hasNewMomentNotice = false; }

  // Posts the text with a picture of the screen.
  Task<> PublishScreenshotAsync(std::string content);

 private:
  bool m_hasNewMomentNotice = false;
};
