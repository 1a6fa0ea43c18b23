// Lets the music sink while something holds its breath: a clip moves `volume`. Of several the quietest counts, and when
// the last one goes the music is back.
#include "engine/World.h"
#include "engine/audio/Audio.h"

namespace {
class QuietMusic : public Component {
 public:
  float volume = 1;  // share of what the music has otherwise
  RECORD(QuietMusic, volume)
  void FieldChanged() override { Apply(); }
  void Disabled() override { Apply(); }

 private:
  static void Apply() {
    float quietest = 1;
    for (Component* quiet : World::Running<QuietMusic>())
      quietest = std::min(quietest, static_cast<QuietMusic*>(quiet)->volume);
    Audio::SinkMusic(quietest);
  }
};
REGISTER(Component, QuietMusic);
}  // namespace
