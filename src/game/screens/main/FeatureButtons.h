#pragma once
// The small buttons that lead to features: a picture, a name and an attention mark. The main screen makes most of them,
// the settings window two.
#include "base/Task.h"
#include "framework/Widget.h"

class UIWidgetFeatureBtn : public Widget {
 public:
  // Ties the button to a feature of GameUnlockData: its name and picture, and whether it is visible.
  Task<> InitByFeatureName(std::string featureName);
  void RegisterEvent() override;
  virtual void FeatureAction() {}
  virtual void CheckRedDot() { ShowRedDot(IsNew()); }  // shown while the feature is new, unless overridden

 protected:
  bool IsNew() const;
  void ShowRedDot(bool isShown) { m_itemRedTask->SetActive(isShown); }

  std::string _featureName;  // "" without a feature
  Bound<Button> m_btnFeature{this, "m_btnFeature", &UIWidgetFeatureBtn::OnClickFeatureBtn};
  Bound<Label> m_textFeatureName{this, "m_textFeatureName"};
  Bound<Node> m_itemRedTask{this, "m_itemRedTask"};

 private:
  Task<> OnClickFeatureBtn();
};

// ---- Buttons of a feature, visible while it can be used. Each opens the feature's window.

class UIWidgetFeatureBtnTask : public UIWidgetFeatureBtn {
 public:
  void RegisterEvent() override;
  void OnCreate() override { InitByFeatureName("taskSystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;  // a reward can be collected
};

class UIWidgetFeatureBtnSecret : public UIWidgetFeatureBtn {
 public:
  static constexpr int MuchEnergy = 160;  // enough for an attention mark
  void OnCreate() override { InitByFeatureName("secretSystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;
};

class UIWidgetFeatureBtnActivity : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { InitByFeatureName("activitySystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;  // there is a ticket to play with
};

class UIWidgetFeatureBtnBattlePass : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { InitByFeatureName("battlePassSystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;
};

class UIWidgetFeatureBtnVip : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { InitByFeatureName("vipSystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;
};

class UIWidgetFeatureBtnGift : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { InitByFeatureName("giftSystem"); }
  void FeatureAction() override;
  void CheckRedDot() override;
};

// ---- Buttons without a feature of GameUnlockData: name and picture are those of the layout

// Visible while the offer of the first days runs or a reward of it can be claimed.
class UIWidgetFeatureBtnOpeningGift : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { Init(); }
  void FeatureAction() override;
  void CheckRedDot() override;  // also the button's visibility and countdown

 private:
  Task<> Init();
  void UpdateTimeText();
  Bound<Label> m_tmpTime{this, "m_tmpTime"};
};

// The store's community.
class UIWidgetFeatureBtnTapMoment : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { Init(); }
  void FeatureAction() override;
  void CheckRedDot() override;

 private:
  Task<> Init();
};

class UIWidgetFeatureBtnRate : public UIWidgetFeatureBtn {
 public:
  void FeatureAction() override;
  void CheckRedDot() override { ShowRedDot(false); }
};

// A service that this platform lacks: the button hides after one frame.
class UIWidgetFeatureBtnCustomerService : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { Init(); }
  void CheckRedDot() override { ShowRedDot(false); }

 private:
  Task<> Init();
};

class UIWidgetFeatureBtnGameStation : public UIWidgetFeatureBtnCustomerService {};

class UIWidgetFeatureBtnTTSideBar : public UIWidgetFeatureBtnCustomerService {
 public:
  void FeatureAction() override;
  void CheckRedDot() override;  // the reward for using it waits
};

class UIWidgetFeatureBtnShortcut : public UIWidgetFeatureBtnCustomerService {
 public:
  void FeatureAction() override;
  void CheckRedDot() override;
};
