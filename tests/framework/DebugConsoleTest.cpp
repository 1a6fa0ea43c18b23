#include <gtest/gtest.h>
#include <imgui.h>

#include "framework/DebugConsole.h"
#include "framework/FrameLoop.h"
#include "tests/Developer.h"

namespace {
std::string pageCalls;
struct TellingPage : DebugPage {
  void Initialize() override { pageCalls += "init "; }
  void Enter() override { pageCalls += "enter "; }
  void Update(float, float) override { pageCalls += "update "; }
  void Draw() override {
    pageCalls += "draw ";
    DebugConsole::UnregisterPage("Test");  // as a button does that leaves the battle
    pageCalls += "drawn ";
  }
  void Leave() override { pageCalls += "leave "; }
  void Shutdown() override { pageCalls += "down "; }
};

// ImGui without a window: its draw lists are never shown.
struct Picture {
  Picture() {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {1920, 1080};
    io.IniFilename = nullptr;
    unsigned char* pixels;
    int width, height;
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
  }
  ~Picture() { ImGui::DestroyContext(); }
  static void Draw() {
    ImGui::NewFrame();
    DebugConsole::Draw();
    ImGui::Render();
  }
};
}  // namespace

TEST(DebugConsole, APageIsUpdatedOnlyWhileSelectedAndMayUnregisterItself) {
  pageCalls.clear();
  const Developer developer;
  DebugConsole::Draw();  // without a picture: nothing happens
  Picture picture;
  DebugConsole::RegisterPage("Test/Battle", std::make_unique<TellingPage>());
  DebugConsole::SetVisible(true);
  DebugConsole::SetFullWindow(true);
  FrameLoop::Run(0.02);
  for (const char* page : {"Console", "Profiler/Frame", "World"}) {
    EXPECT_TRUE(DebugConsole::SelectPage(page));
    Picture::Draw();
  }
  EXPECT_EQ(pageCalls, "init ");
  EXPECT_TRUE(DebugConsole::SelectPage("Test/Battle"));
  FrameLoop::Run(0.02);
  Picture::Draw();
  EXPECT_FALSE(DebugConsole::SelectPage("Test/Battle"));
  FrameLoop::Run(0.02);
  EXPECT_EQ(pageCalls, "init enter update draw leave down drawn ");
  FrameLoop::Reset();
}

TEST(DebugConsole, OnlyDevelopersCanOpenIt) {
  DebugConsole::RegisterPage("Test/Battle", std::make_unique<TellingPage>());
  DebugConsole::SetVisible(true);
  EXPECT_FALSE(DebugConsole::SelectPage("Test/Battle"));
  EXPECT_FALSE(DebugConsole::IsVisible());
}
