#pragma once
// A player with the game's own windows.
#include <map>
#include <sstream>

#include "engine/Content.h"
#include "engine/World.h"
#include "framework/Windows.h"
#include "tests/Folders.h"
#include "tests/game/player/ShopFixture.h"
#include "ui/Button.h"
#include "ui/Keyboard.h"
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
  static void PressKey(const char* key) {
    Keyboard::Press(key);
    Keyboard::Release(key);
  }
  // Those that two buttons within the player's reach would answer.
  static std::string KeysOfTwoButtons() {
    std::map<std::string, std::string> buttons;
    std::string found;
    for (const Component* part : World::FindAll<Button>()) {
      const auto& button = static_cast<const Button&>(*part);
      std::istringstream keys(button.key);
      for (std::string key; keys >> key;)
        if (Pointer::CanTap(button.GetNode()) && !buttons.emplace(key, button.GetNode().Path()).second)
          found += key + ": " + buttons[key] + " and " + button.GetNode().Path() + "\n";
    }
    return found;
  }
  static std::string Toast() {
    const Node* text = World::Find("UIQuickTips/Animation/m_tmpQuickTips");
    return text ? text->Get<Label>()->Text() : "";
  }
};
