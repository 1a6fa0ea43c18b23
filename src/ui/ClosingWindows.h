#pragma once
// The animation of closing windows: the last picture of the window shrinks a little and fades. Only its draw items are
// kept, so nodes, touches and other windows are not affected.
#include <vector>

#include "ui/DrawList.h"

class RectTransform;

class ClosingWindows {
 public:
  void Add(const RectTransform& window);  // a visible one that closes

  // Called while a frame is painted: before its items replace the last ones; before each window, from the lowest on;
  // and at the end.
  void BeginFrame(const DrawList& last);
  void BeginWindow(const RectTransform& window, DrawList& list);
  void EndFrame(DrawList& list);

 private:
  struct Seen {  // a window, and its range of items in the last frame
    int window;
    size_t begin, end;
    bool isClosing;
  };
  struct Closing {
    std::vector<DrawItem> picture;
    Vec2 middle;
    int above;  // the next window above it; 0: none
    double since;
  };
  void PaintBelow(int window, DrawList& list) const;

  std::vector<Seen> seen;
  std::vector<Closing> closing;
  size_t itemCount = 0;  // in the last frame, before hidden ones were dropped from its start
  double paintedAt = 0;
  int letters = 0;  // the edition of the glyph pages in use
};
