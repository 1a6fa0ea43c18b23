#include <gtest/gtest.h>

#include "game/app/GameApp.h"
#include "game/common/GameStart.h"

namespace {
std::string calls;

struct Weather : BaseLogicSys<Weather> {
  bool OnInit() override { return isWilling; }
  void OnUpdate() override { calls += "update "; }
  void OnFixedUpdate() override { calls += "fixed "; }
  void OnLateUpdate() override { calls += "late "; }
  void OnApplicationPause(bool isPause) override { calls += isPause ? "pause " : "resume "; }
  void OnDestroy() override { calls += GameApp::IsValid() ? "destroy " : "too late "; }
  bool isWilling = true;
};

struct GameAppTest : testing::Test {
  GameAppTest() {
    calls.clear();
    std::ranges::copy(GameStart::Starts, joined);
    std::ranges::fill(GameStart::Starts, nullptr);
  }
  ~GameAppTest() override {
    FrameLoop::Reset();
    std::ranges::copy(joined, GameStart::Starts);
  }
  void (*joined[GameStart::Count])();
};
}  // namespace

TEST_F(GameAppTest, RunsItsSystemsUntilTheGameEnds) {
  for (int game = 0; game < 2; game++) {  // the second in the same process
    calls.clear();
    GameApp::Entrance();
    EXPECT_TRUE(GameApp::Instance().AddLogicSys(Weather::Instance()));
    FrameLoop::Run(0.03);
    FrameHook::Call(FrameHook::Pause);
    FrameHook::Call(FrameHook::Resume);
    FrameLoop::Reset();
    EXPECT_EQ(calls, "fixed update late pause resume destroy ");
    EXPECT_FALSE(GameApp::IsValid() || Weather::IsValid());
  }
}

TEST_F(GameAppTest, DuplicateAndFailingSystemsAreNotAdded) {
  std::string heard;
  Log::Listener listener([&](LogLevel, std::string_view message) { heard += message; });
  GameApp::Entrance();
  EXPECT_FALSE(GameApp::Instance().AddLogicSys(BehaviourSingleSystem::Instance()));
  EXPECT_EQ(heard, "Repeat add logic system: BehaviourSingleSystem");
  Weather::Instance().isWilling = false;
  EXPECT_FALSE(GameApp::Instance().AddLogicSys(Weather::Instance()));
  FrameLoop::Run(0.03);
  EXPECT_EQ(calls, "");
}

TEST_F(GameAppTest, ServicesStartInTheirOrderAndOneMayFail) {
  GameStart::Join(GameStart::AuthManager, [] { calls += "sign-in "; });
  GameStart::Join(GameStart::Procedures, [] { throw std::runtime_error("no procedures"); });
  GameStart::Join(GameStart::SaveData, [] { calls += "save "; });
  GameApp::Entrance();
  EXPECT_EQ(calls, "save sign-in ");
}
