#pragma once
// Something to use with a finger that can be switched off.
#include "base/CallbackList.h"
#include "ui/CanvasPart.h"

class Control : public CanvasPart {
 public:
  bool interactable = true;
  RECORD(Control, interactable)
  bool IsInteractable() const;  // also by all canvas groups around it
  bool TakesTaps(Vec2) override { return true; }
  void Clicked(const Touch&) override;  // is heard, also that it cannot be used
  void Shape(View& own, View& inside) override { own.isOff = inside.isOff = own.isOff || !interactable; }
};
