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
#include "game/app/LauncherProcedures.h"
#include "game/app/ResourcePackage.h"
#include "game/app/StartGame.h"
#include "game/common/GameStart.h"
#include "game/player/GameSaveStore.h"
#include "game/player/NativeKeyValueStore.h"
#include "tests/Folders.h"
#include "tests/TestFolder.h"
#include "tests/engine/LocalServer.h"
#include "ui/Pointer.h"

namespace {
constexpr char Confirm[] = "UILoadTip/BgImage/Group/m_btnUpdate";

// A phone with the released game, and the server with what is newer. The game itself does not start.
struct LauncherTest : testing::Test {
  TestFolder phone;
  std::map<std::string, std::string> files;  // by their place on the server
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
    Publish("1.0", "- UILoading\n  - lantern\n");
    Start();
  }
  ~LauncherTest() override {
    Quit();
    std::ranges::copy(joined, GameStart::Starts);
    ResourcePackage::allowsPlainHttp = false;
    GameSaveStore::folder.clear();
  }

  void Publish(const std::string& version, const std::string& tree) {
    PackageFile file{"UILoading.tree", static_cast<int64_t>(tree.size()), Crypto::Hex(Crypto::Sha256(tree)), {}};
    files["version.txt"] = version + "\n";
    files[version + ".json"] = WriteJson(PackageManifest{version, {file}});
    files[file.hash] = tree;
  }
  void Start() {
    Content::Open(ContentFolder);
    GameSaveStore::folder = phone.path;
    ResourceSettings& settings = ResourcePackage::Instance().settings;
    settings.playMode = PlayMode::Host;
    settings.hostServerUrl = server.url;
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

TEST_F(LauncherTest, AFileThatIsNotWhatWasPromisedIsNotUsed) {
  for (auto& [name, text] : files)
    if (name.size() == 64) text[3] = 'X';
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(Press(Confirm));  // "Failed to download file": again
  EXPECT_FALSE(HasLantern());
  EXPECT_FALSE(IsResting());
}

TEST_F(LauncherTest, WithoutTheServerAPlayerGoesOnWithTheVersionOfLastTime) {
  NativeKeyValueStore::SetString("GAME_VERSION", "0.9");  // the version is noted only where it was before
  ASSERT_TRUE(Press(Confirm));
  ASSERT_TRUE(IsStarted());
  Quit();
  isOnline = false;
  Start();
  ASSERT_TRUE(IsStarted());
  EXPECT_TRUE(HasLantern());
}
