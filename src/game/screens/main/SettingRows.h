#pragma once
// Rows of the settings window. Their pictures and names stand in the layout.
#include "base/Task.h"
#include "framework/Widget.h"

// Shows the value stored under a key of Settings, and stores the player's changes.
class UIWidgetSettingBase : public Widget {
 public:
  virtual void InitBySettingKey(const std::string& settingKey) { m_settingKey = settingKey; }

 protected:
  std::string m_settingKey;
};

class UIWidgetSettingSlider : public UIWidgetSettingBase {
 public:
  void InitBySettingKey(const std::string& settingKey) override;

 private:
  void OnSliderBarChange(float value);
  Bound<Slider> m_sliderBar{this, "m_sliderBar", &UIWidgetSettingSlider::OnSliderBarChange};
};

class UIWidgetSettingToggle : public UIWidgetSettingBase {
 public:
  void InitBySettingKey(const std::string& settingKey) override;

 private:
  void OnToggleBtnChange(bool isOn);
  void CheckOpenDebug();
  double lastClickTime = 0;  // game time
  int clickCount = 0;
  Bound<Toggle> m_toggleBtn{this, "m_toggleBtn", &UIWidgetSettingToggle::OnToggleBtnChange};
};

// Sends a gift code to the store and gives the player its rewards.
class UIWidgetSettingGift : public Widget {
 public:
  void OnCreate() override;
  void InitGiftInput() { SetVisible(true); }

 private:
  void OnClickGiftBtn();
  Bound<InputField> m_inputGift{this, "m_inputGift"};
  Bound<Button> m_btnGift{this, "m_btnGift", &UIWidgetSettingGift::OnClickGiftBtn};
};
