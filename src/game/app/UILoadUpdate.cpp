// The loading window, open until the first scene is loaded.
#include "base/Format.h"
#include "framework/FrameLoop.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/app/LoadText.h"
#include "game/app/ResourcePackage.h"
#include "game/app/UILoadMgr.h"
#include "game/app/UILoadTip.h"
#include "game/online/ChannelUtils.h"

namespace {
class UILoadUpdate : public Window {
 public:
  static constexpr WindowSettings Settings{.fullScreen = true};

  void RegisterEvent() override {
    ::RefreshVersion.Add<&UILoadUpdate::RefreshVersion>(this);
    LoadUpdateLogic::DownProgressAction.Add<&UILoadUpdate::DownLoad_Progress_Action>(this);
    LoadUpdateLogic::UnpackedProgressAction.Add<&UILoadUpdate::Unpacked_Progress_Action>(this);
    LoadUpdateLogic::UnpackedCompleteAction.Add<&UILoadUpdate::Unpacked_Complete_Action>(this);
  }
  void OnCreate() override { m_btnClear->GetNode().SetActive(false); }
  void OnRefresh() override {
    if (auto text = Argument<std::string>(0)) m_textDesc->SetText(*text);
  }

 private:
  void RefreshVersion() {
    m_textAppid->SetText(FormatText(LoadText::Instance().Label_App_id, ChannelUtils::GetVersion()));
    m_textResid->SetText(FormatText(LoadText::Instance().Label_Res_id, ResourcePackage::Instance().packageVersion));
  }
  void DownLoad_Progress_Action(const float& progress) {
    m_scrollbarProgress->GetNode().SetActive(true);
    m_scrollbarProgress->SetSize(progress);
  }
  void Unpacked_Progress_Action(const float& progress) {
    DownLoad_Progress_Action(progress);
    m_textDesc->SetText(Localization::GetString(LoadText::Instance().Label_Load_Unpacking));
  }
  void Unpacked_Complete_Action(const bool&) {
    m_scrollbarProgress->GetNode().SetActive(true);
    m_textDesc->SetText(Localization::GetString(LoadText::Instance().Label_Load_UnpackComplete));
  }
  void OnClickClearBtn() {
    auto clear = [] {
      ResourcePackage::Instance().ClearSandbox();
      FrameLoop::Quit();
    };
    UILoadTip::ShowMessageBox(LoadText::Instance().Label_Clear_Comfirm, MessageShowType::TwoButton,
                              StyleEnum::Style_Clear, clear, [] {});
  }

  Bound<ScrollBar> m_scrollbarProgress{this, "m_scrollbarProgress"};
  Bound<Image> m_imgBackGround{this, "m_imgBackGround"};
  Bound<Label> m_textDesc{this, "m_textDesc"};
  Bound<Button> m_btnClear{this, "TopNode/m_btnClear", &UILoadUpdate::OnClickClearBtn};
  Bound<Label> m_textAppid{this, "TopNode/m_textAppid"};
  Bound<Label> m_textResid{this, "TopNode/m_textResid"};
};
REGISTER(Window, UILoadUpdate);
}  // namespace
