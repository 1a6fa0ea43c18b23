// For windows that open by themselves over the joystick: a drag that begins on them must not count as a choice.
#include "ui/CanvasPart.h"

namespace {
class DragGuard : public CanvasPart {
 public:
  bool TakesDrags() const override { return true; }
};
REGISTER(Component, DragGuard);
}  // namespace
