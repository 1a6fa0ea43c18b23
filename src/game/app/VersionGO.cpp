// Shows the versions of program and content. Nothing in the game opens it; scripts do, by its name.
#include "framework/Window.h"
#include "game/app/ResourcePackage.h"
#include "game/online/ChannelUtils.h"

namespace {
class VersionGO : public Window {
 public:
  void OnCreate() override {
    m_textAppver->SetText("appVer:" + ChannelUtils::GetVersion());
    m_textResver->SetText("resVer:" + ResourcePackage::Instance().packageVersion);
  }

 private:
  Bound<Label> m_textAppver{this, "root/m_textAppver"};
  Bound<Label> m_textResver{this, "root/m_textResver"};
};
REGISTER(Window, VersionGO);
}  // namespace
