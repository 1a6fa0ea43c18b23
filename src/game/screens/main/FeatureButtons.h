#pragma once
// The small buttons that lead to features: a picture, a name and an attention mark.
#include "base/Task.h"
#include "framework/Widget.h"

class UIWidgetFeatureBtn : public Widget {
 public:
  // Ties the button to a feature of GameUnlockData: its name and picture, and whether it is there at all.
  Task<> InitByFeatureName(std::string featureName);
  virtual void FeatureAction() {}
  virtual void CheckRedDot();  // shown while the feature is new, unless the button knows better

 protected:
  std::string _featureName;  // "" without a feature
  Bound<Button> m_btnFeature{this, "m_btnFeature", &UIWidgetFeatureBtn::OnClickFeatureBtn};
  Bound<Label> m_textFeatureName{this, "m_textFeatureName"};
  Bound<Node> m_itemRedTask{this, "m_itemRedTask"};

 private:
  Task<> OnClickFeatureBtn();
};

// There is no customer service to talk to: the button goes as soon as it has come.
class UIWidgetFeatureBtnCustomerService : public UIWidgetFeatureBtn {
 public:
  void OnCreate() override { Init(); }
  void CheckRedDot() override { m_itemRedTask->SetActive(false); }

 private:
  Task<> Init();
};

class UIWidgetFeatureBtnRate : public UIWidgetFeatureBtn {
 public:
  void FeatureAction() override;
  void CheckRedDot() override { m_itemRedTask->SetActive(false); }
};
