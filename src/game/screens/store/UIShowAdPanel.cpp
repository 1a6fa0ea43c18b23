// The question of ShowRewardVideoPanel.
#include "framework/Windows.h"
#include "game/common/CloudBackend.h"
#include "game/common/ShowAdvertisement.h"
#include "game/common/ShowQuickTip.h"
#include "game/screens/store/UIWidgetRemoveAds.h"

namespace {
class UIShowAdPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.blocksInput = true};  // cards below it must not be chosen

  void OnCreate() override {
    _videoKey = Argument<std::string>(0, "");
    _onSuccess = Argument<std::function<void()>>(1, {});
    CreateWidget<UIWidgetRemoveAds>(m_itemRemoveAds)->OnIapSuccessCallback = [this] { Close(); };
    m_toggleBtn->GetNode().SetActive(false);
    OnToggleBtnChange(false);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Task<> OnClickCancelBtn() {
    co_await NextFrame();
    Close();
  }
  Task<> OnClickWatchVideoBtn() {
    co_await NextFrame();
    ShowIncentivizedAdForTag(_videoKey, [panel = Ref(this), key = _videoKey, onSuccess = _onSuccess](bool isWatched) {
      if (!isWatched) return ShowQuickTip("rewardVideo.fail");
      if (onSuccess) onSuccess();
      if (panel) panel->Close();
      LogEvent("rewardVideoSuccess", {{"key", key}});
    });
  }
  // A second way to pay, not shown yet.
  void OnToggleBtnChange(bool isOn) {
    m_btnSmallPay->GetNode().SetActive(isOn);
    m_btnWatchVideo->GetNode().SetActive(!isOn);
  }

  std::string _videoKey;
  std::function<void()> _onSuccess;
  Bound<Button> m_btnClose{this, "m_btnClose", &UIShowAdPanel::OnClickCloseBtn};
  Bound<Button> m_btnCancel{this, "m_btnClose/WatchAdvertisements/m_btnCancel", &UIShowAdPanel::OnClickCancelBtn};
  Bound<Button> m_btnWatchVideo{this, "m_btnClose/WatchAdvertisements/m_btnWatchVideo",
                                &UIShowAdPanel::OnClickWatchVideoBtn};
  Bound<Button> m_btnSmallPay{this, "m_btnClose/WatchAdvertisements/m_btnSmallPay"};
  Bound<Toggle> m_toggleBtn{this, "m_btnClose/WatchAdvertisements/m_toggleBtn", &UIShowAdPanel::OnToggleBtnChange};
  Bound<Node> m_itemRemoveAds{this, "m_btnClose/m_itemRemoveAds"};
};
REGISTER(Window, UIShowAdPanel);
}  // namespace
