#pragma once
// The screen for windows: layout units, window layers, the notch. Lays out what has changed, paints everything into a
// DrawList, and finds the nodes under a finger.
//
// A Canvas component on a root node makes its tree visible. On a node inside another canvas it gives that subtree its
// own place in the paint order, for example above a dark veil, but always within its window.
#include <vector>

#include "ui/CanvasPart.h"
#include "ui/DrawList.h"

ENUM(CanvasLayer, Bottom, UI, Top, Tips, System)  // windows of a later layer lie above those of an earlier one

class Canvas : public CanvasPart {
 public:
  int order = 0;  // lower ones are painted first
  RECORD(Canvas, order)

  // At least 1920 x 1080 units fit on every screen; long phones are wider, tablets higher. `notch` is what the phone's
  // housing covers, in pixels.
  static void SetScreen(Vec2 pixels, const Sides& notch = {});
  static Vec2 Size();  // in units
  static float PixelsPerUnit();
  static Sides Notch();  // in units

  // Parent of that layer's windows; survives scene changes.
  static Node& LayerNode(CanvasLayer layer);

  // Lays out every canvas, but only what has changed; the next painting does it anyway.
  static void LayoutNow();
  static void Paint(DrawList& list);
  static void FadeOut(const RectTransform& window);  // plays its closing animation, if it is visible

  // All nodes touched at the point, topmost first.
  static void FindUnder(Vec2 point, std::vector<Node*>& found);
  static void Reset();  // to 1920 x 1080 without a notch
};

// Keeps its node clear of the left and right edge of the screen, and of a notch there: for controls at the sides, not
// for backgrounds.
class SafeArea : public CanvasPart {
 public:
  float edge = 48;         // free at a side without a notch
  float beyondNotch = 24;  // free beside the notch
  RECORD(SafeArea, edge, beyondNotch)
  void Enabled() override { Keep(); }
  void Keep();
};
