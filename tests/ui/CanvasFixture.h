#pragma once
// A screen of 1920 x 1080 units with a tree of the test's own on it, and a finger.
#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/TreeReader.h"
#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "ui/Canvas.h"
#include "ui/Pointer.h"

struct CanvasFixture : testing::Test {
  CanvasFixture() { FrameLoop::Reset(); }
  ~CanvasFixture() override { FrameLoop::Reset(); }

  // Creates the first node of the text on the canvas.
  static Node* Show(const char* text) {
    TreeReader reader("test", [](std::string_view name) { return Content::Find(name); });
    auto top = reader.Read(text);
    for (const std::string& mistake : reader.Mistakes()) ADD_FAILURE() << mistake;
    return World::Spawn(*top->Children().front(), &Canvas::LayerNode(CanvasLayer::UI));
  }
  static RectTransform& RectOf(const Node* root, const char* path) { return RectTransform::Of(*root->Find(path)); }
  static void Frames(int count = 1) {
    for (int i = 0; i < count; i++) {
      FrameLoop::Run(1 / 60.0);
      Canvas::Paint(list);
      FrameLoop::End();
    }
  }
  static void Tap(Vec2 at) {
    Pointer::Down(0, at);
    Pointer::Up(0, at);
  }
  // In steps of 10 units, one a frame.
  static void Drag(Vec2 from, Vec2 to) {
    Pointer::Down(0, from);
    int steps = std::max(1, static_cast<int>((to - from).Length() / 10));
    for (int i = 1; i <= steps; i++) {
      Pointer::Move(0, Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
      Frames();
    }
    Pointer::Up(0, to);
  }
  static inline DrawList list;
};

inline std::ostream& operator<<(std::ostream& out, const Rect& r) {
  return out << r.x << "," << r.y << " " << r.w << "x" << r.h;
}
inline std::ostream& operator<<(std::ostream& out, Vec2 v) { return out << v.x << "," << v.y; }
