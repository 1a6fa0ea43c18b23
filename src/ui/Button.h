#pragma once
// A push button. Its Box sinks while pressed, turns pale while disabled, and shows three dots while busy; texts and
// pictures inside follow.
#include <string>
#include <string_view>

#include "ui/Control.h"

class Button : public Control {
 public:
  bool busy = false;  // takes no taps and shows dots in place of its content
  // A tap that was not meant for it spends, destroys or hides something for good. It ignores taps for a moment when it
  // appears below a finger that has tapped something else; see Pointer.cpp.
  bool costly = false;
  // Pressing a key taps the button if a finger could: "Enter", or several such as "Enter Escape". The button shows the
  // first one to players who have keys, but never Escape, which all of them try.
  std::string key;
  Vec2 keyAt{0.5f, 1};  // where it is shown: a point of the button, as in Label::align
  RECORD_OF(Button, Control, busy, costly, key, keyAt)

  CallbackList<> onClick{"onClick"};
  CallbackList<> onOffClick{"onOffClick"};  // tapped while not `interactable`: explain why here
  void Click();                             // as if tapped
  bool HasKey(std::string_view name) const;
  double Age() const;  // seconds of real time since it appeared

  float Depth() const;  // 0 up, 1 pressed; swings below 0 on release
  void Shape(View& own, View& inside) override;
  void Paint(Painter& painter) override;
  void Enabled() override;
  void Pressed(const Touch&) override { SetPressed(true); }
  void Released(const Touch&) override { SetPressed(false); }
  void Clicked(const Touch& touch) override {
    Control::Clicked(touch);
    Click();
  }

 private:
  void SetPressed(bool pressed);
  void PaintDots(Painter& painter) const;
  void PaintKey(Painter& painter) const;
  bool isPressed = false;
  double changed = -1;  // Time.real at which it was pressed or released
  double appeared = 0;  // in Time.real
};
