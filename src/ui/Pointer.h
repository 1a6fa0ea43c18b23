#pragma once
// Fingers on the screen, as the system reports them, and what they do to the canvas. Whoever owns the window calls
// Down, Move and Up before each frame; the mouse is finger 0. A press that no control takes belongs to the world.
#include <functional>
#include <string>

#include "base/Math.h"

class Node;

namespace Pointer {
// Units that a finger may tremble before a tap becomes a drag: 12 pixels on a small screen.
constexpr float DragThreshold = 19;

void Down(int finger, Vec2 at);  // layout units; see Canvas::PixelsPerUnit
void Move(int finger, Vec2 at);
void Up(int finger, Vec2 at);
void Cancel(int finger);  // the system took the finger away: no click follows
void CancelAll();

// The first finger.
bool IsPressedNow();  // came down in this frame
bool IsDown();
Vec2 Position();  // of the last touch

// Taps the middle of the node like a player. Returns why that is impossible ("covered by ..."), or "".
std::string Tap(Node& node);
bool CanTap(Node& node);                        // whether a player could do so now
inline std::function<void(const Node&)> onTap;  // hears of each node that is about to be tapped so
void Reset();
}  // namespace Pointer
