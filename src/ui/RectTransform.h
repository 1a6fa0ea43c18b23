#pragma once
// A rectangle of the canvas: its anchor in the parent, its size, and the resulting place on the screen. Every node of a
// window has one; a node without a line for it fills its parent. All lengths are layout units, x points right and y
// DOWN. A node's own scale and turn (about z, clockwise) work as in the world, around the pivot.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/Component.h"

class Canvas;
class CanvasPart;

// The part of the parent that a rectangle follows, as shares of its width and height. In content one of
//   topLeft top topRight left center right bottomLeft bottom bottomRight      a point; the same point of the rectangle
//                                                                             lies there
//   fill fillTop fillBottom fillLeft fillRight fillRow fillColumn             the whole parent, one edge, the middle
// or four numbers (left, top, right, bottom).
struct Anchor {
  Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  static const Anchor Fill;
  bool operator==(const Anchor&) const = default;
  static bool FromText(std::string_view text, Anchor& anchor);
  std::string ToText() const;
};

// Lengths for the four sides. In content `24` for all, `(24,16)` for left/right and top/bottom, or all four.
struct Sides {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Sides&) const = default;
  Vec2 Start() const { return {left, top}; }
  Vec2 Sum() const { return {left + right, top + bottom}; }
  static bool FromText(std::string_view text, Sides& sides);
  std::string ToText() const;
};

class RectTransform final : public Component {
 public:
  // ---- Requested layout
  const Anchor& GetAnchor() const { return anchor; }
  Vec2 At() const { return at; }           // from the anchor's point to the pivot
  Vec2 SizeDelta() const { return size; }  // the size; along a filled axis it is added to the filled length
  Vec2 Pivot() const { return pivot.value_or(anchor.pivot); }
  void SetAnchor(const Anchor& a) { Set(anchor, a); }
  void SetAt(Vec2 p);
  void SetSize(Vec2 s) { Set(size, s); }
  // Space kept free on each side of the anchored part. With Anchor::Fill these are the distances to the parent's edges.
  void SetMargin(const Sides& m) { Set(margin, m); }
  void SetPivot(Vec2 p) { Set(pivot, std::optional(p)); }

  // ---- Resulting layout. These functions lay out pending changes first.
  Vec2 Size();
  Rect LocalRect();               // around the pivot
  std::array<Vec2, 4> Corners();  // on the screen: upper left, upper right, lower right, lower left
  Rect ScreenRect();              // the upright box around the corners
  Vec2 ToScreen(Vec2 local);      // local points are measured from the pivot
  Vec2 ToLocal(Vec2 screen);
  void PlaceAt(Vec2 screen);  // moves the pivot there, whatever the parents are

  // Something that the layout depends on has changed: own fields, a text, a child.
  void MarkChanged();

  // ---- For layout components and the canvas
  // The node's RectTransform. Adds one that fills its parent if there is none.
  static RectTransform& Of(Node& node);
  RectTransform* Parent() const;
  const std::vector<RectTransform*>& Children();  // all, in order, also inactive ones
  const std::vector<CanvasPart*>& Parts();        // the node's other canvas components
  // Preferred size of the content at this width (0: no preference on that axis).
  Vec2 Preferred(float width);
  // Size that a layout group gives it: its own one, or as large as the content where that is 0.
  Vec2 Wanted(float width, bool isWidthFixed = false);
  // Puts the rectangle there, measured from the parent's upper left corner, and lays out what is inside.
  void Place(const Rect& inParent);
  void PlaceByAnchor();
  // Applies `at` and `size` that were written without their setters: animations set fields by name.
  void ApplyFields();
  bool IsInGroup() const { return isInGroup; }
  Vec2 given;             // scratch of the layout group around it
  Canvas* OwnCanvas();    // on the same node, or null
  Rect LaidRect() const;  // LocalRect as of the last layout
  // Its place in that rectangle, regardless of its content: for drawings, which are never laid out.
  Rect PlaceIn(const Rect& outer) const;

  void Created() override;
  void Enabled() override { MarkChanged(); }
  void Disabled() override { MarkChanged(); }
  void NodeChanged() override;
  void FieldChanged() override { MarkChanged(); }

  RECORD(RectTransform, anchor, at, size, margin, pivot)

 private:
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    MarkChanged();
  }
  void UpdateCache();  // finds children and parts again after the node has changed
  void LayOutNow();    // lays out its whole tree if that has changed
  void ApplyLayout(Vec2 pivotInParent, Vec2 newSize);
  void Arrange();
  Rect AnchoredPart(Vec2 outer) const;

  Anchor anchor;
  Vec2 at, size;
  Sides margin;
  std::optional<Vec2> pivot;

  Vec2 laidSize, laidAt, laidDelta;  // of the last layout: resulting size, `at`, `size`
  bool isCacheValid = false, isChanged = true, isInGroup = false;
  std::vector<RectTransform*> children;
  std::vector<CanvasPart*> parts;
  Canvas* ownCanvas = nullptr;
};
