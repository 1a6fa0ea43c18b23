// Fades out the controls of a battle or of the island behind a window that stops the game or dims the world: cards, the
// pause, rewards. Otherwise coins and texts would show between those of the window. What is not seen takes no taps and
// no keys.
#include "base/Time.h"
#include "engine/World.h"
#include "ui/CanvasPart.h"

namespace {
// On what dims the world.
class FadesControls : public Component {};
REGISTER(Component, FadesControls);

class SeenInPlay : public CanvasPart {
 public:
  void Update() override {
    constexpr float FadeTime = 0.15f;  // seconds of real time; windows take 0.12 to appear
    const float step = Time.realDelta / FadeTime;
    const bool isHidden = Time.delta == 0 || !World::Running<FadesControls>().empty();
    seen = isHidden ? std::max(0.f, seen - step) : std::min(1.f, seen + step);
  }
  void Shape(View& own, View& inside) override {
    for (View* view : {&own, &inside}) {
      view->alpha *= seen;
      view->takesTouches &= seen > 0 || Time.delta > 0;
    }
  }

 private:
  float seen = 1;
};
REGISTER(Component, SeenInPlay);
}  // namespace
