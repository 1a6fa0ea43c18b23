#pragma once
// A window that closes is seen for a moment longer: its last picture shrinks a little and fades, where it stood.
// Nothing but that picture is left, so neither its nodes nor fingers nor other windows have to know of it.
#include <vector>

#include "ui/DrawList.h"

class RectTransform;

class ClosingWindows {
 public:
  void Add(const RectTransform& window);  // that can be seen until now

  // For who paints a frame: before its items replace those of the last one; before each part of the screen that may
  // close, from the lowest on; and at the end.
  void BeginFrame(const DrawList& last);
  void BeginWindow(const RectTransform& window, DrawList& list);
  void EndFrame(DrawList& list);

 private:
  struct Seen {  // a window, and its picture among the items of the last frame
    int window;
    size_t begin, end;
    bool isClosing;
  };
  struct Closing {
    std::vector<DrawItem> picture;
    Vec2 middle;
    int above;  // the window that lies on it; 0: none does
    double since;
  };
  void PaintBelow(int window, DrawList& list) const;

  std::vector<Seen> seen;
  std::vector<Closing> closing;
  size_t itemCount = 0;  // in the last frame; what could not be seen was dropped from its beginning
  double paintedAt = 0;
  int letters = 0;  // the edition of their pages that pictures refer to
};
