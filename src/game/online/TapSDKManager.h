#pragma once
// The store platform: its account, its gift codes, and the pages of its community.
//
// On a computer there is no such platform. There the account is a file of the profile, store-account.json, made at the
// first sign-in: copied to another device, it signs in the same player. Pages open in the browser where the channel
// names them, a shared picture is kept in the profile, and there is no age check.
#include "base/CallbackList.h"
#include "base/Record.h"
#include "game/common/Singleton.h"
#include "game/common/StorePlatform.h"

struct StoreAccount {
  std::string openId, accessToken, nickname, avatar;
  RECORD(StoreAccount, openId, accessToken, nickname, avatar)
};

class TapSDKManager : public Singleton<TapSDKManager> {
 public:
  void InitSDK();                               // once a run, before anything else
  std::optional<StoreAccount> GetTapAccount();  // none: not signed in
  Task<bool> Login();
  void LoginOut();  // until the next `Login` or start

  static constexpr char GiftApiContentType[] = "application/json";
  Task<GiftRedemptionResult> RedeemGiftCodeAsync(std::string giftCode, std::string characterId);
  static std::string GenerateNonceString(int length);  // of random letters and digits
  static std::string GetGiftApiSign(int64_t timestamp, const std::string& nonceStr, const std::string& apiClientId);

  void TaptapRate();  // opens the page for reviews
  void ShowMoment();  // opens the page of the community
  // The community has reported something new since the flag was cleared.
  bool GetMomentHasNewNotice() const { return m_hasNewMomentNotice; }
  void ClearMomentNewNoticeFlag() { m_hasNewMomentNotice = false; }

  Task<> StartMomentFetchLoop();  // asks it once a minute
  void StopMomentFetchLoop() { momentFetch.Cancel(); }
  static bool ParseMomentNoticeHasNew(const std::string& msg);  // a number, or {"hasNotice": true, "count": 2}

  // Saves a picture of the screen in the profile's folder, by default under the time. Its file:// address; "" when that
  // failed. `cancellation` can stop it until the frame ends.
  Task<std::string> CaptureScreenshotAsync(std::string fileName = "", Referable* cancellation = nullptr);
  // To the community; on a computer it tells where the pictures are.
  void PublishMoment(const std::string& content, const std::vector<std::string>& imageFileUris);
  Task<> PublishScreenshotAsync(std::string content, Referable* cancellation = nullptr);

  // The age check: whether the player of that account may play at this hour.
  void StartCheckCompliance(std::string_view userIdentifier);
  void ComplianceCallback(int code, const std::string& message = "");
  bool hasCheckedCompliance = false;
  // Listeners learn that the player may not play, and why: one of these two.
  static constexpr int EVENT_TYPE_AGE_RESTRICT = 1, EVENT_TYPE_NETWORK_ERROR = 2;
  [[nodiscard]] Subscription RegisterListener(CallbackList<int>::Callback action);
  void UnRegisterListener(Subscription& listener);

 private:
  CallbackList<int> restrictActionList{"restrictActionList"};
  Cancellation momentFetch;
  bool hasInit = false, isSignedOut = false;
  bool m_hasNewMomentNotice = false;
};
