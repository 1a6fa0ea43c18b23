#pragma once
// Base class of controls, which can be disabled.
#include "base/CallbackList.h"
#include "ui/CanvasPart.h"

class Control : public CanvasPart {
 public:
  bool interactable = true;
  RECORD(Control, interactable)
  bool IsInteractable() const;  // also checks the canvas groups around it
  bool TakesTaps(Vec2) override { return true; }
  void Clicked(const Touch&) override;  // plays a click, or a refusal when off
  void Shape(View& own, View& inside) override { own.isOff = inside.isOff = own.isOff || !interactable; }
};
