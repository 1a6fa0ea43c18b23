// Explains tapped links of a text beside the finger.
#include "game/screens/common/Tips.h"

namespace {
class TextLinkHandler : public Component {
 public:
  void Created() override {
    auto* text = GetNode().Get<Label>();
    if (!text) return Log::Error("{}: TextLinkHandler needs a Label", GetNode().Path());
    text->touch = true;
    text->onLink.Add(
        this, [](const std::string& link, const Rect&, Vec2 finger) { UIWidgetLinkTip::ShowInClickPos(link, finger); });
  }
};
REGISTER(Component, TextLinkHandler);
}  // namespace
