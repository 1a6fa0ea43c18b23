// Fades out the controls of a battle or of the island behind a window that stops the game or dims the world: cards, the
// pause, rewards. Otherwise coins and texts would show between those of the window.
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
    const bool isCovered = Time.paused || !World::Running<FadesControls>().empty();
    seen = isCovered ? std::max(0.f, seen - step) : std::min(1.f, seen + step);
  }
  void Shape(View& own, View& inside) override {
    own.alpha *= seen;
    inside.alpha *= seen;
  }

 private:
  float seen = 0;  // it fades in: a dialog that follows at once would turn full controls into a flash
};
REGISTER(Component, SeenInPlay);
}  // namespace
