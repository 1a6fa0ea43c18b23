#pragma once
// Base class of the components of canvas nodes: pictures, layout groups, masks, controls. Subclasses override what they
// need.
#include "engine/Node.h"
#include "ui/RectTransform.h"

class Painter;

// How a part of the canvas is drawn: position, mask and opacity.
struct View {
  Vec2 origin, right{1, 0}, down{0, 1};  // pivot on the screen, and one local unit along each axis
  Rect clip;                             // visible part within all masks, on the screen
  Rect round;                            // see DrawItem
  float roundRadius = 0, roundTurn = 0;
  Vec2 fade{-1e6f, 1e6f};  // see DrawItem
  float alpha = 1;
  float depth = 0;  // how far the node's own box is pressed down, 0 to 1
  bool takesTouches = true;
  bool isOff = false;  // a disabled control and its content: pale
  Vec2 ToScreen(Vec2 local) const { return origin + right * local.x + down * local.y; }
  Vec2 ToLocal(Vec2 screen) const;
  Rect Bounds(const Rect& local) const;  // upright box on the screen
};

struct Touch {
  int finger = 0;
  Vec2 at, start, step;  // on the screen; `step` since the last call
};

class CanvasPart : public Component {
 public:
  RectTransform& GetRect() const { return rect ? *rect : RectTransform::Of(GetNode()); }

  // Preferred size of the content at this width (0: no preference on that axis).
  virtual Vec2 Preferred([[maybe_unused]] float width) { return {}; }
  // Adjusts the size computed from the node's own fields and content.
  virtual void Fit([[maybe_unused]] Vec2& size) {}
  // Places the children; false leaves them to their anchors.
  virtual bool Arrange() { return false; }
  // Changes how the node (`own`) and its children (`inside`) are drawn; called on every frame.
  virtual void Shape([[maybe_unused]] View& own, [[maybe_unused]] View& inside) {}
  virtual void Paint([[maybe_unused]] Painter& painter) {}
  // Whether a finger at this point, measured from the pivot, touches what is painted.
  virtual bool IsTouched([[maybe_unused]] Vec2 local) { return false; }

  // ---- Fingers
  // From the topmost touched node up through its parents, the first with a part that takes taps there gets the press,
  // and the first with a part that takes drags gets the drag. All parts of these nodes are notified. Pressed comes to
  // both nodes, Released only to the one with the press.
  virtual bool TakesTaps([[maybe_unused]] Vec2 screen) { return false; }
  virtual bool TakesDrags() const { return false; }
  virtual void Pressed(const Touch&) {}
  virtual void Released(const Touch&) {}  // lifted, or no longer a tap: another node is dragged, or the finger has left
  virtual void Clicked(const Touch&) {}
  virtual void DragBegan(const Touch&) {}  // the finger moves: no click will follow
  virtual void Dragged(const Touch&) {}
  virtual void DragEnded(const Touch&) {}

 private:
  friend class RectTransform;
  RectTransform* rect = nullptr;
};
