// Shows signs in the moving world: the map, a bubble whose words change, and links that explain themselves.
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Text.h"
#include "ui/Label.h"

namespace {
class GallerySigns : public Window {
 public:
  void OnCreate() override {
    m_hint->SetText(Util::Text::ParseLinkTag(Localization::GetString("GallerySigns:Hint")));
    Speak();
  }

 private:
  Task<> Speak() {
    for (int i = 0;; i++) {
      m_words->SetText(Localization::GetString("GallerySigns:Words" + std::to_string(i % 3)));
      co_await DelayReal(1.5);
    }
  }
  Bound<Label> m_words{this, "area/bubble/words"};
  Bound<Label> m_hint{this, "area/hint/text"};
};
REGISTER(Window, GallerySigns);
}  // namespace
