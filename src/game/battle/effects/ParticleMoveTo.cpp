// Pulls the particles of the system on its node to another node: each flies there from where it began and arrives when
// its life ends, even if the target moves.
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/visual/ParticleSystem.h"

namespace {
class ParticleMoveTo : public Component {
 public:
  Ref<Node> playerTarget;
  RECORD(ParticleMoveTo, playerTarget)

  void LateUpdate() override {
    auto* system = GetNode().Get<ParticleSystem>();
    if (!system || !playerTarget || Time.delta <= 0) return;
    const Vec3 target = playerTarget->WorldPosition();
    for (Particle& particle : system->particles) {
      const float left = particle.life - particle.age;  // seconds after this frame
      particle.position = Lerp(particle.position, target, Time.delta / (Time.delta + left));
    }
  }
};
REGISTER(Component, ParticleMoveTo);
}  // namespace
