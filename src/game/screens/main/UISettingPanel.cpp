// The player's settings. Each change is stored and takes effect at once.
#include "framework/Window.h"
#include "game/common/CloudBackend.h"
#include "game/common/ShowQuickTip.h"
#include "game/online/ChannelUtils.h"
#include "game/screens/main/FeatureButtons.h"
#include "game/screens/main/SettingRows.h"

namespace {
class UISettingPanel : public Window {
 public:
  void OnCreate() override {
    InitData();
    SetUserShortId();
    m_tmpVersion->SetText("ver:" + ChannelUtils::GetVersion());
  }

 private:
  void InitData() {
    Bind<UIWidgetSettingSlider>(m_itemBgm, "Setting.MusicVolume");
    Bind<UIWidgetSettingSlider>(m_itemSfx, "Setting.SoundVolume");
    Bind<UIWidgetSettingToggle>(m_itemVibrate, "Setting.Vibrate");
    Bind<UIWidgetSettingToggle>(m_itemQuality, "Setting.Quality");
    Bind<UIWidgetSettingToggle>(m_itemJoyStick, "Setting.JoystickHide");
    Bind<UIWidgetSettingToggle>(m_itemDmgText, "Setting.DamageFloat");
    CreateWidget<UIWidgetSettingGift>(m_itemGiftCode);
    CreateWidget<UIWidgetFeatureBtnCustomerService>(m_itemCustomerService);
    CreateWidget<UIWidgetFeatureBtnRate>(m_itemRate, !ChannelUtils::Data().reviewUrl.empty());
  }
  template <class Row>
  void Bind(Node* node, const char* settingKey) {
    if (auto* row = CreateWidget<Row>(node)) row->InitBySettingKey(settingKey);
  }
  void SetUserShortId() {
    std::optional<CloudUser> user = Cloud.CurrentUser();
    m_tmpUserShortId->GetNode().SetActive(user.has_value());
    if (!user) return;
    m_tmpUserShortId->SetText("ID:" + user->shortId);
    m_tmpUserShortId->GetNode().Get<Button>()->onClick.Add(this, [id = user->shortId] {
      Clipboard::Copy(id);
      ShowQuickTip("已复制ID", QuickTip::News);
    });
  }
  Task<> OnClickCloseBtn() {
    co_await NextFrame();
    Close();
  }

  Bound<Node> m_itemBgm{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemBgm"};
  Bound<Node> m_itemSfx{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemSfx"};
  Bound<Node> m_itemVibrate{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemVibrate"};
  Bound<Node> m_itemQuality{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemQuality"};
  Bound<Node> m_itemDmgText{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemDmgText"};
  Bound<Node> m_itemJoyStick{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemJoyStick"};
  Bound<Node> m_itemGiftCode{this, "setUpGrp/bg/m_goUp/Viewport/Content/m_itemGiftCode"};
  Bound<Node> m_itemCustomerService{this, "setUpGrp/bg/m_goDown/m_itemCustomerService"};
  Bound<Node> m_itemRate{this, "setUpGrp/bg/m_goDown/m_itemRate"};
  Bound<Label> m_tmpUserShortId{this, "setUpGrp/bg/bg 02/m_tmpUserShortId"};
  Bound<Label> m_tmpVersion{this, "setUpGrp/bg/bg 02/m_tmpVersion"};
  Bound<Button> m_btnClose{this, "setUpGrp/Exit/m_btnClose", &UISettingPanel::OnClickCloseBtn};
};
REGISTER(Window, UISettingPanel);
}  // namespace
