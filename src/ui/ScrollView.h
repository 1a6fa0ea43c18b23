#pragma once
// A view of larger content that the finger scrolls: it glides on, springs back at its ends, and a drag never ends as a
// tap. Put a Mask on the node to clip the content.
#include "ui/Slider.h"

class ScrollView : public CanvasPart {
 public:
  Ref<RectTransform> content;   // anchored at the upper left
  Ref<RectTransform> viewport;  // none: the node itself
  Ref<ScrollBar> bar;           // only seen while the content moves
  bool horizontal = false, vertical = true;
  RECORD(ScrollView, content, viewport, bar, horizontal, vertical)

  // Scrolled share: x 0 left, 1 right; y 1 TOP, 0 bottom.
  Vec2 NormalizedPosition();
  void SetNormalizedPosition(Vec2 position);
  Vec2 Offset();  // how far the content is scrolled, in units; 0,0 shows its upper left corner
  void SetOffset(Vec2 offset);
  Vec2 Room();  // the largest offset
  Vec2 ViewSize();
  void Stop() { velocity = {}; }

  bool TakesDrags() const override { return true; }
  void Pressed(const Touch&) override { Stop(); }
  void DragBegan(const Touch&) override;
  void Dragged(const Touch& touch) override;
  void DragEnded(const Touch&) override;
  void Update() override;
  void Shape(struct View& own, struct View& inside) override;

 private:
  RectTransform& View() const;
  void ShowBar();
  static float Glide(float offset, float room, float& speed, float dt);
  Vec2 velocity, dragged;  // units a second; finger movement in this frame
  bool isDragged = false;
  double lastMoved = -10;
};
