#pragma once
// Passes the fingers on the screen to the canvas. The owner of the window calls Down, Move and Up before each frame.
#include <functional>
#include <string>
#include <string_view>

#include "base/Math.h"

class Node;

namespace Pointer {
// Units that a finger may move before a tap becomes a drag: 12 pixels on a small screen.
constexpr float DragThreshold = 19;
constexpr int Mouse = 10;  // one more finger, after 0 to 9: a thumb may rest on the screen beside it

void Down(int finger, Vec2 at);  // layout units; see Canvas::PixelsPerUnit
void Move(int finger, Vec2 at);
void Up(int finger, Vec2 at);
void Cancel(int finger);  // the system took the finger away: no click follows
void CancelAll();
// Passes on to the node those fingers that came down on a window above it and are still down after it has closed.
void GiveTo(const Node& node);

// The first finger, or the mouse.
bool IsPressedNow();  // came down in this frame
Vec2 Position();      // of the last touch by any finger

// Taps the node like a player, where it is not covered. Returns why that is impossible, or "".
std::string Tap(Node& node);
bool CanTap(Node& node);                        // whether a player could do so now
inline std::function<void(const Node&)> onTap;  // called before each such tap
void TapButtonOf(std::string_view key);         // the uppermost one with that key that a player could tap now
void Reset();
}  // namespace Pointer
