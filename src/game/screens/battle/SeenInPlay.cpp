// Fades out the controls of a battle while a window stops the game: cards, the pause, the end. Otherwise coins and
// texts would show behind those of the window.
#include "base/Time.h"
#include "ui/CanvasPart.h"

namespace {
class SeenInPlay : public CanvasPart {
 public:
  void Update() override {
    constexpr float FadeTime = 0.15f;  // seconds of real time; windows take 0.12 to appear
    const float step = Time.realDelta / FadeTime;
    seen = Time.paused ? std::max(0.f, seen - step) : std::min(1.f, seen + step);
  }
  void Shape(View& own, View& inside) override {
    own.alpha *= seen;
    inside.alpha *= seen;
  }

 private:
  float seen = 1;
};
REGISTER(Component, SeenInPlay);
}  // namespace
