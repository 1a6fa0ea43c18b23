// For what comes by itself over the stick and asks something: whoever just sets off there, and moves his finger, has
// chosen nothing.
#include "ui/CanvasPart.h"

namespace {
class DragGuard : public CanvasPart {
 public:
  bool TakesDrags() const override { return true; }
};
REGISTER(Component, DragGuard);
}  // namespace
