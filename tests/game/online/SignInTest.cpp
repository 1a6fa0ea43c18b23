// The accounts that can open the player's game.
#include "game/online/TapSDKManager.h"
#include "tests/game/online/OnlineFixture.h"

namespace {
struct Account : IThirdPartyLogin {
  Account(std::string name, bool isSignedIn, std::string id) : name(std::move(name)), isSignedIn(isSignedIn), id(id) {}
  std::string PlatformName() const override { return name; }
  Task<bool> Login() override { co_return isSignedIn; }
  Json::Object GetAuthData() const override { return id.empty() ? Json::Object{} : Json::Object{{"openid", id}}; }
  Json::Object GetCustomData() const override { return {}; }
  void Logout() override { isSignedIn = false; }
  std::string name;
  bool isSignedIn;
  std::string id;
};

struct SignInTest : OnlineFixture {
  SignInTest() {
    File::Write(Path("store-account.json"), R"({"openId":"7","accessToken":"token"})");
    AuthManager::Instance().CurrentUser.reset();
    answer = [this](const std::string& request) {
      asked += request.substr(request.find("\r\n\r\n") + 4);
      return request.find("taptap") == request.npos ? R"({"objectId":"anna","sessionToken":"session"})"
                                                    : R"({"code":1,"error":"Unknown."})";
    };
  }
  static bool SignsIn() {
    Task<bool> attempt = AuthManager::Instance().AutoLogin();
    Settle();
    return attempt.await_resume();
  }
  std::string asked;
};
}  // namespace

TEST_F(SignInTest, ServicesAreTriedInTurnUntilOneOpensTheGame) {
  AuthManager& auth = AuthManager::Instance();
  for (const auto& [name, isSignedIn, id] : {std::tuple("closed", false, "1"),
                                             {"empty", true, ""},
                                             {"taptap", true, "2"},
                                             {"other", true, "3"},
                                             {"last", true, "4"}})
    auth.RegisterLoginService(std::make_unique<Account>(name, isSignedIn, id));
  EXPECT_TRUE(SignsIn());
  EXPECT_EQ(auth.OpenId(), "3");
  EXPECT_EQ(asked, R"({"authData":{"taptap":{"access_token":"token","openid":"7"}},"nickname":"","avatar":""})"
                   R"({"authData":{"other":{"openid":"3"}}})");
  auth.Logout();
  EXPECT_FALSE(auth.IsLoggedIn());
  EXPECT_FALSE(TapSDKManager::Instance().GetTapAccount());
}

TEST_F(SignInTest, ABlockedPlayerIsNotTriedWithAnotherAccount) {
  AuthManager::Instance().RegisterLoginService(std::make_unique<Account>("other", true, "3"));
  answer = [this](const std::string&) { return asked += "?", R"({"objectId":"anna","isBlackList":true})"; };
  EXPECT_FALSE(SignsIn());
  EXPECT_EQ(asked, "?");
  EXPECT_TRUE(AuthManager::Instance().IsBlackList());
}
