#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "base/Crypto.h"
#include "base/Json.h"
#include "base/Preferences.h"
#include "base/Worker.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "framework/Localization.h"
#include "game/app/LauncherProcedures.h"
#include "game/app/LoadText.h"
#include "game/app/ResourcePackage.h"
#include "game/app/StartGame.h"
#include "game/app/UILoadTip.h"
#include "game/common/GameStart.h"
#include "game/config/ConfigSystem.h"
#include "game/config/GlobalConfig.h"
#include "game/save/GameSaveStore.h"
#include "tests/Folders.h"
#include "tests/TestFolder.h"
#include "tests/engine/LocalServer.h"
#include "ui/Label.h"
#include "ui/Pointer.h"

namespace {
constexpr char Lantern[] = "- UILoading\n  - lantern\n";
constexpr char Confirm[] = "UILoadTip/BgImage/Group/m_btnUpdate";
constexpr char Decline[] = "UILoadTip/BgImage/Group/m_btnIgnore";

// A phone with the released game, and a server with a newer version. The game itself does not start.
struct LauncherTest : testing::Test {
  TestFolder phone;
  std::map<std::string, std::string> files;  // by their path on the server
  bool isOnline = true;
  LocalServer server{[this](const std::string& request) {
    std::string path = request.substr(request.find('/') + 1, request.find(" HTTP") - request.find('/') - 1);
    auto found = isOnline ? files.find(path) : files.end();
    if (found == files.end()) return std::string("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(found->second.size()) + "\r\n\r\n" + found->second;
  }};
  void (*joined[GameStart::Count])();

  LauncherTest() {
    std::ranges::copy(GameStart::Starts, joined);
    std::ranges::fill(GameStart::Starts, nullptr);
    ResourcePackage::allowsPlainHttp = true;
    Publish("1.0", {{"UILoading.tree", Lantern}});
    Start();
  }
  ~LauncherTest() override {
    Quit();
    std::ranges::copy(joined, GameStart::Starts);
    ResourcePackage::allowsPlainHttp = false;
    GameSaveStore::folder.clear();
  }

  void Publish(const std::string& version, const std::map<std::string, std::string>& contents, int64_t size = 0) {
    PackageManifest manifest{.version = version};
    for (auto& [name, text] : contents) {
      std::string hash = Crypto::Hex(Crypto::Sha256(text));
      manifest.files.push_back({name, size ? size : static_cast<int64_t>(text.size()), hash, {}});
      files[hash] = text;
    }
    files["version.txt"] = version + "\n";
    files[version + ".json"] = WriteJson(manifest);
  }
  void Start(const char* program = "0.1.0") {
    Content::Open(ContentFolder);
    GameSaveStore::folder = phone.path;
    ResourceSettings& settings = ResourcePackage::Instance().settings;
    settings.playMode = PlayMode::Host;
    settings.hostServerUrl = server.url;
    settings.package.version = program;
    StartGame();
  }
  void Quit() {
    FrameLoop::Reset();
    Worker::Finish();
  }
  template <class F>
  bool RunUntil(F&& condition) {  // ten seconds at most
    for (int i = 0; i < 2000; i++) {
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      FrameLoop::Run(0.05);
      FrameLoop::End();
    }
    return false;
  }
  bool Press(const char* button) {
    return RunUntil([&] {
      Node* node = World::Find(button);
      return node && Pointer::Tap(*node).empty();
    });
  }
  static bool IsResting() { return dynamic_cast<ProcedureStartGame*>(Procedures.Current()); }
  bool IsStarted() { return RunUntil(IsResting); }
  static bool HasLantern() { return Content::Find("UILoading")->Find("lantern"); }
};
}  // namespace

TEST_F(LauncherTest, ANewerVersionIsFetchedOnceAndUsedFromThenOn) {
  EXPECT_FALSE(HasLantern());
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());

  Quit();
  std::erase_if(files, [](auto& file) { return file.first.size() == 64; });  // nothing is fetched again
  Start();
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}

TEST_F(LauncherTest, AFileWithAWrongHashIsNotUsed) {
  for (auto& [name, text] : files)
    if (name.size() == 64) text[3] = 'X';
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(Press(Confirm));  // "Failed to download file": again
  EXPECT_FALSE(HasLantern());
  EXPECT_FALSE(IsResting());
}

TEST_F(LauncherTest, WithoutTheServerAPlayerGoesOnWithTheVersionOfLastTime) {
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  Quit();
  isOnline = false;
  Start();
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}

TEST_F(LauncherTest, AnUpdateBringsTexts) {
  Publish("1.1", {{"pets.txt", "Pet:New\n  zh 新\n  en New\n  ja 新\n"}});
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  EXPECT_EQ(Localization::GetString("Pet:New"), "新");
  EXPECT_NE(Localization::GetString("FeatureName:petSystem"), "FeatureName:petSystem") << "of another file";
}

TEST_F(LauncherTest, VersionAndManifestCanBeStepsOfTheirOwn) {
  Procedures.Change<ProcedureUpdateVersion>();
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}

TEST_F(LauncherTest, AConfigurationChangesTheButtonsOfAQuestion) {
  LoadText::Instance().InitConfigData(R"({"Label_Btn_Update": "Yes"})");
  UILoadTip::ShowMessageBox("", MessageShowType::TwoButton, StyleEnum::Style_Default, [] {});
  ASSERT_TRUE(RunUntil([] { return World::Find(Confirm); }));
  Node& confirm = *World::Find(Confirm);
  EXPECT_EQ(confirm.Find("text")->Get<Label>()->Text(), "Yes");
  auto& buttons = *World::Find("UILoadTip")->Get<LoadStyle>();
  FromJson(TypeOf<decltype(buttons.loadConfig)>(), &buttons.loadConfig,
           Json::Parse(R"({"Style_Retry": {"BtnOK": {"Align": 0, "Show": true, "Desc": "Again"}}})"));
  buttons.SetStyle(StyleEnum::Style_Retry);
  EXPECT_EQ(confirm.Find("text")->Get<Label>()->Text(), "Again");
  EXPECT_EQ(confirm.SiblingIndex(), 0);
}

// The update data says whether and how players are asked.
TEST_F(LauncherTest, AnUpdateIsOfferedAsItsPublisherWants) {
  enum End { Updated, Unchanged, Left };
  struct Case {
    std::string data;
    const char* answer;  // null: nothing is asked
    End end;
  };
  for (const Case& c : {Case{R"("UpdateType":1, "UpdateStyle":2, "UpdateNotice":1)", Decline, Unchanged},
                        {R"("UpdateType":1, "UpdateStyle":1, "UpdateNotice":1)", Decline, Left},
                        {R"("UpdateType":2)", Confirm, Left},
                        {R"("UpdateType":1, "UpdateStyle":1, "UpdateNotice":2)", nullptr, Updated}}) {
    Quit();
    files["update.json"] = "{" + c.data + "}";
    ResourcePackage::Instance().settings.isUpdateDataEnabled = true;
    ResourcePackage::Instance().settings.updateDataUrl = server.url + "/update.json";
    Start();
    if (c.answer) ASSERT_TRUE(Press(c.answer)) << c.data;
    ASSERT_TRUE(RunUntil([] { return IsResting() || FrameLoop::IsQuitting(); })) << c.data;
    EXPECT_EQ(FrameLoop::IsQuitting() ? Left : HasLantern() ? Updated : Unchanged, c.end) << c.data;
  }
}

TEST_F(LauncherTest, ANewerProgramWinsOverWhatAnOlderOneHasFetched) {
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  for (bool hasServer : {false, true}) {
    Quit();
    isOnline = hasServer;
    Start("9.0");
    ASSERT_TRUE(IsStarted());
    EXPECT_FALSE(HasLantern());
  }
}

// Meanwhile the game uses its built-in tables, and the windows that ask for an update are always the built-in ones.
TEST_F(LauncherTest, ABrokenVersionCanBeReplaced) {
  ConfigSystem::Open(TableFolder);
  Publish("1.1", {{"UILoadTip.tree", "- UILoadTip\n"}, {std::string(Tables::TbGameConfig.File()) + ".bytes", "?"}});
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  EXPECT_GT(Tables::TbGameConfig->DefaultMaxEnergy, 0);
  Quit();
  Publish("1.2", {{"UILoading.tree", Lantern}});
  Start();
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}

TEST_F(LauncherTest, AVersionWithATooLargeFileIsNotFetched) {
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  Quit();
  Publish("1.1", {{"UILoading.tree", "- UILoading\n"}}, 1 << 30);
  Start();
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}
