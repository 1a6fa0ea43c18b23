#pragma once
// The large controls of the main screen.
#include "base/Task.h"
#include "framework/Widget.h"
#include "game/player/GameUnlockData.h"

enum class StageType;

// One of the buttons at the lower edge, each for a window of the hero's things. Unlike the small buttons at the top it
// is always there: while its feature is closed it shows a lock and tells what opens it.
class UIWidgetMainFeature : public Widget {
 public:
  void InitByFeatureName(const std::string& featureName);

 private:
  void OnClickFeatureBtn();
  void CheckRedDot();
  Task<> DelayCheckTutorial();

  std::string _featureName;
  FeatureState _systemLockState = FeatureState::Hidden;
  Bound<Button> m_btnFeature{this, "m_btnFeature", &UIWidgetMainFeature::OnClickFeatureBtn};
  Bound<Image> m_imgIcon{this, "m_imgIcon"};
  Bound<Node> m_goNew{this, "m_goNew"};
  Bound<Label> m_tmpFeatureName{this, "m_tmpFeatureName"};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Image> m_imgIconLocked{this, "m_goLock/m_imgIconLocked"};
};

// One of the difficulties in which the island can show its stages.
class UIWidgetStageType : public Widget {
 public:
  void OnCreate() override;
  void InitByStageType(StageType stageType);

 private:
  void OnToggleStageTypeChange(bool isOn);
  void OnChapterLockByStar();
  void CheckRedDot();

  StageType _stageType{};
  std::string _featureName;
  Bound<Toggle> m_toggleStageType{this, "m_toggleStageType", &UIWidgetStageType::OnToggleStageTypeChange};
  Bound<Label> m_textStageTypeName{this, "m_toggleStageType/m_textStageTypeName"};
  Bound<Node> m_goTip{this, "m_toggleStageType/m_goTip"};
  Bound<Node> m_goLock{this, "m_toggleStageType/m_goLock"};
};
