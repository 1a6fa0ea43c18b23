#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "framework/Options.h"
#include "framework/Script.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Label.h"

namespace {
std::string Outcome(const char* text) {
  std::string path = std::filesystem::temp_directory_path() / "outcome.play";
  std::ofstream(path) << text;
  static std::string outcome;
  outcome.clear();
  [](std::string path) -> Task<> {
    try {
      co_await Script::Run(path);
      outcome = "passed";
    } catch (const std::exception& e) {
      outcome = e.what();
    }
  }(path);
  for (int i = 0; i < 100 && outcome.empty(); i++) {
    FrameLoop::Run(0.02);
    FrameLoop::End();
  }
  size_t file = outcome.find("outcome.play");
  return file == outcome.npos ? outcome : outcome.substr(file);
}
struct ScriptTest : testing::Test {
  ~ScriptTest() override { FrameLoop::Reset(); }
};
}  // namespace

TEST_F(ScriptTest, StepsRunInOrderAndTheFirstFailureIsNamed) {
  World::Create("hero")->SetPosition({1, 0, 0});
  EXPECT_EQ(Outcome("# a comment\nexpect node hero\nsleep 0.1\nexpect near hero 1,0,0 0.1\nexpect no node villain\n"),
            "passed");
  EXPECT_EQ(Outcome("\nexpect node villain\n"),
            "outcome.play:2: expect node villain: there is no node 'villain'; there are hero");
  EXPECT_EQ(Outcome("expect no node hero"), "outcome.play:1: expect no node hero: the condition is false");
  EXPECT_EQ(
      Outcome("wait node villain within 0.2"),
      "outcome.play:1: wait node villain within 0.2: still after 0.2 s, there is no node 'villain'; there are hero");
  EXPECT_EQ(Outcome("dance"), "outcome.play:1: dance: there is no step 'dance'");
  EXPECT_EQ(Outcome("sleep"), "outcome.play:1: sleep: an argument is missing");
}

TEST_F(ScriptTest, ASecondStepOfOneNameIsAMistake) {
  EXPECT_THROW(Script::AddVerb("sleep", [](ScriptArgs) -> Task<> { co_return; }), std::logic_error);
  EXPECT_THROW(Script::AddCondition("node", [](ScriptArgs&) { return true; }), std::logic_error);
}

TEST_F(ScriptTest, PlaysWindowsLikeAHand) {
  Node* window = World::Create("window", &Canvas::LayerNode(CanvasLayer::UI));
  Node* button = World::Create("ok", window);
  button->Add<TouchArea>();
  Label* label = World::Create("title", window)->Add<Label>();
  button->Add<Button>()->onClick.Add(window, [label] { label->SetText("two words"); });
  EXPECT_EQ(Outcome("expect no text window/title is \"two words\"\ntap window/ok\n"
                    "expect text window/title is \"two words\"\n"),
            "passed");
  EXPECT_EQ(Outcome("expect text window/title is one"),
            "outcome.play:1: expect text window/title is one: the text is \"two words\"");
  EXPECT_EQ(Outcome("tap window/close/icon"),
            "outcome.play:1: tap window/close/icon: there is no node 'window/close'; window has ok title");
  World::Create("cover", window)->Add<TouchArea>();
  EXPECT_EQ(Outcome("tap window/ok"),
            "outcome.play:1: tap window/ok: Canvas/UI/window/ok is covered by Canvas/UI/window/cover");
}

// Windows are laid out only if needed: their positions must not count.
TEST_F(ScriptTest, TheStateIsTheSameWithAPictureAndWithout) {
  World::Create("hero");
  World::Create("label", &Canvas::LayerNode(CanvasLayer::UI))->Add<Label>()->SetText("words");
  const uint64_t unseen = StateHash();
  Canvas::LayoutNow();
  EXPECT_EQ(StateHash(), unseen);
  World::Find("hero")->SetPosition({1, 0, 0});
  EXPECT_NE(StateHash(), unseen);
}

TEST(Options, AreFieldsByName) {
  Options o = Options::Parse({"--check-content", "--seed", "7", "--shot", "a b.png"});
  EXPECT_TRUE(o.checkContent);
  EXPECT_EQ(o.seed, 7u);
  EXPECT_EQ(o.shot, "a b.png");
  EXPECT_THROW(Options::Parse({"--sed", "7"}), std::invalid_argument);
  EXPECT_THROW(Options::Parse({"--seed"}), std::invalid_argument);
  EXPECT_THROW(Options::Parse({"--seed", "x"}), std::invalid_argument);
}

TEST(Options, OnlyPlayersHaveAnotherSeedAtEachStart) {
  const auto isRepeated = [](const std::vector<std::string>& arguments) {
    const Options o = Options::Parse(arguments);
    return o.RunSeed() == o.RunSeed();
  };
  EXPECT_FALSE(isRepeated({}));
  for (const char* option : {"--seed", "--script", "--bench"}) EXPECT_TRUE(isRepeated({option, "0"})) << option;
}
