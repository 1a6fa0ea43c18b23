#include "engine/animation/Ease.h"

namespace {
float In(Ease ease, float t) {
  constexpr float Overshoot = 1.70158f;  // a tenth of the way
  switch (ease) {
    case Ease::InSine:
      return 1 - std::cos(t * Pi / 2);
    case Ease::InQuad:
      return t * t;
    case Ease::InQuart:
      return t * t * t * t;
    case Ease::InBack:
      return t * t * ((Overshoot + 1) * t - Overshoot);
    default:
      return t;
  }
}
float Out(Ease in, float t) { return 1 - In(in, 1 - t); }
float InOut(Ease in, float t) { return t < 0.5f ? In(in, 2 * t) / 2 : (1 + Out(in, 2 * t - 1)) / 2; }
}  // namespace

float Eased(Ease ease, float t) {
  switch (ease) {
    case Ease::OutSine:
      return Out(Ease::InSine, t);
    case Ease::InOutSine:
      return InOut(Ease::InSine, t);
    case Ease::InFlash:
      return In(Ease::InQuad, t);
    case Ease::OutQuad:
      return Out(Ease::InQuad, t);
    case Ease::InOutQuad:
      return InOut(Ease::InQuad, t);
    case Ease::OutQuart:
      return Out(Ease::InQuart, t);
    case Ease::InOutQuart:
      return InOut(Ease::InQuart, t);
    case Ease::OutBack:
      return Out(Ease::InBack, t);
    case Ease::InOutBack:
      return InOut(Ease::InBack, t);
    case Ease::Hold:
      return t < 1 ? 0.f : 1.f;
    default:
      return In(ease, t);
  }
}
