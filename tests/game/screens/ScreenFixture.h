#pragma once
// A player with the game's own windows.
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/Windows.h"
#include "tests/Folders.h"
#include "tests/game/player/ShopFixture.h"
#include "ui/Label.h"
#include "ui/Pointer.h"

struct ScreenFixture : ShopFixture {
  ScreenFixture() { Content::Open(ContentFolder); }

  static void Seconds(double seconds) { RunFrames(static_cast<int>(std::lround(seconds * 60))); }
  static void Show(const char* window) {
    Windows::Show(window);
    Seconds(0.5);
  }
  static bool IsOpen(const char* window) { return Windows::IsOpen(Windows::Named(window)); }
  static Node& At(const std::string& path) {
    Node* found = World::Find(path);
    if (!found) throw std::runtime_error("no node " + path);
    return *found;
  }
  static void Tap(Node& node) {
    EXPECT_EQ(Pointer::Tap(node), "");
    RunFrames(3);
  }
  static void Tap(const std::string& path) { Tap(At(path)); }
  static std::string Toast() {
    const Node* text = World::Find("UIQuickTips/Animation/m_tmpQuickTips");
    return text ? text->Get<Label>()->Text() : "";
  }
};
