// Rewards from the server must reach the player, also when its answer was lost.
#include "engine/Content.h"
#include "game/common/StorePlatform.h"
#include "game/config/ResType.h"
#include "game/online/ChannelUtils.h"
#include "game/online/PlatformBridge.h"
#include "game/online/TapSDKManager.h"
#include "tests/TestFolder.h"
#include "tests/game/online/OnlineFixture.h"

using LostAnswersTest = OnlineFixture;

TEST_F(LostAnswersTest, ASeasonPaysOnce) {
  LeaderboardData& seasons = Profile().leaderboardData;
  seasons.serverConfig.Take({{{.mode = "tower", .currentSeason = 2, .currentState = "active"}}});
  seasons.InitializeLeaderboardsFromConfig();
  std::atomic<int> claims = 0;
  answer = [&claims](const std::string& request) -> std::string {
    const bool isClaim = request.find("claimSeasonReward") != request.npos;
    claims += isClaim;
    if (isClaim) return "<html>Welcome to the hotel";
    return std::string(R"({"result":{"code":0,"participated":true,"rank":1,"claimed":)") +
           (claims ? "true}}" : "false}}");
  };
  const int tokens = Wallet().GetRes(ResType::GotchaCoin);
  seasons.CheckPrevLeaderboardReward("tower");
  seasons.CheckPrevLeaderboardReward("tower");  // the server would refuse a second claim, and the player see an error
  Settle();
  EXPECT_EQ(claims, 1);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), tokens);
  seasons.CheckPrevLeaderboardReward("tower");
  seasons.CheckPrevLeaderboardReward("tower");  // the window was opened again at once
  Settle();
  const int paid = Wallet().GetRes(ResType::GotchaCoin);
  EXPECT_EQ(paid, tokens + 800);
  seasons.CheckPrevLeaderboardReward("tower");
  Settle();
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), paid);
}

// Killed in between, the game must know at the next start that the claim was its own.
TEST_F(LostAnswersTest, ASeasonIsClaimedOnlyAfterTheClaimIsSaved) {
  LeaderboardData& seasons = Profile().leaderboardData;
  seasons.serverConfig.Take({{{.mode = "tower", .currentSeason = 2, .currentState = "active"}}});
  seasons.InitializeLeaderboardsFromConfig();
  std::atomic<bool> isClaimed = false;
  answer = [&isClaimed](const std::string& request) -> std::string {
    if (request.find("claimSeasonReward") != request.npos) isClaimed = true;
    return std::string(R"({"result":{"code":0,"participated":true,"rank":1,"claimed":)") +
           (isClaimed ? "true}}" : "false}}");
  };
  const int tokens = Wallet().GetRes(ResType::GotchaCoin);
  Worker::Finish();
  File::beforeStep = [](File::WriteStep) { return false; };  // the disk is full
  seasons.CheckPrevLeaderboardReward("tower");
  Settle();
  EXPECT_FALSE(isClaimed);
  Worker::Finish();
  File::beforeStep = nullptr;
  Save();
  Settle();
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), tokens + 800);
}

// The service repeats its answer to a nonce that it knows, and calls the code used for any other.
TEST_F(LostAnswersTest, AGiftCodeKeepsItsNonceUntilItsGiftIsSaved) {
  std::vector<std::string> nonces, numbers;
  const std::pair<const char*, const char*> attempts[] = {
      {"DUSK24", "<html>Welcome to the hotel"},
      {"dusk24", R"({"code":1,"error":"The server has a problem."})"},
      {"Dusk24 ", R"({"success":true,"error":0,"content_obj":[{"name":"1000003","number":5}]})"},
      {"DUSK24", R"({"success":false,"error":10004})"},
      {"DUSK24", R"({"success":false,"error":10004})"}};
  for (const auto& [code, body] : attempts) {
    answer = [&nonces, body = body](const std::string& request) {
      nonces.push_back(request.substr(request.find("nonce_str"), 21));
      return body;
    };
    auto gift = TapSDKManager::Instance().RedeemGiftCodeAsync(code, "anna");
    Settle();
    numbers.push_back(gift.await_resume().Number);
  }
  for (const auto& sent : {nonces, numbers}) {
    ASSERT_EQ(sent.size(), 5u);
    EXPECT_TRUE(sent[0] == sent[1] && sent[1] == sent[2]);
    EXPECT_TRUE(sent[2] != sent[3] && sent[3] != sent[4]);
  }
}

TEST_F(LostAnswersTest, AGiftCodeReportsSuccessOrItsReasonForFailure) {
  const std::tuple<std::string, bool, std::string> cases[] = {
      {R"({"success":true,"content_obj":[{"name":"1000003","number":5}]})", true, "Gift redeemed successfully."},
      {R"({"success":true,"content_obj":[{"name":"1999999","number":5}]})", false,
       "当前使用的版本过低，请下载安装最新版本"},
      {R"({"success":true,"content_obj":[{"name":"1000003","number":5},{"name":"1999999","number":5}]})", false,
       "当前使用的版本过低，请下载安装最新版本"},
      {R"({"success":true,"content_obj":[{"name":"1000003 coins","number":5}]})", false,
       "当前使用的版本过低，请下载安装最新版本"},
      {R"({"success":true,"error":7,"message":"used"})", false, "used"},
      {R"({"success":false,"error":10003})", false,
       "Gift redemption failed. API Error Code: 10003 (API success flag: false)"},
      {"null", false, "Failed to parse API success response."}};
  for (const auto& [body, isGiven, message] : cases) {
    answer = [&body](const std::string&) { return body; };
    auto gift = TapSDKManager::Instance().RedeemGiftCodeAsync("DUSK24", "anna");
    Settle();
    const GiftRedemptionResult result = gift.await_resume();
    EXPECT_EQ(result.IsSuccess, isGiven) << body;
    EXPECT_EQ(result.Message, message);
    EXPECT_EQ(result.RedeemedItems.size(), isGiven) << body;
  }
}

TEST(LeanCloudServiceTest, DatesHaveAllTheirDigits) {
  EXPECT_EQ(LeanCloudService::DateText(DateTime(2026, 7, 31, 18, 5)), "2026-07-31T18:05:00.0000000Z");
  EXPECT_EQ(LeanCloudService::DateText(DateTime(2026, 7, 31) + TimeSpan{1230}), "2026-07-31T00:00:00.0001230Z");
}

TEST(ChannelTest, ABuildThatLacksItsChannelPlaysTheDefaultOne) {
  const TestFolder folder;
  folder.Write("ChannelConfig/channel.txt", " gone\n");
  folder.Write("ChannelConfig/channel_default.json", R"({"channelName":"spare","cdnBaseUrl":"https://a.b"})");
  Content::Open(folder.path);
  ChannelUtils::Open("");
  EXPECT_EQ(ChannelUtils::GetResUrl(),
            "https://a.b/spare/" + ChannelUtils::GetVersion() + "/StreamingAssets/package/DefaultPackage");
  EXPECT_ANY_THROW(ChannelUtils::Open("gone"));
  Content::Open(ContentFolder);
  ChannelUtils::Open("");
}

// Anyone who reads a key could play as its owner.
TEST_F(LostAnswersTest, KeysAreSentOverHttpsAndReadableOnlyByTheirOwner) {
  EXPECT_TRUE(ChannelUtils::IsSafe("https://duskward.example"));
  for (const char* open : {"http://duskward.example", "http://127.0.0.1.example"})
    EXPECT_FALSE(ChannelUtils::IsSafe(open)) << open;
  TapSDKManager::Instance().Login();
  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(Path("store-account.json")).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(LostAnswersTest, ADamagedAccountFileIsKept) {
  const std::string account = R"({"openId":"7","accessToken":"token","nickname":"Fay,"avatar":""})";
  File::Write(Path("store-account.json"), account);
  TapSDKManager::Instance().Login();
  RunFrames(2);
  EXPECT_TRUE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(File::Read(Path("store-account.json")), account);
}

TEST_F(LostAnswersTest, ListenersLearnWhyThePlayerMayNotPlay) {
  TapSDKManager& store = TapSDKManager::Instance();
  std::vector<int> reasons;
  Subscription listener = store.RegisterListener([&reasons](int reason) { reasons.push_back(reason); });
  for (const int code : {500, 1100, 1200}) store.ComplianceCallback(code);
  store.UnRegisterListener(listener);
  store.ComplianceCallback(1100);
  EXPECT_EQ(reasons, std::vector({TapSDKManager::EVENT_TYPE_AGE_RESTRICT, TapSDKManager::EVENT_TYPE_NETWORK_ERROR}));
}

TEST_F(LostAnswersTest, APictureCanBeCancelledUntilTheFrameEnds) {
  static int taken;
  taken = 0;
  Store.TakePicture = [](std::string) -> Task<bool> { co_return ++taken; };
  for (const bool isCancelled : {true, false}) {
    Cancellation sharing;
    TapSDKManager::Instance().PublishScreenshotAsync("", &sharing);
    if (isCancelled) sharing.Cancel();
    RunFrames(2);
    EXPECT_EQ(taken, isCancelled ? 0 : 1);
  }
  Store.TakePicture = {};
}

TEST(StorePlatformTest, NoticesComeInSeveralForms) {
  const std::pair<const char*, bool> cases[] = {{"3", true},
                                                {"0", false},
                                                {R"({"hasNotice":true})", true},
                                                {R"({"hasNotice":"False","count":5})", false},
                                                {R"({"hasNotice":"maybe","count":"2"})", true},
                                                {"", false},
                                                {"<html>", false}};
  for (auto& [report, isNew] : cases) EXPECT_EQ(TapSDKManager::ParseMomentNoticeHasNew(report), isNew) << report;
}

TEST(StorePlatformTest, EventsReachThePhoneAsOneText) {
  static std::string told;
  Platform.AnalyticsCustom = [](const std::string& name, const std::string* data) {
    told = name + ":" + (data ? *data : "none");
  };
  ForwardEvent("Any", {{"a", 1}, {"b", true}, {"c", "x"}});
  EXPECT_EQ(told, "Any:a,1,b,True,c,x");
  ForwardEvent("Any", {});
  EXPECT_EQ(told, "Any:none");
  Platform = {};
}
