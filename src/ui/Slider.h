#pragma once
// A value chosen with a knob on a track, and a bar that shows progress or a scroll position.
#include "ui/Control.h"

class Slider : public Control {
 public:
  float min = 0, max = 1;
  bool whole = false;    // whole numbers only
  Ref<Node> fill, knob;  // inside the track; they get their anchors from the value
  RECORD_OF(Slider, Control, value, min, max, whole, fill, knob)

  CallbackList<float> onChange{"onChange"};  // also when code changes the value; not when it stays the same
  float Value() const { return value; }
  void SetValue(float v);

  void Created() override { Show(); }
  bool TakesDrags() const override { return true; }
  void Pressed(const Touch& touch) override { Follow(touch); }
  void Dragged(const Touch& touch) override { Follow(touch); }

 private:
  void Follow(const Touch& touch);
  void Show();
  float value = 0;
};

// Shows a handle that covers `size` of the bar, at `value` of the way: progress (value 0) or a place in a list.
class ScrollBar : public CanvasPart {
 public:
  bool vertical = false;
  Ref<Node> handle;
  RECORD(ScrollBar, value, size, vertical, handle)
  void SetSize(float s) { SetPlace(value, s); }
  void SetPlace(float newValue, float newSize);
  void Created() override { SetPlace(value, size); }

 private:
  float value = 0, size = 1;  // each 0 to 1
};
