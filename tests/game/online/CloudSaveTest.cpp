// One player on several devices: whatever was played goes on, or can be had back.
#include "game/online/LeanCloudSaveManager.h"
#include "game/online/SavedGame.h"
#include "tests/game/online/OnlineFixture.h"

namespace {
const std::string This = "UIConfirmDialog/center/m_btnOk", Other = "UIConfirmDialog/center/m_btnCancel";

std::string Game(int stage) {  // that has won 1-`stage`; 0 for none
  if (stage == 0) return "{}";
  return R"({"stage":{"LastFinishNormalStageInfo":{"ChapterNo":1,"StageType":1,"StageNo":)" + std::to_string(stage) +
         "}}}";
}
int StageOf(const std::string& document) {
  return Json::Parse(document)["stage"]["LastFinishNormalStageInfo"].Get("StageNo", 0);
}

struct CloudSaveTest : OnlineFixture {
  CloudSaveTest() {
    File::Write(GameSaveStore::folder + "/store-account.json", R"({"openId":"7","accessToken":"token"})");
    answer = [this](const std::string& request) { return Answer(request); };
  }
  ~CloudSaveTest() override { LeanCloudSaveManager::Instance().Release(); }

  std::string Answer(const std::string& request) {
    if (request.find("/classes/GameData") == request.npos)
      return R"({"objectId":"anna","sessionToken":"session","shortId":"1"})";
    if (request.starts_with("GET")) {
      if (version == 0) return R"({"results":[]})";
      const Json copy = Json::Object{{"objectId", "copy"}, {"version", version}, {"dataVer", 8}, {"data", data}};
      return Json(Json::Object{{"results", Json::Array{copy}}}).Write();
    }
    const std::string condition = "%24lt%22%3a";  // "$lt":
    const size_t limit = request.find(condition);
    if (limit != request.npos && version >= std::stoi(request.substr(limit + condition.size())))
      return R"({"code":305,"error":"There is a newer save."})";
    const Json copy = Json::Parse(request.substr(request.find("\r\n\r\n") + 4));
    version = copy.Get("version", 0);
    data = copy.Get("data", "");
    return R"({"objectId":"copy"})";
  }
  static void Have(const std::string& document, int ofVersion) {  // on this device
    GameData::Release();
    GameSaveStore::SetJsonRoot(document);
    GameSaveStore::SetInt("version", ofVersion, false);
  }
  static void StartAgain() {
    LeanCloudSaveManager::Instance().Release();
    while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
    ChangeScene();
  }
  static void ChangeScene() {
    LeanCloudSaveManager::Instance().DecideBetweenCopies();
    Seconds(0.5);
    Settle();
    Save();
  }
  static void Choose(const std::string& button) {
    Tap(button);
    Seconds(0.5);
    Settle();
  }
  void MeetEveningOf(const std::string& device) {  // which has won 1-5, and this one 1-2: the player is asked
    Json there = Json::Parse(Game(5));
    there["uploads"][device] = MarkOfGame(Game(5));
    data = there.Write();
    version = 30;
    Have(Game(2), 20);
    StartAgain();
  }
  static int Stage() { return Stages().LastFinishNormalStageInfo.StageNo; }

  int version = 0;  // of the copy in the cloud
  std::string data;
};

TEST_F(CloudSaveTest, WhatHasGoneOnWins) {
  struct Case {
    const char* what;
    int here, common, there, thereVersion;
    int next;  // 0: the player is asked
    int commonVersion = 1;
  };
  for (const Case& c :
       {Case{"played elsewhere", 1, 1, 2, 5, 2}, Case{"played elsewhere, left open here", 1, 1, 2, 500, 2},
        Case{"played here", 2, 1, 1, 5, 2}, Case{"a new device", 0, 0, 2, 5, 2},
        Case{"the file here is lost", 0, 2, 2, 500, 2}, Case{"an older file here", 1, 2, 2, 500, 2},
        Case{"the server has lost the save", 2, 2, 0, 500, 2}, Case{"played on both", 2, 1, 3, 5, 0},
        Case{"the server holds an old backup", 2, 2, 1, 5, 0, 20}}) {
    SCOPED_TRACE(c.what);
    Have(Game(c.here), 20);
    Preferences.Set("cloud_sent_anna", "");
    Preferences.Set("cloud_common_anna", MarkOfGame(Game(c.common)));
    Preferences.Set("cloud_version_anna", c.commonVersion);
    data = Game(c.there);
    version = c.thereVersion;
    StartAgain();
    EXPECT_EQ(IsOpen("UIConfirmDialog"), c.next == 0);
    if (c.next == 0) continue;
    EXPECT_EQ(Stage(), c.next);
    EXPECT_EQ(StageOf(data), c.next);
  }
}

TEST_F(CloudSaveTest, OfTwoEveningsThePlayerChoosesAndMayThinkAgain) {
  Have(Game(1), 20);
  StartAgain();
  EXPECT_EQ(StageOf(data), 1);
  data = Game(5);  // another device, while this one plays on
  version += 3;
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  Stages().SaveData();
  RunFrames(3);
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  EXPECT_EQ(StageOf(data), 5);
  EXPECT_EQ(Stage(), 2);
  ChangeScene();
  Choose(Other);
  EXPECT_EQ(Stage(), 5);
  StartAgain();
  Choose(Other);
  EXPECT_EQ(Stage(), 2);
  EXPECT_EQ(StageOf(data), 2);
  StartAgain();
  Choose(This);
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
}

TEST_F(CloudSaveTest, AnUploadWhoseAnswerGotLostIsNoOtherDevice) {
  Have(Game(1), 20);
  StartAgain();
  answer = [this](const std::string& request) {
    Answer(request);
    return "<html>Welcome to the hotel";
  };
  Wallet().AddRes(ResType::Soul, 7);
  RunFrames(3);
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  answer = [this](const std::string& request) { return Answer(request); };
  Wallet().AddRes(ResType::Soul, 7);
  RunFrames(3);
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
}

// The program is killed before the file has the game that goes on from now.
TEST_F(CloudSaveTest, ADecisionCountsWhenTheFileHasIt) {
  Have(Game(3), 7);  // played offline
  Save();
  Quit();
  for (int start = 0; start < 2; start++) {
    Start("anna");
    while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
    answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
    LeanCloudSaveManager::Instance().DecideBetweenCopies();
    EXPECT_EQ(Stage(), 3);
    Kill();
    answer = [this](const std::string& request) { return Answer(request); };
  }
}

TEST_F(CloudSaveTest, WhoGoesOnWithAnEveningIsNotAskedWhichOne) {
  Have(Game(2), 25);  // on another device
  StartUp();
  Seconds(5);
  Save();
  data = GameSaveStore::GetJsonRoot();
  version = 30;
  Have(Game(1), 20);
  Preferences.Set("cloud_common_anna", MarkOfGame(Game(1)));
  LeanCloudSaveManager::Instance().Release();
  while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
  LeanCloudSaveManager::Instance().DecideBetweenCopies();
  EXPECT_EQ(Stage(), 2);
  Wallet().AddRes(ResType::Soul, 7);  // found in the battle that the other device has left
  Seconds(0.5);
  Save();
  Seconds(0.1);
  Kill();
  Start();
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
}

TEST_F(CloudSaveTest, WhatWasChosenIsAskedNowhereAgain) {
  MeetEveningOf("laptop");
  answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
  Choose(This);
  answer = [this](const std::string& request) { return Answer(request); };
  EXPECT_EQ(StageOf(data), 5);
  StartAgain();
  Choose(This);  // he may think again once
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
  EXPECT_EQ(StageOf(data), 2);
  Have(Game(5), 30);  // on the laptop, which was left before its upload was answered
  for (const char* remembered : {"cloud_common_anna", "cloud_sent_anna", "other_game_anna"})
    Preferences.Set(remembered, "");
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
}

// The laptop has the game that was chosen here, when the player thinks again.
TEST_F(CloudSaveTest, AGameThatWasLeftBehindMayComeBack) {
  MeetEveningOf("phone");
  Choose(This);
  Json laptop = Json::Parse(data);
  const std::string common = MarkOfGame(data);
  const int commonVersion = version;
  StartAgain();
  Choose(Other);
  ASSERT_EQ(StageOf(data), 5);
  laptop["uploads"]["phone"] = MarkOfGame(data);  // with what this version has added
  for (const int stage : {2, 3}) {                // 3: has played on
    SCOPED_TRACE(stage);
    laptop["stage"]["LastFinishNormalStageInfo"]["StageNo"] = stage;
    Have(laptop.Write(), 500);
    for (const char* remembered : {"cloud_sent_anna", "other_game_anna"}) Preferences.Set(remembered, "");
    Preferences.Set("cloud_common_anna", common);
    Preferences.Set("cloud_version_anna", commonVersion);
    StartAgain();
    EXPECT_EQ(IsOpen("UIConfirmDialog"), stage == 3);
    EXPECT_EQ(Stage(), stage == 3 ? 3 : 5);
    EXPECT_EQ(StageOf(data), 5);
  }
}

TEST_F(CloudSaveTest, WhoPlaysAloneIsNotAskedAfterAnUpdateThatChangesMarks) {
  Json there = Json::Parse(Game(1));
  there["uploads"]["phone"] = "older";
  data = there.Write();
  version = 20;
  Have(Game(2), 20);
  Preferences.Set("cloud_common_anna", "older");
  Preferences.Set("cloud_version_anna", 20);
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, AnEveningWithoutANetworkOutlivesALookAtAnotherDevice) {
  Have(Game(1), 20);
  StartAgain();
  answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  Stages().SaveData();
  RunFrames(3);
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  answer = [this](const std::string& request) { return Answer(request); };
  version += 50;  // the other device has sent the same game again
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
  EXPECT_EQ(StageOf(data), 2);
}

// The answer to the upload at the end comes too late for this device to remember anything.
TEST_F(CloudSaveTest, WhoHasPlayedElsewhereSinceHeLeftIsNotAskedWhichEvening) {
  Have(Game(1), 20);
  Save();
  Quit();
  Start();
  StartAgain();
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  Stages().SaveData();
  Quit();
  ASSERT_EQ(StageOf(data), 2);
  Json elsewhere = Json::Parse(data);
  elsewhere["stage"]["LastFinishNormalStageInfo"]["StageNo"] = 3;
  data = elsewhere.Write();
  version += 5;
  Start();
  StartAgain();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 3);
}

TEST_F(CloudSaveTest, NobodyGoesOnWithTheGameOfAnother) {
  for (const std::string& there : {Game(4), std::string(R"({"stage)")}) {
    Have(Game(2), 20);
    GameSaveStore::SetUserId("ben");
    data = there;
    version = 5;
    StartAgain();
    EXPECT_EQ(Stage(), there == Game(4) ? 4 : 0);
    EXPECT_EQ(GameSaveStore::GetUserId(), "anna");
  }
}

// Ben has signed in at the store of this device, and the server is away.
TEST_F(CloudSaveTest, NobodyPlaysOfflineAsAnother) {
  AuthManager::Instance().AutoLogin();
  Settle();
  answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
  for (const auto& [account, mayPlay] : {std::pair("7", true), std::pair("8", false)}) {
    SCOPED_TRACE(account);
    File::Write(GameSaveStore::folder + "/store-account.json",
                Json(Json::Object{{"openId", account}, {"accessToken", "token"}}).Write());
    AuthManager::Instance().Release();
    AuthManager::Instance().SignIn();
    Settle();
    Seconds(0.5);
    ASSERT_TRUE(IsOpen("UIConfirmDialog"));
    EXPECT_EQ(World::Find(Other)->IsActiveInTree(), mayPlay);
    Tap(This);
    Windows::CloseAll();
  }
}

// The server forgets a session when the player has signed in often elsewhere.
TEST_F(CloudSaveTest, AGameThatIsLeftOpenForDaysSignsInAgain) {
  Have(Game(1), 20);
  StartAgain();
  std::string session = "another";
  answer = [&, this](const std::string& request) -> std::string {
    if (request.find("/classes/GameData") == request.npos)
      return R"({"objectId":"anna","shortId":"1","sessionToken":")" + session + "\"}";
    return request.find("X-LC-Session: " + session) == request.npos ? R"({"code":211,"error":"Sign in first."})"
                                                                    : Answer(request);
  };
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  Stages().SaveData();
  for (int i = 0; i < 3; i++) Seconds(181), Settle();
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, WhoLeavesFindsHisGameElsewhere) {
  Have(Game(1), 20);
  StartAgain();
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  Stages().SaveData();
  FrameHook::Call(FrameHook::Pause);
  EXPECT_EQ(StageOf(data), 2);
  Quit();
  EXPECT_EQ(StageOf(data), 2);
}

// Days, energy and daily tickets come by themselves, and the points of a day go. The island shows what was won.
TEST_F(CloudSaveTest, ANewDayIsNoOtherGame) {
  Have(Game(1), 20);
  StartUp();
  Wallet().AddRes(ResType::ExpDaily, 30);
  Stages().SetStageState(1, 1, StageType::Normal, StageState::Finishing, true);
  Seconds(5);
  Save();
  const std::string before = MarkOfGame(GameSaveStore::GetJsonRoot());
  Calendar::Skip({TimeSpan::PerDay});
  Seconds(70);
  Stages().SetStageState(1, 1, StageType::Normal, StageState::Finished, true);
  Save();
  EXPECT_EQ(MarkOfGame(GameSaveStore::GetJsonRoot()), before);
  Wallet().AddRes(ResType::Soul, 1);
  Save();
  EXPECT_NE(MarkOfGame(GameSaveStore::GetJsonRoot()), before);
}
}  // namespace
