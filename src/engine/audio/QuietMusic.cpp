// Lowers the music during a tense moment: an animation clip moves `volume`. Of several the quietest counts, and when
// the last one is disabled the music is back.
#include "engine/World.h"
#include "engine/audio/Audio.h"

namespace {
class QuietMusic : public Component {
 public:
  float volume = 1;  // share of its normal volume
  RECORD(QuietMusic, volume)
  void FieldChanged() override { Apply(); }
  void Disabled() override { Apply(); }

 private:
  static void Apply() {
    float quietest = 1;
    for (Component* quiet : World::Running<QuietMusic>())
      quietest = std::min(quietest, static_cast<QuietMusic*>(quiet)->volume);
    Audio::DuckMusic(quietest);
  }
};
REGISTER(Component, QuietMusic);
}  // namespace
