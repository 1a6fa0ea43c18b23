// Covers the screen while the game waits for an answer from outside.
#include "framework/Window.h"

namespace {
class UIWaiting : public Window {
 public:
  static constexpr WindowSettings Settings{.blocksInput = true};
};
REGISTER(Window, UIWaiting);
}  // namespace
