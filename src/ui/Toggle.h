#pragma once
// A switch, check box or tab. Each shows one of two nodes: `on` while it is on, `off` while it is not.
#include "ui/Control.h"

class ToggleGroup;

class Toggle : public Control {
 public:
  Ref<Node> on, off;
  Ref<ToggleGroup> group;  // none: the nearest one above the node, if there is any
  RECORD_OF(Toggle, Control, isOn, on, off, group)

  CallbackList<bool> onChange{"onChange"};  // also when code changes the value; not when it stays the same
  bool IsOn() const { return isOn; }
  void SetOn(bool value);

  void Created() override;
  void Clicked(const Touch&) override;

 private:
  friend class ToggleGroup;
  void Show();
  bool isOn = false;
};

// At most one of its toggles is on, and exactly one unless none is allowed: a tap cannot switch it off.
class ToggleGroup : public CanvasPart {
 public:
  bool allowNone = false;
  RECORD(ToggleGroup, allowNone)

 private:
  friend class Toggle;
  bool MayBeOff(const Toggle& toggle) const;
  void SwitchOffOthers(Toggle& chosen);
  std::vector<Ref<Toggle>> members;
};
