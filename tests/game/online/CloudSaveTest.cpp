// One player on several devices: all progress goes on, or can be restored.
#include <random>
#include <set>

#include "game/common/CloudBackend.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/Shop.h"
#include "game/online/GameHistory.h"
#include "game/online/LeanCloudSaveManager.h"
#include "game/online/SavedGame.h"
#include "game/save/SaveFile.h"
#include "game/screens/common/Buying.h"
#include "tests/game/online/OnlineFixture.h"

namespace {
const std::string This = "UIConfirmDialog/center/m_btnOk", Other = "UIConfirmDialog/center/m_btnCancel";

// A save that has won 1-`stage`, 0 for none. Each letter of its history is a run of the program that changed it.
std::string Game(int stage, const std::string& history = "") {
  if (stage == 0) return "{}";
  Json game;
  game["stage"]["LastFinishNormalStageInfo"] = Json::Object{{"ChapterNo", 1}, {"StageType", 1}, {"StageNo", stage}};
  GameHistory past{.mark = ProgressChecksum(game.Write())};
  for (const char run : history) past.Add({run}, 1);
  game[GameHistory::Member] = ToJson(past);
  return game.Write();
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
      const Json copy = Json::Object{{"objectId", "copy"}, {"version", version}, {"dataVer", dataVer}, {"data", data}};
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
  static void SetLocalSave(const std::string& document, int ofVersion) {  // on this device
    GameData::Release();
    GameSaveStore::SetJsonRoot(document);
    GameSaveStore::SetInt("version", ofVersion, false);
  }
  static void Restart() {
    LeanCloudSaveManager::Instance().Release();
    while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
    ChangeScene();
  }
  static void ChangeScene() {
    LeanCloudSaveManager::Instance().ResolveSaveConflict();
    Seconds(0.5);
    Settle();
    Save();
  }
  static void Choose(const std::string& button) {
    Tap(button);
    Seconds(0.5);
    Settle();
  }
  void MeetOtherEvening() {  // the cloud's save has won 1-5, this one 1-2: the player is asked
    data = Game(5, "ab");
    version = 30;
    SetLocalSave(Game(2, "ac"), 20);
    Restart();
  }
  void AnswerOnlyTheSignIn() {
    answer = [this](const std::string& request) {
      return request.find("/classes/") == request.npos ? Answer(request) : "<html>Welcome to the hotel";
    };
  }
  void BeginWithoutTheCloud() {  // which has the game of this device, but does not answer
    SetLocalSave(Game(1), 20);
    Restart();
    AnswerOnlyTheSignIn();
    Restart();
  }
  void SignInWithoutTheCloudAfterPlayingOffline() {  // up to 1-3
    SetLocalSave(Game(3), 7);
    Save();
    Quit();
    Start("anna");
    AnswerOnlyTheSignIn();
    Restart();
  }
  static void Win(int stage) {
    Stages().LastFinishNormalStageInfo.StageNo = stage;
    Stages().SaveData();
  }
  static int Stage() { return Stages().LastFinishNormalStageInfo.StageNo; }

  int version = 0, dataVer = GameData::DataVer;  // of the copy in the cloud
  std::string data;
};

TEST_F(CloudSaveTest, TheSaveThatContinuesTheOtherWins) {
  struct Case {
    const char* what;
    std::string here, there;
    int thereVersion;  // 20 here
    int next;          // 0: the player is asked
  };
  for (const Case& c : {Case{"played elsewhere, left open here", Game(1, "a"), Game(2, "ab"), 5, 2},
                        Case{"played elsewhere", Game(1, "a"), Game(2, "ab"), 500, 2},
                        Case{"played here", Game(2, "ab"), Game(1, "a"), 5, 2},
                        Case{"played here, looked at elsewhere", Game(2, "ab"), Game(1, "a"), 500, 2},
                        Case{"gone back elsewhere to an older game", Game(2, "ab"), Game(1, "abc"), 5, 1},
                        Case{"a new device, or its file is lost", Game(0), Game(2, "ab"), 500, 2},
                        Case{"the server has lost the save", Game(2, "ab"), Game(0), 500, 2},
                        Case{"the same game of an older version", Game(2), Game(2), 5, 2},
                        Case{"played on both", Game(2, "ab"), Game(3, "ac"), 5, 0},
                        Case{"two games of an older version", Game(2), Game(3), 5, 0}}) {
    SCOPED_TRACE(c.what);
    SetLocalSave(c.here, 20);
    data = c.there;
    version = c.thereVersion;
    Restart();
    EXPECT_EQ(IsOpen("UIConfirmDialog"), c.next == 0);
    if (c.next == 0) continue;
    EXPECT_EQ(Stage(), c.next);
    EXPECT_EQ(StageOf(data), c.next);
  }
}

TEST_F(CloudSaveTest, TheSaveOfANewerGameIsNeitherOpenedNorReplaced) {  // this one would drop its new fields
  SetLocalSave(Game(1, "a"), 20);
  data = Game(2, "ab");
  version = 500;
  dataVer++;
  Restart();
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  EXPECT_FALSE(LeanCloudSaveManager::Instance().IsVersionCheckSuccess());
  EXPECT_EQ(Stage(), 1);
  EXPECT_EQ(data, Game(2, "ab"));
}

// The other device was updated while this one, left open, had no answer from the cloud.
TEST_F(CloudSaveTest, AnOpenGameDoesNotReplaceTheSaveOfANewerOne) {
  SetLocalSave(Game(1), 20);
  Restart();
  const std::string uploaded = data;
  dataVer++;
  for (const bool isOnline : {false, true}) {
    answer = [=, this](const std::string& request) {
      return isOnline ? Answer(request) : "<html>Welcome to the hotel";
    };
    Wallet().AddRes(ResType::Soul, 7);
    RunFrames(3);
    LeanCloudSaveManager::Instance().SaveToCloud(true);
    Settle();
  }
  EXPECT_EQ(data, uploaded);
}

TEST_F(CloudSaveTest, OfTwoConflictingSavesThePlayerChoosesOnce) {
  SetLocalSave(Game(1), 20);
  Restart();
  EXPECT_EQ(StageOf(data), 1);
  data = Game(5);  // another device, while this one plays on
  version += 3;
  Win(2);
  RunFrames(3);
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  EXPECT_EQ(StageOf(data), 5);
  EXPECT_EQ(Stage(), 2);
  ChangeScene();
  Choose(Other);
  EXPECT_EQ(Stage(), 5);
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 5);
}

TEST_F(CloudSaveTest, PurchasesAreKeptWhicheverSaveIsChosen) {
  Json other = Json::Parse(Game(5, "ab"));
  other["purchase"]["PaidProducts"] = Json::Object{{"trade", "tokens_1"}, {"other trade", "pass_1"}};
  other["purchase"]["Gifts"]["gift-1"] = Json::Array{Json::Object{{"itemId", 1000003}, {"count", 7}}};
  other["leaderboard"]["HistoricalSeasons"]["tower_1"] = Json::Object{{"seasonId", 1}, {"isClaimAsked", true}};
  for (const std::string& button : {This, Other}) {
    const bool isBoughtThere = button == This;
    data = isBoughtThere ? other.Write() : Game(2, "ac");
    version = 30;
    SetLocalSave(isBoughtThere ? Game(2, "ac") : other.Write(), 20);
    Restart();
    Choose(button);
    EXPECT_EQ(Stage(), 2);
    EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), 100 + 396 + 7);
    EXPECT_TRUE(BattlePass().IsTrackOpen(2));
    const HistoricalSeasonData* season = Leaderboards().GetHistoricalSeasonData("tower", 1);
    EXPECT_TRUE(season && season->isClaimAsked);
  }
}

// Also between two seasons of the stairs, when purchases for them have to wait.
TEST_F(CloudSaveTest, EveryProductPaidForSurvivesASwitchOfSaves) {
  static int sales;  // reported to the operators
  sales = 0;
  const auto real = LogEvent.Get();
  LogEvent.Set([](const std::string& event, const Json::Object&) { sales += event == "Purchased"; });
  const int64_t end = Activities().GetCurrentActivityInfo("tower")->ProduceEnd;
  for (const bool isBetween : {false, true}) {
    if (isBetween) Calendar::Skip({(end - ActivityData::GetServerNowUtcSec()) * TimeSpan::PerSecond});
    Json other = Json::Parse(Game(5, "ab"));
    std::vector<std::string> sold;
    for (const Config::IapProduct& product : Tables::TbIapProduct.DataList())
      if (product.Price > 0) sold.push_back(product.ProductId);
    for (const std::string& product : sold) other["purchase"]["PaidProducts"]["trade of " + product] = product;
    data = Game(2, "ac");
    version = 30;
    SetLocalSave(other.Write(), 20);
    Restart();
    Choose(Other);
    EXPECT_EQ(Purchases().IsPurchased("stairs_double"), !isBetween);
    if (isBetween) Calendar::Skip({2 * TimeSpan::PerDay});
    RunFrames(100);
    for (int island = 0; island < 2; island++) Finish(DeliverPaid());
    EXPECT_THAT(Purchases().PurchasedProductList, testing::UnorderedElementsAreArray(sold));
  }
  LogEvent.Set(real);
  EXPECT_EQ(sales, 0);
}

// Otherwise a game that was killed would take the cloud's copy for that of another device.
TEST_F(CloudSaveTest, TheFileIsWrittenBeforeAnUpload) {
  SetLocalSave(Game(1), 20);
  Save();
  Quit();
  Start();
  Restart();
  std::atomic<int> uploads = 0, known = 0;
  answer = [&, this](const std::string& request) {
    const std::string before = data, body = Answer(request);
    if (data != before) {
      const std::string file = SaveFile::Decode(File::Read(Path("GameSave.dat")), "testUser");
      known += GameHistory::Of(file).Contains(GameHistory::Of(data));
      uploads++;
    }
    return body;
  };
  File::beforeStep = [](File::WriteStep) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return true;
  };
  for (const FrameHook::Step step : {FrameHook::Update, FrameHook::Pause, FrameHook::Quit}) {
    const int before = uploads;
    Wallet().AddRes(ResType::Soul, 7);
    if (step == FrameHook::Update) LeanCloudSaveManager::Instance().SaveToCloud(true);
    if (step == FrameHook::Pause) FrameHook::Call(step);
    if (step == FrameHook::Quit) Quit();
    for (int i = 0; i < 50'000 && uploads == before; i++) {  // at least 10 s
      RunFrames();
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    EXPECT_EQ(known, before + 1) << step;
    Settle();
  }
}

TEST_F(CloudSaveTest, AnUploadWithALostAnswerIsNotTakenForAnotherDevice) {
  SetLocalSave(Game(1), 20);
  Restart();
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
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
}

// The program is killed before the chosen game is in the file.
TEST_F(CloudSaveTest, AnUnsavedDecisionIsMadeAgainAtTheNextStart) {
  SetLocalSave(Game(3), 7);  // played offline
  Save();
  Quit();
  for (int start = 0; start < 2; start++) {
    Start("anna");
    while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
    answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
    File::beforeStep = [](File::WriteStep) { return false; };
    LeanCloudSaveManager::Instance().ResolveSaveConflict();
    EXPECT_EQ(Stage(), 3);
    Kill();
    File::beforeStep = nullptr;
    answer = [this](const std::string& request) { return Answer(request); };
  }
}

TEST_F(CloudSaveTest, AGamePlayedOfflineGoesOnAtAFirstSignInWithoutAnAnswer) {
  SignInWithoutTheCloudAfterPlayingOffline();
  EXPECT_EQ(Stage(), 3);
  answer = [this](const std::string& request) { return Answer(request); };
  Seconds(61);
  Settle();
  ChangeScene();
  EXPECT_EQ(StageOf(data), 3);
}

TEST_F(CloudSaveTest, AGamePlayedOfflineGoesOnAfterASignInWithoutAWin) {
  Quit();
  Start("anna");
  Restart();
  Quit();
  Start();
  SignInWithoutTheCloudAfterPlayingOffline();
  EXPECT_EQ(Stage(), 3);
}

TEST_F(CloudSaveTest, TakingOverTheCloudSaveAsksNothingAtTheNextStart) {
  SetLocalSave(Game(2, "ab"), 25);  // on another device
  StartUp();
  Seconds(5);
  Save();
  data = GameSaveStore::GetJsonRoot();
  version = 30;
  SetLocalSave(Game(1, "a"), 20);
  LeanCloudSaveManager::Instance().Release();
  while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
  LeanCloudSaveManager::Instance().ResolveSaveConflict();
  EXPECT_EQ(Stage(), 2);
  Wallet().AddRes(ResType::Soul, 7);  // found in the battle that the other device has left
  Seconds(0.5);
  Save();
  Seconds(0.1);
  Kill();
  Start();
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
}

TEST_F(CloudSaveTest, AFinalChoiceIsNotAskedForOnTheOtherDevice) {
  MeetOtherEvening();
  answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
  Choose(This);
  answer = [this](const std::string& request) { return Answer(request); };
  EXPECT_EQ(StageOf(data), 5);
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
  EXPECT_EQ(StageOf(data), 2);
  SetLocalSave(Game(5, "ab"), 30);  // on the other device
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
}

TEST_F(CloudSaveTest, ASaveChosenOnAnotherDeviceGoesOnWithoutAQuestion) {
  MeetOtherEvening();
  Choose(Other);
  SetLocalSave(Game(6, "abd"), 30);  // the other device has played on meanwhile
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 6);
}

TEST_F(CloudSaveTest, AnUpdateThatChangesMarksAsksNothingOnASingleDevice) {
  const auto older = [](int stage) {
    Json game = Json::Parse(Game(stage, "a"));
    game[GameHistory::Member]["mark"] = "older";
    return game.Write();
  };
  data = older(1);
  version = 20;
  SetLocalSave(older(2), 20);
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, OfflineProgressWinsOverAnUnchangedSaveOfAnotherDevice) {
  SetLocalSave(Game(1), 20);
  Restart();
  answer = [](const std::string&) { return "<html>Welcome to the hotel"; };
  Win(2);
  RunFrames(3);
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  Settle();
  answer = [this](const std::string& request) { return Answer(request); };
  version += 50;  // the other device has sent the same game again
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 2);
  EXPECT_EQ(StageOf(data), 2);
}

// The last upload is answered while the game quits, too late for this device to note it.
TEST_F(CloudSaveTest, ProgressMadeElsewhereAfterQuittingIsTakenWithoutAQuestion) {
  SetLocalSave(Game(1), 20);
  Save();
  Quit();
  Start();
  Restart();
  Win(2);
  Quit();
  ASSERT_EQ(StageOf(data), 2);
  Json elsewhere = Json::Parse(data);
  elsewhere["stage"]["LastFinishNormalStageInfo"]["StageNo"] = 3;
  elsewhere[GameHistory::Member]["changes"]["elsewhere"] = 1;
  data = elsewhere.Write();
  version += 5;
  Start();
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 3);
}

TEST_F(CloudSaveTest, TheSaveOfAnotherUserIsNotContinued) {
  for (const std::string& there : {Game(4), std::string(R"({"stage)")}) {
    SetLocalSave(Game(2), 20);
    GameSaveStore::SetUserId("ben");
    data = there;
    version = 5;
    Restart();
    EXPECT_EQ(Stage(), there == Game(4) ? 4 : 0);
    EXPECT_EQ(GameSaveStore::GetUserId(), "anna");
  }
}

// Account 8 has signed in to the store on this device, but never to the server, which is down now.
TEST_F(CloudSaveTest, OnlyAnAccountThatHasSignedInBeforeMayPlayOffline) {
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

// Random weeks with one to three devices. Each evening leaves its number in the save, so that a missing one shows.
TEST_F(CloudSaveTest, RandomPlayOnSeveralDevicesLosesNoWantedProgress) {
  using Evenings = std::set<std::string>;
  const auto in = [](const std::string& document) {
    const Json game = Json::Parse(document);
    Evenings evenings;
    for (const auto& [evening, yes] : game["evenings"].Members()) evenings.insert(evening);
    return evenings;
  };
  const auto without = [](const Evenings& all, const Evenings& some) {
    Evenings rest;
    std::ranges::set_difference(all, some, std::inserter(rest, rest.end()));
    return rest;
  };
  struct Device {
    std::string game = "{}";
    int version = 0;
  };
  for (unsigned week = 1; week <= 4; week++) {
    std::mt19937 dice(week);
    const auto one = [&](unsigned of) { return dice() % of == 0; };
    std::vector<Device> devices(1 + week % 3);
    Evenings unwanted;
    data = "{}";
    version = 0;
    for (int evening = 1; evening <= 20 && !HasFailure(); evening++) {
      SCOPED_TRACE(testing::Message() << "week " << week << ", evening " << evening);
      Device& device = devices[dice() % devices.size()];
      SetLocalSave(device.game, device.version);
      const Evenings cloud = in(data);
      const bool isOnline = !one(4);
      answer = [&, this](const std::string& request) {
        const bool isSave = request.find("/classes/GameData") != request.npos;
        const std::string body = isOnline || !isSave ? Answer(request) : "";
        return isSave && (!isOnline || one(6)) ? "<html>Welcome to the hotel"
                                               : body;  // it may have arrived all the same
      };
      Restart();
      EXPECT_FALSE(IsOpen("UIConfirmDialog") && devices.size() == 1);
      if (IsOpen("UIConfirmDialog")) {
        unwanted.merge(in(GameSaveStore::GetJsonRoot()));
        unwanted.merge(Evenings(cloud));
        Choose(one(2) ? This : Other);
        unwanted = without(unwanted, in(GameSaveStore::GetJsonRoot()));
      }
      Evenings now = in(GameSaveStore::GetJsonRoot());
      EXPECT_THAT(without(without(in(device.game), now), unwanted), testing::IsEmpty());
      if (!one(4)) {  // plays, and does not only look
        Json played = GameSaveStore::GetJsonData("evenings");
        played[std::to_string(evening)] = true;
        GameSaveStore::SetJsonData("evenings", played.Write(), true);
        Stages().LastFinishNormalStageInfo = {.ChapterNo = 1, .StageNo = evening, .StageType = StageType::Normal};
        Stages().SaveData();
        RunFrames(3);
        LeanCloudSaveManager::Instance().SaveToCloud(true);
        Settle();
      }
      EXPECT_THAT(without(without(cloud, in(data)), unwanted), testing::IsEmpty());
      if (devices.size() > 1 && one(8)) continue;  // killed before the file has it
      device.game = GameSaveStore::GetJsonRoot();
      device.version = GameSaveStore::GetVersion();
    }
  }
}

// The server forgets a session when the player has signed in often elsewhere.
TEST_F(CloudSaveTest, AGameThatIsLeftOpenForDaysSignsInAgain) {
  SetLocalSave(Game(1), 20);
  Restart();
  std::string session = "another";
  answer = [&, this](const std::string& request) -> std::string {
    if (request.find("/classes/GameData") == request.npos)
      return R"({"objectId":"anna","shortId":"1","sessionToken":")" + session + "\"}";
    return request.find("X-LC-Session: " + session) == request.npos ? R"({"code":211,"error":"Sign in first."})"
                                                                    : Answer(request);
  };
  Win(2);
  for (int i = 0; i < 3; i++) Seconds(181), Settle();
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, AGameStartedOfflineIsUploadedOnceTheNetworkIsBack) {
  BeginWithoutTheCloud();
  Win(2);
  answer = [this](const std::string& request) { return Answer(request); };
  Seconds(61);
  Settle();
  FrameHook::Call(FrameHook::Pause);
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, APauseDuringLoadingKeepsTheOtherSave) {
  data = Game(5, "ab");
  version = 30;
  SetLocalSave(Game(2, "ac"), 20);
  LeanCloudSaveManager::Instance().Release();
  while (!LeanCloudSaveManager::Instance().IsCloudSyncFinished()) Settle();
  FrameHook::Call(FrameHook::Pause);
  Settle();
  ChangeScene();
  EXPECT_TRUE(IsOpen("UIConfirmDialog"));
}

// The first request to the cloud takes long: its answer comes while an upload waits for the file.
TEST_F(CloudSaveTest, ALateAnswerDoesNotOverwriteProgressOfAnotherDevice) {
  BeginWithoutTheCloud();
  std::atomic<int> looks = 0;
  std::atomic<bool> isOnItsWay = true;
  answer = [&, this](const std::string& request) {
    if (request.starts_with("GET") && looks++ == 0)
      while (isOnItsWay) std::this_thread::yield();
    return Answer(request);
  };
  Seconds(61);
  while (looks == 0) RunFrames();
  FrameHook::Call(FrameHook::Pause);  // asks the cloud again
  RunFrames(3);
  data = Game(5, "ab");  // played elsewhere
  version += 3;
  Win(2);
  File::beforeStep = [](File::WriteStep) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return true;
  };
  LeanCloudSaveManager::Instance().SaveToCloud(true);
  isOnItsWay = false;
  std::this_thread::sleep_for(std::chrono::milliseconds(10));
  Settle();
  EXPECT_EQ(StageOf(data), 5);
}

TEST_F(CloudSaveTest, PausingUploadsTheLatestSaveAndQuittingKeepsIt) {
  SetLocalSave(Game(1), 20);
  Restart();
  Win(2);
  LeanCloudSaveManager::Instance().SaveToCloud(true);  // still waits for the file
  FrameHook::Call(FrameHook::Pause);
  EXPECT_EQ(StageOf(data), 2);
  Quit();
  EXPECT_EQ(StageOf(data), 2);
}

TEST_F(CloudSaveTest, QuittingWithAFullDiskUploadsAndTheNextStartContinuesFromThere) {
  SetLocalSave(Game(1), 20);
  Restart();
  Quit();
  Start();
  Restart();
  Win(2);
  Save();
  Win(3);
  File::beforeStep = [](File::WriteStep) { return false; };
  Quit();
  File::beforeStep = nullptr;
  EXPECT_EQ(StageOf(data), 3);
  Start();
  Restart();
  EXPECT_FALSE(IsOpen("UIConfirmDialog"));
  EXPECT_EQ(Stage(), 3);
}

// Not progress: a new day with its energy, tickets and expired points, wins that the island shows, and a look at new
// items.
TEST_F(CloudSaveTest, ANewDayDoesNotCountAsProgress) {
  SetLocalSave(Game(1), 20);
  StartUp();
  Wallet().AddRes(ResType::ExpDaily, 30);
  Stages().SetStageState(1, 1, StageType::Normal, StageState::Finishing, true);
  const std::vector<ItemReward> found = Bag().GetRewards(std::vector<ItemReward>{{21500340, 1}, {1300003, 1}});
  Seconds(5);
  Save();
  const std::string before = ProgressChecksum(GameSaveStore::GetJsonRoot());
  Calendar::Skip({TimeSpan::PerDay});
  Seconds(70);
  Stages().SetStageState(1, 1, StageType::Normal, StageState::Finished, true);
  Bag().SetEquipOld(found.at(0).itemId);
  Bag().SaveDataIfDirty();
  Skins().RemoveFromNewSkins(ItemType::Skin, found.at(1).itemId, true);
  Save();
  EXPECT_EQ(ProgressChecksum(GameSaveStore::GetJsonRoot()), before);
  Wallet().AddRes(ResType::Soul, 1);
  Save();
  const std::string richer = ProgressChecksum(GameSaveStore::GetJsonRoot());
  EXPECT_NE(richer, before);
  Bag().GetRewards(std::vector<ItemReward>{{21500340, 1}});
  Save();
  EXPECT_NE(ProgressChecksum(GameSaveStore::GetJsonRoot()), richer);
}
}  // namespace
