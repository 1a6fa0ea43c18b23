#pragma once
// Adds the shapes of a graphic to the DrawList: applies the node's rotation, scale and masks, and skips invisible
// shapes.
#include "ui/CanvasPart.h"
#include "ui/DrawList.h"

class RichText;

class Painter {
 public:
  Painter(DrawList& list, const View& view, RectTransform& rect) : view(view), rect(rect), list(list) {}
  // Whether any of the rectangle, measured from the pivot, would be seen. `beyond` is how far the drawing reaches
  // outside it (shadows, outlines).
  bool Sees(const Rect& local, float beyond = 0) const;
  // An item for the rectangle, valid until the next call; null when nothing of it would be seen.
  DrawItem* Add(DrawItem::Kind kind, const Rect& local, float beyond = 0);
  void Write(RichText& text, const Rect& local);

  const View& view;
  RectTransform& rect;

 private:
  DrawList& list;
};
