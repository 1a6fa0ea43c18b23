// Replaces the advertisements of a phone's network: a poster that stays for some seconds. Closing it early counts as
// not watched. The game is paused and muted meanwhile. Arguments: the tag, and a callback for the result.
#include <utility>

#include "base/Format.h"
#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Window.h"

namespace {
class UIAdvertisement : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::System, .blocksInput = true, .stopsGame = true};

  void OnCreate() override { Audio::SetVolume(Audio::Group::All, 0); }
  void OnRefresh() override {
    completed = Argument<Completed>(1, {});
    secondsLeft = Length;
  }
  void OnUpdate() override {
    secondsLeft -= Time.realDelta;
    if (secondsLeft <= 0) return End(true);
    m_tmpTime->SetText(FormatText(Localization::GetString("UIAdvertisement:TimeLeft"), CeilToInt(secondsLeft)));
  }
  void OnDestroy() override { Audio::SetVolume(Audio::Group::All, 1); }

 private:
  static constexpr float Length = 5;  // seconds of real time
  using Completed = std::function<void(bool)>;

  void OnClickCloseBtn() { End(false); }
  void End(bool isWatched) {
    Completed tell = std::exchange(completed, {});
    Close();
    if (tell) tell(isWatched);
  }

  Completed completed;
  float secondsLeft = 0;
  Bound<Label> m_tmpTime{this, "area/time/m_tmpTime"};
  Bound<Button> m_btnClose{this, "area/m_btnClose", &UIAdvertisement::OnClickCloseBtn};
};
REGISTER(Window, UIAdvertisement);
}  // namespace
