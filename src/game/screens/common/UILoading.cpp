// Covers everything while one scene gives way to the next.
#include "framework/Window.h"

namespace {
class UILoading : public Window {
 public:
  static constexpr WindowSettings Settings{.fullScreen = true, .blocksInput = true};

 private:
  Bound<Label> m_tmpLoading{this, "root/m_tmpLoading"};
  Bound<Label> m_tmpPercentage{this, "root/m_tmpPercentage"};  // free for a layout that wants to say more
};
REGISTER(Window, UILoading);
}  // namespace
